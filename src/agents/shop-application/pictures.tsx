import { Camera, Course, FileChooser, PictureStrip } from '../../ui/forms/picture-strip';
import type { Uploads } from '../../ui/forms/uploads';

/** A place for one picture, which is the button that chooses it, before and after. */
export function Tile({ of, name, text = '点击上传' }: { of: Uploads; name: string; text?: string }) {
  const [upload] = of.list.value;
  const replace = (files: File[]) => {
    if (!files.length) return;
    for (const old of of.list.value) of.remove(old);
    of.add(files);
  };
  return (
    <div class="tile">
      <FileChooser of={of} name={`${name} ${text}`} take={replace}>
        {upload ? <img src={upload.preview} alt="" /> : <Camera />}
        <span class={upload && 'badge'}>{text}</span>
      </FileChooser>
      {upload && <Course upload={upload} again={() => of.repeat(upload)} />}
    </div>
  );
}

/** Several pictures: a button beside the question, and below it what has been chosen. */
export const Many = ({ of, label, must }: { of: Uploads; label: string; must?: boolean }) => (
  <div class="many">
    <p class={must ? 'label must' : 'label'}>
      <span>{label}</span>
      {of.list.value.length < of.limit && (
        <FileChooser of={of} name={`${label} 点击上传`} class="button soft grey">
          <Camera />
          点击上传
        </FileChooser>
      )}
    </p>
    {of.list.value.length > 0 && <PictureStrip of={of} adds={false} />}
  </div>
);
