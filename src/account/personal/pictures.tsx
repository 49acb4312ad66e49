import './pictures.css';
import { type Signal, signal } from '@preact/signals';
import { useMemo } from 'preact/hooks';
import { askList, drawLayer, isApp, noAnswer, packDomain, phoneUser, Retry, send } from 'shell';
import { Cover } from '../../ui/over/cover';
import { Carousel } from '../../ui/pictures/carousel';
import { saveToPhone } from '../../ui/pictures/save-to-phone';
import { whenHeld } from '../../ui/pictures/when-held';

/** A picture that the mall draws for the member when he first wants to see it. */
interface OwnPicture {
  /** Its address; empty until it has come. */
  address: Signal<string>;
  hasFailed: Signal<boolean>;
  draw(): Promise<void>;
}

function ownPicture(ask: () => Promise<{ image?: string } | null>): OwnPicture {
  const address = signal('');
  const hasFailed = signal(false);
  let drawing: Promise<void> | undefined;

  async function find(): Promise<void> {
    hasFailed.value = false;
    try {
      const { image } = (await ask()) ?? {};
      if (!image) throw noAnswer();
      address.value = image;
    } catch (reason) {
      hasFailed.value = true;
      throw reason;
    } finally {
      drawing = undefined;
    }
  }

  return {
    address,
    hasFailed,
    async draw() {
      if (address.value) return;
      drawing ??= find();
      await drawing;
    },
  };
}

/** His posters, which bring newcomers to the mall in his name: one of each kind that the mall has. */
let posters: OwnPicture[] = [];
let certificate: OwnPicture | undefined;
/** What the mall has written on them. */
let written = '';

function ownFacts() {
  const { user_id, user_phone, user_name, user_star, user_star_name } = phoneUser.value ?? {};
  return { user_id, user_phone, user_name, user_star, user_star_name };
}

/** With another name or level he gets other pictures. */
function forgetOutdated(): void {
  const facts = JSON.stringify(ownFacts());
  if (written === facts) return;
  written = facts;
  posters = [];
  certificate = undefined;
}

const poster = (two_type: number | string) =>
  ownPicture(() =>
    send('phone/user/add_user_tg_image', { type: 1, two_type, return_url: `${packDomain}register.html` }),
  );

/** What lies over the page: pictures, or none yet. */
const shown = signal<{ title: string; pictures: OwnPicture[] | null } | null>(null);

const close = () => {
  shown.value = null;
};

export async function showQrCode(): Promise<void> {
  const title = '我的推广二维码';
  forgetOutdated();
  const opened = { title, pictures: posters.length ? posters : null };
  open(opened);
  if (!posters.length) {
    try {
      const kinds = await askList<{ twoType: number | string }>('phone/tgImage/list', { type: 1 });
      posters = kinds.map(({ twoType }) => poster(twoType));
    } catch (reason) {
      if (shown.value === opened) close();
      throw reason;
    }
    // The member may have closed it in the meantime.
    if (shown.value !== opened) return;
    if (!posters.length) return close();
    shown.value = { title, pictures: posters };
  }
  await drawAll(posters);
}

export async function showCertificate(): Promise<void> {
  forgetOutdated();
  certificate ??= ownPicture(() => send('phone/third/add_water_mark', { type: 2, ...ownFacts() }));
  const pictures = [certificate];
  open({ title: '授权证书', pictures });
  await drawAll(pictures);
}

/** One that fails leaves the others, and says so in its place. */
const drawAll = async (pictures: OwnPicture[]) => void (await Promise.all(pictures.map((one) => one.draw())));

function open(what: typeof shown.value): void {
  shown.value = what;
  drawLayer('centre-pictures', <Pictures />);
}

function Pictures() {
  if (!shown.value) return null;
  const { title, pictures } = shown.value;
  return (
    <Cover label={title} class="centre-pictures" close={close}>
      <button type="button" class="close" onClick={close}>
        关闭
      </button>
      {pictures ? (
        <Carousel key={title} label={title} every={0}>
          {pictures.map((picture, place) => (
            <Shown key={place} picture={picture} name={title} />
          ))}
        </Carousel>
      ) : (
        <i class="spinner" role="status" aria-label="正在加载" />
      )}
      <p>长按图片保存</p>
    </Cover>
  );
}

function Shown({ picture: { address, hasFailed, draw }, name }: { picture: OwnPicture; name: string }) {
  const source = address.value;
  const holding = useMemo(
    () => (isApp() ? whenHeld(() => saveToPhone(source, '_downloads/'), 500) : {}),
    [source],
  );
  if (hasFailed.value) return <Retry again={draw} />;
  if (!source) return <i class="spinner" role="status" aria-label="正在加载" />;
  return <img src={source} alt={name} {...holding} />;
}
