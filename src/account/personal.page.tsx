import '../ui/lists/menu-rows.css';
import type { ComponentChildren } from 'preact';
import { offer, pageTitle, phoneUser, ready, set_footer, show, whenShown } from 'shell';
import { PullDown } from '../ui/lists/pull-down';
import { pageModules } from '../ui/modules/page-modules';
import { askForMissing, Missing } from '../ui/waiting/needed';
import { Figures } from './personal/figures-card';
import { Head } from './personal/head';
import type { Region } from './personal/layout';
import { logOut } from './personal/log-out';
import { panel, refreshOffers } from './personal/offers';
import { Ranking } from './personal/ranking';
import {
  Agent,
  CloudStore,
  Coupons,
  CustomersOrders,
  Earnings,
  GoodsBalance,
  Orders,
  Tools,
} from './personal/shortcuts';
import { layout, refresh, stale } from './personal/state';
import { backToMall } from './personal/tool-actions';
import { Wallet } from './personal/wallet';
import { isWithinMall } from './within-mall';

/** What the operator has arranged below the member's own things. */
const modules = pageModules();

pageTitle.value = '个人中心';

ready(() => {
  // The shell is taking the visitor to sign in.
  if (!phoneUser.value) return;
  set_footer('personal');
  show(<Centre />);
  modules.ask();
  init();
  whenShown(init);
});

/** The question that is on its way for all of it, and when it began. */
let asking: { done: Promise<void>; began: number } | undefined;

/**
 * Brings all that the page shows of the member up to date, whichever page he comes back from. The app tells so in two
 * ways at once; but answers that have been on their way for longer may be older than what he has done since.
 */
function init(): Promise<void> {
  if (asking && Date.now() - asking.began < 500) return asking.done;
  const done = (asking?.done ?? Promise.resolve()).then(askForAll, askForAll).finally(() => {
    if (asking?.done === done) asking = undefined;
  });
  asking = { done, began: Date.now() };
  return done;
}
offer({ 'personal.init': init });

async function askForAll(): Promise<void> {
  if (!phoneUser.value) return;
  const star = phoneUser.value.user_star;
  await Promise.all([refresh(), refreshOffers()]);
  // The mall offers nothing to newcomers, and his level may have changed since the phone heard of it last.
  if (phoneUser.value?.user_star !== star) await refreshOffers();
}

const regions: Record<Region, () => ComponentChildren> = {
  agent: Agent,
  earnings: Earnings,
  goodsBalance: GoodsBalance,
  orders: Orders,
  customersOrders: CustomersOrders,
  coupons: Coupons,
  wallet: Wallet,
  cloudStore: CloudStore,
  ranking: Ranking,
  tools: Tools,
  modules: modules.View,
  logout: () => <Leave text="退出登录" act={logOut} />,
  backToMall: () => !isWithinMall && <Leave text="返回主商城" act={backToMall} />,
};

const Leave = ({ text, act }: { text: string; act: () => unknown }) => (
  <button type="button" class="last-row" onClick={() => act()}>
    {text}
  </button>
);

/** What is missing may be so for many reasons. The mall's own comes first. */
function Stale() {
  const parts = panel.isMissing.value ? [...stale.value, panel] : stale.value;
  const part = parts.find(({ refusal }) => refusal.value) ?? parts[0];
  if (!part) return null;
  return (
    <div class="stale" role="alert">
      <Missing of={part} again={() => Promise.all([init(), askForMissing()])} />
    </div>
  );
}

const Centre = () => (
  <div class="still-screen over-tabs centre">
    <PullDown refresh={init}>
      <Head />
      <Figures />
      <Stale />
      {layout.regions.map((name) => {
        const Part = regions[name];
        return <Part key={name} />;
      })}
    </PullDown>
  </div>
);
