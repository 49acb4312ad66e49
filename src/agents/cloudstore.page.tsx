/*
 * Runs the cloud store's screens from one page, picked by the address's `type`. `right` holds
 * whether the member may use the store, and it governs both what `CloudStore` draws and whether a
 * screen's data is asked for. On opening, `page_init` asks for the right, and its arrival sets off
 * the screen's first `ask`; later runs of `page_init` ask the screen directly.
 */
import type { ComponentType } from 'preact';
import { $_GET, goTo, keyIn, Nothing, phoneUser, ready, set_header, show, whenShown } from 'shell';
import { refreshBalances } from '../ui/balances/figures';
import { findPermissions } from '../ui/permissions';
import { LineIcon } from '../ui/pictures/line-icon';
import { matters, rightsOf } from '../ui/rights';
import { Awaited, needed } from '../ui/waiting/needed';
import { askForGoods, Confirm } from './cloudstore/confirm';
import { Orders, renew } from './cloudstore/orders';
import { Purchase, renewSupply } from './cloudstore/purchase';
import { Register } from './cloudstore/register';
import { Retail, renewStore } from './cloudstore/retail';
import { Mine, stock } from './cloudstore/stock';

interface Screen {
  title: string;
  View: ComponentType;
  /** Asks for what it shows, whenever somebody comes back to it. */
  ask?: () => unknown;
}

/** By the `type` of their addresses. */
const screens = {
  mine: { title: '我的云仓', View: Mine, ask: stock.reload },
  purchase: { title: '我要进货', View: Purchase, ask: renewSupply },
  retail: { title: '零售出仓', View: Retail, ask: renewStore },
  order: { title: '订单管理', View: Orders, ask: renew },
  register: { title: '新用户注册', View: Register },
  confirm: { title: '订单确认', View: Confirm, ask: askForGoods },
};
/**
 * Read once as the module loads, so the page keeps one screen until it is loaded again. A `type`
 * without a screen leads to `mine`.
 */
const pageType: Screen = screens[keyIn(screens, $_GET.type) ?? 'mine'];

/** Whether the member's level lets him keep goods here. */
const right = needed(async () => rightsOf(await findPermissions()).get(matters.cloudStore) === true);

const person = 'M12 4a4 4 0 1 0 0 8a4 4 0 1 0 0-8M4.5 20c.8-3.6 3.7-5.5 7.5-5.5s6.7 1.9 7.5 5.5';

const ToMemberCentre = () => (
  <button type="button" aria-label="会员中心" onClick={() => goTo('personal', 'replace')}>
    <LineIcon path={person} />
  </button>
);

ready(() => {
  set_header('cloudstore', pageType.title, true, $_GET.f ? undefined : <ToMemberCentre />);
  // Without a user only the header is set: nothing is drawn, and neither the right nor any goods
  // are asked for.
  if (!phoneUser.value) return;
  show(<CloudStore />);
  // Covers the moment when the right becomes known. A signal calls its subscribers only when its
  // value changes, so a right that stays true would not bring fresh data on a later return;
  // `page_init` does that.
  right.answer.subscribe((isAllowed) => void (isAllowed && pageType.ask?.()));
  page_init();
  whenShown(page_init);
});

/** What the goods cost depends on the red packets that he has now. */
function page_init(): void {
  refreshBalances();
  // Both null and false go on to `right.ask`, so a member who was turned down asks again when he
  // comes back, perhaps with a higher level.
  if (right.answer.value) pageType.ask?.();
  else right.ask();
}

function CloudStore() {
  const isAllowed = right.answer.value;
  // Null means not yet known and must be told apart from false, or every member would briefly read
  // that his level is too low.
  if (isAllowed === null) return <Awaited of={right} name="云仓" outline="rows" />;
  if (isAllowed) return <pageType.View />;
  return (
    <Nothing
      picture="package"
      advice="升级会员后，即可在云仓进货和出仓"
      lead={['查看会员卡', () => goTo('pubIndex?p=vipList')]}
    >
      你的等级不够，无法使用云仓
    </Nothing>
  );
}
