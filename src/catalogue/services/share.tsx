import './share.css';
import { effect, signal } from '@preact/signals';
import {
  asMember,
  drawLayer,
  isApp,
  isWxBrowser,
  noAnswer,
  offerWeChatShare,
  packDomain,
  phoneUser,
  send,
  withReferee,
} from 'shell';
import { Cover } from '../../ui/over/cover';
import { openShareSheet } from '../../ui/over/share-sheet';
import { saveToPhone } from '../../ui/pictures/save-to-phone';
import { whenHeld } from '../../ui/pictures/when-held';
import type { Product, ProductDetail } from '../records';

/** The mall server keeps this picture too, for posters of members without one of their own. */
const usualHead = './static/assets/personal-img/man.png';

const productLink = ({ id }: Product) =>
  withReferee(`${packDomain}goodDetails.html?id=${encodeURIComponent(id)}`);

/** What the WeChat browser's menus send from this page, once the product is there. */
export function setProductShare(product: () => Product | null | undefined): void {
  if (!isWxBrowser()) return;
  let isOffered = false;
  effect(() => {
    const shown = product();
    if (!shown || isOffered) return;
    isOffered = true;
    const { product_name: title, product_remarks: desc, product_cover_image: imgUrl } = shown;
    offerWeChatShare(() => ({ title, desc, link: productLink(shown), imgUrl }));
  });
}

/** The poster on the screen: waited for, or its address. */
const poster = signal<{ picture?: string } | null>(null);

/** Has the mall draw a poster of the product that leads newcomers to it, and lets the member share it. */
export function showShare(product: ProductDetail): Promise<void> {
  return asMember({ name: 'showShare' }, () => drawPoster(product));
}

async function drawPoster(product: ProductDetail): Promise<void> {
  const asked = {};
  poster.value = asked;
  drawLayer('share-poster', <Poster />);
  const { qr_code_mould } = product;
  const user_head = phoneUser.value?.user_head || usualHead;
  try {
    const picture = await send<string>('qiniu/qr_code_share', {
      url: productLink(product),
      qr_code_mould,
      user_head,
    });
    await loaded(picture);
    // The member may have closed it in the meantime.
    if (poster.value !== asked) return;
    if (!isApp()) return showPoster(picture);
    poster.value = null;
    offerInApp(product, picture);
  } catch (reason) {
    if (poster.value === asked) poster.value = null;
    throw reason;
  }
}

function offerInApp(product: Product, picture: string): void {
  const link = {
    title: product.product_name,
    content: product.product_remarks,
    href: productLink(product),
    picture: product.product_cover_image,
  };
  openShareSheet(link, { text: '生成推广图片', choose: () => showPoster(picture) });
}

function showPoster(picture: string): void {
  poster.value = { picture };
}

/** How long the member waits for the poster's picture. */
const patience = 15_000;

function loaded(address: string): Promise<void> {
  return new Promise((resolve, reject) => {
    const fail = () => reject(noAnswer());
    const picture = new Image();
    picture.onload = () => resolve();
    picture.onerror = fail;
    picture.src = address;
    setTimeout(fail, patience);
  });
}

const save = (picture: string) => saveToPhone(picture, 'posters/');

function Poster() {
  if (!poster.value) return null;
  const { picture } = poster.value;
  const close = () => {
    poster.value = null;
  };
  return (
    <Cover label="推广图片" class="share-poster" close={close}>
      <button type="button" class="backdrop" aria-label="关闭" onClick={close} />
      {picture ? (
        <img
          src={picture}
          alt="商品海报，扫描二维码即可购买"
          {...(isApp() && whenHeld(() => save(picture), 1000))}
        />
      ) : (
        <p role="status">正在生成推广图片...</p>
      )}
      {picture && isApp() && (
        <button type="button" class="button" onClick={() => save(picture)}>
          保存图片
        </button>
      )}
      {picture && !isApp() && <p>长按图片保存，或发送给朋友</p>}
    </Cover>
  );
}
