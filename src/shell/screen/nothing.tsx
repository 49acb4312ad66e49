import type { ComponentChildren } from 'preact';
import { useLayoutEffect, useRef } from 'preact/hooks';
import { assetFolder, openPage, pageKey } from '../addresses/page-address';
import { $_GET, isAlliancePage } from '../environment';
import { goTo } from '../navigation/navigation';
import { tooFast } from '../server/refusal';
import type { Icon } from './icons';

/** What a button says, and what it does. */
export type Lead = [text: string, act: () => unknown];

/** The alliance has a home of its own, and stays in one web view. */
const openHome = isAlliancePage ? () => openPage('alliance/index.html') : () => goTo('index');
/** The way out of a page in a frame is that of the page around it. */
const hasHome = !$_GET.iframe && !/^(alliance\/)?index$/.test(pageKey);
const home: Lead | null = hasHome ? ['去首页逛逛', openHome] : null;

/**
 * Stands in place of a page, or of its only list, that has nothing to show: a picture, one line, perhaps some advice,
 * and a button that leads on. The picture is at one height on all pages, with tabs above it or without.
 *
 *     <Nothing picture="package" advice="去看看今天有什么好东西吧">您还没有相关订单</Nothing>
 *     <Nothing picture="ticket" lead={['前往领券中心', openCouponCentre]}>暂无优惠券</Nothing>
 */
export function Nothing({
  picture = 'magnifying-glass-tilted-left',
  advice,
  lead = home,
  other,
  class: kind = '',
  children,
}: {
  picture?: Icon;
  advice?: string;
  /** The main button. Without one it leads to the home page; null leaves it out where the page itself leads on. */
  lead?: Lead | null;
  /** Another way on, below the main one. */
  other?: Lead | null;
  class?: string;
  /** One line that says what there is none of. */
  children: ComponentChildren;
}) {
  const whole = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    if (whole.current) hang(whole.current);
  }, []);
  return (
    <div class={`nothing ${kind}`} ref={whole}>
      <i class={`picture ${picture === unplugged ? unplugged : ''}`}>
        {picture !== unplugged && <img src={`${assetFolder}icons/${picture}.svg`} alt="" />}
      </i>
      <h2>{children}</h2>
      {advice && <p>{advice}</p>}
      {lead && (
        <button type="button" class="button" onClick={() => lead[1]()}>
          {lead[0]}
        </button>
      )}
      {other && (
        <button type="button" class="other" onClick={() => other[1]()}>
          {other[0]}
        </button>
      )}
    </div>
  );
}

/** The document itself brings this picture, since it is for pages to which nothing comes. */
const unplugged = 'electric-plug';

/**
 * Stands in place of a page that has not come, and asks for it again. Where the mall has answered "no", its own words
 * stand there, and lead on in the first place; who was only too quick asks again.
 */
export function Failed({
  name = '',
  refusal,
  again,
}: {
  /** What the page shows, such as 订单. */
  name?: string;
  /** The mall's words. */
  refusal?: string;
  again: () => unknown;
}) {
  const retry: Lead = ['重新加载', again];
  if (refusal === tooFast)
    return (
      <Nothing class="failed" picture="hourglass-done" lead={retry} other={home}>
        {refusal}
      </Nothing>
    );
  if (refusal)
    return (
      <Nothing class="failed" lead={home ?? retry} other={home && retry}>
        {refusal}
      </Nothing>
    );
  return (
    <Nothing class="failed" picture={unplugged} advice="请检查网络后再试" lead={retry} other={home}>
      {name}加载失败
    </Nothing>
  );
}

/** In rem, from the top of the screen to the picture; and to what stands above it, where that reaches further down. */
const height = 1.62;
const distance = 0.3;

function hang(element: HTMLElement): void {
  const rem = Number.parseFloat(getComputedStyle(document.documentElement).fontSize);
  const above = element.getBoundingClientRect().top / rem;
  element.style.paddingTop = `${Math.max(height - above, distance)}rem`;
}
