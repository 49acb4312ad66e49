/*
 * Shows the code with which a member collects an order in a store, explains how that works, and
 * saves the code as a picture. `yourself` fetches the code through `showCode` and ends in
 * `showCollected` when the answer says that the goods have been handed over. Saving goes to the
 * phone in the app, and elsewhere through a canvas that becomes a download.
 */
import { useMemo } from 'preact/hooks';
import { isApp, isWxBrowser, noAnswer, phoneUser, pop_init, Refusal, send, toast } from 'shell';
import { codePopUp, showCode } from '../../ui/over/code-pop-up';
import { saveToPhone } from '../../ui/pictures/save-to-phone';
import { whenHeld } from '../../ui/pictures/when-held';
import type { Order } from '../records';
import { confirmingSite } from '../shared';

/**
 * Kept in two pieces because `fillText` doesn't wrap: `draw` writes each on a line of its own, and
 * the card joins them.
 */
const tip = ['温馨提示：凭借此二维码可以在商城线下店', '领取您购买的商品！'];

/**
 * Shows the code that the store's staff scan when the member collects his goods. `update` shows how the orders stand
 * afterwards.
 */
export async function yourself(order: Order, update: () => void): Promise<void> {
  const { id } = order;
  const url = `${confirmingSite}selfMade.html`;
  const find = () =>
    send<string>('phone/third/invite_code', { url, id, user_head: phoneUser.value?.user_head ?? '' });
  try {
    await showCode('自取二维码', find, (code) => <PickUpCode of={order} code={code} />, update);
  } catch (reason) {
    // Word that the goods have been collected arrives as a refusal with exactly this text.
    // Anything else is thrown on, so a different wording would count as a failure.
    if (!(reason instanceof Refusal) || reason.message !== '到店自取成功') throw reason;
    showCollected(update);
  }
}

const PickUpCode = ({ of: { agent_name, agent_address }, code }: { of: Order; code?: string }) => (
  <div class="code-card">
    <h2>自取二维码</h2>
    {code ? <Code address={code} /> : <i class="waiting" />}
    <p>
      <b>{agent_name}</b>
      <br />
      {agent_address}
    </p>
    <p class="tip">{tip.join('')}</p>
    {isWxBrowser() ? (
      <p>长按图片保存</p>
    ) : (
      <button type="button" class="button" disabled={!code} onClick={() => code && save(code)}>
        保存图片
      </button>
    )}
  </div>
);

/**
 * The handlers are made anew only when the address changes, so drawing again doesn't replace them
 * while a finger is held down.
 */
function Code({ address }: { address: string }) {
  // WeChat has a menu of its own for pictures.
  const held = useMemo(() => (isWxBrowser() ? {} : whenHeld(() => save(address), 500)), [address]);
  return <img src={address} alt="自取二维码" {...held} />;
}

function showCollected(update: () => void): void {
  codePopUp('到店自取成功', update).show(
    <div class="code-card">
      <i class="done" />
      <h2>到店自取成功</h2>
      <p>您已经领取到商城订单产品</p>
      <p>感谢您的信任！</p>
    </div>,
  );
}

export function explainPickUp(): void {
  pop_init('pick-up', true, undefined, '到店自取说明').show(
    <div class="code-card">
      <h2>到店自取说明</h2>
      <ol>
        <li>1、点击“到店自取”，生成自取二维码</li>
        <li>2、出示自取二维码给店铺相关人员</li>
        <li>3、店铺人员通过扫码确认自取商品等信息</li>
      </ol>
    </div>,
  );
}

function save(code: string): void {
  if (isApp()) saveToPhone(code, 'codes/');
  else download(code);
}

/** Draws the code with its title and what it is for, and gives it to the browser as a file. */
function download(code: string): void {
  const picture = new Image();
  // Must be set before `src`. Without it a picture from another origin taints the canvas, and
  // `toDataURL` throws.
  picture.crossOrigin = 'anonymous';
  picture.onload = () => {
    const link = document.createElement('a');
    link.download = 'vexQrcode';
    link.href = draw(picture);
    link.click();
  };
  picture.onerror = () => toast(noAnswer().message, 1000);
  picture.src = code;
}

const sharpness = 3;

function draw(code: HTMLImageElement): string {
  const sheet = document.createElement('canvas');
  sheet.width = 253 * sharpness;
  sheet.height = 269 * sharpness;
  const pen = sheet.getContext('2d') as CanvasRenderingContext2D;
  // From here on positions count in units of 253 by 269, while the canvas has 759 by 807 pixels.
  pen.scale(sharpness, sharpness);
  // A canvas starts out transparent, so the white ground has to come before text and code.
  pen.fillStyle = '#fff';
  pen.fillRect(0, 0, 253, 269);
  const write = (text: string, y: number, size: number, colour: string) => {
    pen.font = `${size}px sans-serif`;
    pen.fillStyle = colour;
    pen.fillText(text, 35, y);
  };
  write('自取二维码', 47, 14, '#666666');
  write(tip[0] ?? '', 225, 9, '#ec3e3e');
  write(tip[1] ?? '', 240, 9, '#ec3e3e');
  // Centred: 68 on the left, 117 wide, and 253 - 68 - 117 = 68 on the right. It ends at 193, above
  // the first line of the tip at 225.
  pen.drawImage(code, 68, 76, 117, 117);
  return sheet.toDataURL('image/png');
}
