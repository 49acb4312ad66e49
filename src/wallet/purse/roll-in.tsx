/*
 * Shows the address of the member's account as a QR code and as text that a tap copies. The
 * library that draws the code is fetched the first time `Code` is drawn, and the rest of the
 * screen is usable meanwhile.
 */
import { library, toast } from 'shell';
import { copyText } from '../../ui/texts/copy-text';
import { Awaited, needed } from '../../ui/waiting/needed';
import type { TokenAccount } from './account';

const drawer = needed(() => library<typeof import('../../libraries/qrCode')>('qrCode'));

/** The member's own address, for whoever sends him tokens. */
export function RollIn({ own: { monoAccount } }: { own: TokenAccount }) {
  return (
    <div class="roll-in">
      <section>
        <p>扫二维码，转入Token</p>
        <div class="code">
          <Code text={monoAccount} />
        </div>
        <button type="button" onClick={() => text_copy(monoAccount)}>
          <span>转入地址</span>
          <b>{monoAccount}</b>
          <i>点击复制</i>
        </button>
      </section>
      <p class="warning">
        <b>提示</b>
        禁止向钱包地址转入Token之外的通证，
        <br />
        任何转入此地址的非Token通证将不可找回
      </p>
    </div>
  );
}

function Code({ text }: { text: string }) {
  if (!drawer.answer.value) {
    // Asks while drawing, but not after a failure: otherwise each new drawing would ask again by
    // itself.
    if (!drawer.isMissing.value) drawer.ask();
    return <Awaited of={drawer} name="二维码" outline="text" />;
  }
  // The path is measured in the same units as `size`, so the view box lets the code scale to any
  // width.
  const { path, size } = drawer.answer.value.drawnCode(text);
  return (
    <svg
      viewBox={`0 0 ${size} ${size}`}
      role="img"
      aria-label="转入地址的二维码"
      shape-rendering="crispEdges"
    >
      <path d={path} />
    </svg>
  );
}

async function text_copy(address: string): Promise<void> {
  // Both outcomes are told, since a browser may refuse to copy.
  toast((await copyText(address)) ? '转入地址复制成功' : '浏览器不支持自动复制', 1000);
}
