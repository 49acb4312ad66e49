import './wallet.css';
import type { ComponentChildren, ComponentType } from 'preact';
import { $_GET, back, goTo, type Outline, phoneUser, ready, set_header, show, whenShown } from 'shell';
import { LineIcon } from '../../ui/pictures/line-icon';
import { Awaited } from '../../ui/waiting/needed';
import { account, settings, type TokenAccount } from './account';
import { Home } from './home';
import { askForPledges, PledgeDividend, tips } from './pledge-dividend';
import { askForTerms, PledgeForm } from './pledge-form';
import { movements, PassDetails, Records } from './records';
import { followTab, ReleaseDetail, Releases } from './release-records';
import { askForAll, ReleaseForm, running } from './releases';
import { RollIn } from './roll-in';
import { given, RollOut, scanQRCode } from './roll-out';

export interface Screen {
  title: string;
  View: ComponentType<{ own: TokenAccount }>;
  /** Stands at the right of its title. */
  action?: ComponentChildren;
  /** Asks for what it shows beside the account: when it opens, and whenever somebody comes back to it. */
  ask?: () => unknown;
  /** Its form, where that is not the first screen's. */
  outline?: Outline;
}

const IconButton = ({ name, path, act }: { name: string; path: string; act: () => unknown }) => (
  <button type="button" aria-label={name} onClick={act}>
    <LineIcon path={path} />
  </button>
);
const scan = 'M4 8V4h4M16 4h4v4M20 16v4h-4M8 20H4v-4M4 12h16';
const question = 'M12 3a9 9 0 1 0 0 18a9 9 0 1 0 0-18M9.5 9.5a2.5 2.5 0 1 1 2.5 3v1M12 16.5v.1';

export const TextButton = ({ name, act }: { name: string; act: () => unknown }) => (
  <button type="button" onClick={act}>
    {name}
  </button>
);

/** By the `done` of their addresses. */
export const screens = {
  home: { title: '我的通证', View: Home, ask: running.ask },
  rollIn: { title: '转入', View: RollIn, outline: 'code' },
  rollOut: {
    title: '转出',
    View: RollOut,
    action: <IconButton name="扫一扫" path={scan} act={scanQRCode} />,
    ask: settings.ask,
    outline: 'amount',
  },
  record: {
    title: 'Token 记录',
    View: () => <Records of={movements} />,
    action: <TextButton name="筛选" act={movements.screenShow} />,
    ask: movements.rows.reload,
    outline: 'rows',
  },
  passDetails: { title: '通证明细', View: PassDetails },
  release: {
    title: '释放通证',
    View: ReleaseForm,
    action: <TextButton name="释放记录" act={() => goTo('pubIndex?p=purse&done=releaseRecord')} />,
    ask: askForAll,
    outline: 'amount',
  },
  releaseRecord: { title: '释放通证', View: Releases, ask: askForAll, outline: 'rows' },
  releaseDetail: { title: '释放记录', View: ReleaseDetail },
  pledgeDividend: {
    title: '质押分红',
    View: PledgeDividend,
    action: <IconButton name="提示" path={question} act={tips} />,
    ask: askForPledges,
  },
  pledge: { title: '质押', View: PledgeForm, ask: askForTerms, outline: 'amount' },
  redeem: { title: '赎回', View: PledgeForm, ask: askForTerms, outline: 'amount' },
} satisfies Record<string, Screen>;

/** Who was led here by a code from outside comes to the wallet next. */
const isback = () => (given ? goTo('pubIndex?p=purse', 'replace') : back());

/** Opens the screen that the address names; what it names wrongly is the first one. */
export function openWallet(all: { home: Screen } & Record<string, Screen>): void {
  const { done = '' } = $_GET;
  const screen = (Object.keys(all).includes(done) && all[done]) || all.home;
  const { title, action, ask, outline, View } = screen;
  const renew = () => {
    account.ask();
    ask?.();
  };
  // Every screen needs the account, and the first one opens it.
  const Wallet = () => {
    const own = account.answer.value;
    return own ? <View own={own} /> : <Awaited of={account} name="通证账户" outline={outline} />;
  };
  ready(() => {
    set_header('purse', title, true, action, isback);
    if (done === 'releaseRecord') followTab();
    if (!phoneUser.value) return;
    show(<Wallet />);
    renew();
    whenShown(renew);
  });
}
