import { computed, signal } from '@preact/signals';
import { useRef } from 'preact/hooks';
import {
  $_GET,
  back,
  decoded,
  goTo,
  isApp,
  ready,
  return_newsrc,
  set_header,
  show,
  stored,
  toast,
} from 'shell';
import { withRuntime } from '../platform/runtime';
import { keepUnsent } from '../ui/forms/unsent';
import { type KeptUpload, storePicture } from '../ui/forms/uploads';
import { oneAtATime } from '../ui/one-at-a-time';
import { centred, covering, drawnSize, type Placing, turned, zoomed } from './crop';

/** The side of the picture that is kept, in pixels. */
const side = 260;

/** The picture that is being cropped, and how it lies below the frame. */
const picture = signal<HTMLImageElement | null>(null);
const placing = signal(centred);
const isLoading = signal(false);

ready(() => {
  set_header('modifyPicture', '自定义头像', true, <Save />);
  show(<Cropper />);
  const present = return_newsrc(decoded($_GET.url ?? ''));
  // Without a picture, or with one that is gone, he begins by choosing another.
  if (/^https?:/.test(present)) load(present).catch(() => undefined);
  keepUnsent({}, { files: { photo: { kept: async () => own, giveBack: ([photo]) => choose(photo?.file) } } });
});

/** The picture that was asked for last: an older one that comes late never takes its place. */
let awaited: HTMLImageElement | undefined;

/** Browsers turn a photo the way it was taken. */
async function load(address: string): Promise<void> {
  const next = new Image();
  awaited = next;
  // Else a canvas would not give it out again.
  next.crossOrigin = 'anonymous';
  next.src = address;
  isLoading.value = true;
  try {
    await next.decode();
    if (awaited !== next) return;
    picture.value = next;
    placing.value = centred;
  } finally {
    if (awaited === next) isLoading.value = false;
  }
}

/** The photo that he has chosen, if any. */
let own: KeptUpload[] = [];

async function choose(file?: File): Promise<void> {
  if (!file) return;
  own = [{ file }];
  await load(URL.createObjectURL(file)).catch(() => toast('这张图片打不开，请换一张', 1500));
}

function move(to: Placing): void {
  if (picture.value) placing.value = covering(to, sizeOf(picture.value));
}

/** A drawing may have no size of its own. */
const sizeOf = ({ naturalWidth, naturalHeight }: HTMLImageElement) => ({
  width: naturalWidth || side,
  height: naturalHeight || side,
});

/** What lies in the frame, as the text of a JPEG file. */
function crop(image: HTMLImageElement): string {
  const canvas = document.createElement('canvas');
  canvas.width = side;
  canvas.height = side;
  const context = canvas.getContext('2d') as CanvasRenderingContext2D;
  context.fillStyle = '#fff';
  context.fillRect(0, 0, side, side);
  const { x, y, turns } = placing.value;
  const { width, height } = drawnSize(sizeOf(image), placing.value);
  context.scale(side, side);
  context.translate(0.5 + x, 0.5 + y);
  context.rotate((turns * Math.PI) / 2);
  context.drawImage(image, -width / 2, -height / 2, width, height);
  return canvas.toDataURL('image/jpeg', 0.92).replace(/^.*,/, '');
}

const save = oneAtATime(async () => {
  if (!picture.value) return toast('请先选择头像', 1000);
  stored.set('imgUrl', await storePicture(crop(picture.value)));
  toProfile();
});

/** The picture becomes the member's own when he saves his profile. Where that page is open already, it is the one. */
function toProfile(): void {
  if (!isApp()) {
    if (/\/amendUserInfo\.html(\?|$)/.test(document.referrer)) back();
    else goTo('amendUserInfo', 'replace');
    return;
  }
  withRuntime(async ({ views }) => {
    const profile = await views.find('amendUserInfo');
    if (!profile) return goTo('amendUserInfo', 'replace');
    profile.show('fade');
    views.own.close();
  });
}

const Save = () => (
  <button type="button" class="save-picture" disabled={save.isBusy.value} onClick={() => save()}>
    {save.isBusy.value ? '保存中...' : '保存'}
  </button>
);

function Cropper() {
  return (
    <div class="still-screen cropper">
      <Stage />
      {isLoading.value && <p role="status">正在载入图片...</p>}
      <div class="choose">
        <label>
          点击选择头像
          <input
            type="file"
            accept="image/*"
            onChange={({ currentTarget: chooser }) => {
              choose(chooser.files?.[0]);
              chooser.value = '';
            }}
          />
        </label>
        {picture.value && (
          <button type="button" onClick={() => move(turned(placing.value))}>
            旋转
          </button>
        )}
      </div>
    </div>
  );
}

const look = computed(() => {
  if (!picture.value) return {};
  const { x, y, turns } = placing.value;
  const { width, height } = drawnSize(sizeOf(picture.value), placing.value);
  const rem = (part: number) => `${(part * side) / 100}rem`;
  return {
    width: rem(width),
    height: rem(height),
    transform: `translate(calc(${rem(x)} - 50%), calc(${rem(y)} - 50%)) rotate(${turns * 90}deg)`,
  };
});

interface Finger {
  x: number;
  y: number;
}

/** One finger moves the picture, two zoom it; so does a mouse's wheel. */
function Stage() {
  const frame = useRef<HTMLElement>(null);
  const fingers = useRef(new Map<number, Finger>());

  /** A place on the screen as parts of the frame's side, from its centre. */
  const inFrame = ({ clientX, clientY }: MouseEvent): Finger => {
    const { left, top, width } = frame.current?.getBoundingClientRect() ?? { left: 0, top: 0, width: side };
    return { x: (clientX - left) / width - 0.5, y: (clientY - top) / width - 0.5 };
  };
  const letGo = ({ pointerId }: PointerEvent) => fingers.current.delete(pointerId);

  const follow = (event: PointerEvent) => {
    const last = fingers.current.get(event.pointerId);
    if (!last) return;
    const next = inFrame(event);
    fingers.current.set(event.pointerId, next);
    const [other] = [...fingers.current.values()].filter((finger) => finger !== next);
    const { x, y } = placing.value;
    if (!other) return move({ ...placing.value, x: x + next.x - last.x, y: y + next.y - last.y });
    const between = (finger: Finger) => Math.hypot(finger.x - other.x, finger.y - other.y) || 1;
    move(zoomed(placing.value, between(next) / between(last), other));
  };

  return (
    <div
      class="stage"
      onPointerDown={(event) => {
        event.currentTarget.setPointerCapture(event.pointerId);
        fingers.current.set(event.pointerId, inFrame(event));
      }}
      onPointerMove={follow}
      onPointerUp={letGo}
      onPointerCancel={letGo}
      onWheel={(event) => move(zoomed(placing.value, 1.002 ** -event.deltaY, inFrame(event)))}
    >
      <section ref={frame} aria-label="头像裁剪框">
        {picture.value && (
          <img crossOrigin="anonymous" src={picture.value.src} alt="" draggable={false} style={look.value} />
        )}
        <i />
      </section>
    </div>
  );
}
