import './picture-strip.css';
import type { ComponentChildren } from 'preact';
import { playVideo, viewPictures } from '../pictures/viewer';
import { kindNames, type Upload, type Uploads } from './uploads';

/**
 * The chosen pictures or videos in a row, with a cell to add more as long as there may be, unless the page `adds` them
 * elsewhere. A tap shows one large; one that could not be sent can be sent again.
 */
export function PictureStrip({ of, adds = true }: { of: Uploads; adds?: boolean }) {
  const { list, limit, kind } = of;
  const count = list.value.length;
  const name = `添加${kindNames[kind]}`;
  return (
    <ul class="picture-strip">
      {list.value.map((upload, place) => (
        <li key={upload.preview}>
          <button
            type="button"
            class="look"
            aria-label={`查看${kindNames[kind]} ${place + 1}`}
            onClick={() => look(of, place)}
          >
            <Shown upload={upload} kind={kind} />
          </button>
          <Course upload={upload} again={() => of.repeat(upload)} />
          <button
            type="button"
            class="remove"
            aria-label={`删除${kindNames[kind]} ${place + 1}`}
            onClick={() => of.remove(upload)}
          />
        </li>
      ))}
      {adds && count < limit && (
        <li class="add">
          <FileChooser of={of} name={name}>
            <Camera />
            {count ? `${count}/${limit}` : name}
          </FileChooser>
        </li>
      )}
    </ul>
  );
}

/** Opens the phone's choice of pictures or videos when what it holds is tapped. */
export const FileChooser = ({
  of,
  name,
  take = of.add,
  class: kind = '',
  children,
}: {
  of: Uploads;
  /** What it is for, for screen readers. */
  name: string;
  /** What becomes of the chosen files. */
  take?: (files: File[]) => void;
  class?: string;
  children: ComponentChildren;
}) => (
  <label class={`file-chooser ${kind}`}>
    {children}
    <input
      type="file"
      accept={of.formats}
      multiple={of.limit > 1}
      aria-label={name}
      onChange={({ currentTarget: chooser }) => {
        take([...(chooser.files ?? [])]);
        // The same file can be chosen again.
        chooser.value = '';
      }}
    />
  </label>
);

function look({ kind, list }: Uploads, start: number): void {
  const previews = list.value.map(({ preview }) => preview);
  if (kind === 'video') playVideo(previews[start] ?? '');
  else viewPictures({ pictures: previews.map((src) => ({ src })), start });
}

const Shown = ({ upload: { preview }, kind }: { upload: Upload; kind: Uploads['kind'] }) =>
  kind === 'video' ? (
    <>
      {/* Some phones show no frame unless they are asked for one. */}
      <video src={`${preview}#t=0.1`} preload="metadata" muted playsInline />
      <i />
    </>
  ) : (
    <img src={preview} alt="" />
  );

/** How far a file is on its way. One that has not arrived can be sent again. */
export function Course({ upload: { state, progress }, again }: { upload: Upload; again: () => void }) {
  if (state.value === 'sending')
    return (
      <span class="upload-course" role="progressbar" aria-label="正在上传">
        {Math.floor(progress.value * 100)}%
      </span>
    );
  if (state.value !== 'failed') return null;
  return (
    <button type="button" class="upload-course" onClick={again}>
      上传失败
      <br />
      点击重试
    </button>
  );
}

export const Camera = () => (
  <svg viewBox="0 0 24 24" aria-hidden="true">
    <path d="M3 8.5A1.5 1.5 0 0 1 4.500 7h3l1.500-2.500h6L16.500 7h3A1.500 1.500 0 0 1 21 8.500v9a1.500 1.500 0 0 1-1.500 1.500h-15A1.500 1.500 0 0 1 3 17.500z" />
    <circle cx="12" cy="13" r="3.500" />
  </svg>
);
