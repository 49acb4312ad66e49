/*
 * Lists the shoppers who have written to a shop, with a badge for what is unread, and leads to the
 * conversation with each. The rows come from the mall by request, while a socket pushes newer
 * counts, which `unread` holds on top of the rows. A push about a shopper without a row, or a mark
 * left by the conversation page, fetches the list again. Choosing a row stores both sides for the
 * page that opens next.
 */
import { signal } from '@preact/signals';
import {
  $_GET,
  askRecord,
  asList,
  decoded,
  goTo,
  Nothing,
  ready,
  set_header,
  show,
  socketUrl,
  stored,
  whenShown,
} from 'shell';
import { ListBox } from '../ui/lists/list-box';
import { pagedRows } from '../ui/lists/paged-list';
import { HeadPicture } from '../ui/pictures/head-picture';
import { openSocket } from '../ui/socket';
import { shownText } from '../ui/texts/kept-text';

/** Somebody who has written to the shop, and the shop's service. */
interface Conversation {
  from_user_id: number;
  from_user_account: string;
  from_user_name: string;
  from_user_log: string;
  to_user_id: number;
  to_user_account: string;
  to_user_name: string;
  to_user_log: string;
  /**
   * Messages that are still unread, as of when the list was fetched.
   */
  read_count: number;
}

/** The shop's account, for which the member answers. */
const serviceAccount = decoded($_GET.serviceAccount);
/**
 * Also decides when the closing line shows: with up to 500 rows the list ends without it.
 */
const pageSize = 500;

const groupArr = pagedRows<Conversation>(
  async (x, y) => {
    const list = await askRecord<{ t: Conversation[] | null }>('websocket/find_group_messages', {
      x,
      y,
      to_user_account: serviceAccount,
    });
    return asList(list.t);
  },
  {
    count: pageSize,
    // The shop's own account is no shopper, so a row that comes from it is left out.
    keep: (rows) => rows.filter(({ from_user_account }) => from_user_account !== serviceAccount),
  },
);
/** How many messages of each shopper nobody has read, where it has changed since the list came. */
const unread = signal<Record<string, number>>({});

async function getGroup(): Promise<void> {
  // The conversation page sets this mark when it reports messages as read. The list fetched now
  // makes it obsolete, and left standing it would cause another reload at the next push.
  stored.remove('update_websocket');
  // Emptied before the request, not after it, so that a count pushed while the list is on its way
  // isn't lost.
  unread.value = {};
  await groupArr.reload();
}

ready(() => {
  set_header('websocketList', '客户列表', false);
  show(<Shoppers />);
  openSocket<never, Record<string, number>>({
    address: `${socketUrl}chat/${encodeURIComponent(serviceAccount)}/null`,
    hear: changeRead,
    // Pushes may have been missed while the connection was broken, so a renewed one fetches the
    // list; the first opening doesn't.
    opened: (isAgain) => isAgain && getGroup(),
  });
});
whenShown(getGroup);

/** The mall says whose messages wait, and how many: `{ "<service>/<shopper>": 2 }`. */
function changeRead(push: Record<string, number>): void {
  // `{ "shop/ann": 2 }` becomes `['ann', 2]`: the part after the slash is the shopper.
  const counts = Object.entries(push)
    .filter(([sides]) => sides !== 'undefined/undefined')
    .map(([sides, count]) => [sides.split('/')[1] ?? '', Number(count)] as const);
  unread.value = { ...unread.value, ...Object.fromEntries(counts) };
  // The shop's own account has no row but counts as known, or a push that names it would vibrate
  // and reload.
  const known = new Set([serviceAccount, ...groupArr.rows.value.map((row) => row.from_user_account)]);
  if (counts.some(([shopper]) => !known.has(shopper))) {
    vibration();
    setTimeout(getGroup, 100);
  }
  if (stored.take('update_websocket')) {
    vibration();
    getGroup();
  }
}

/**
 * Vibrates for 500 ms, rests for 300, then vibrates for 400. Some browsers have no `vibrate`,
 * hence the optional call.
 */
const vibration = () => navigator.vibrate?.([500, 300, 400, 300]);

function goWebsocket(item: Conversation): void {
  // `from_` is the shopper and `to_` the shop. They are renamed to the fields from which
  // `findParties` reads a member and a shop.
  const member = {
    user_id: item.from_user_id,
    user_account: item.from_user_account,
    user_name: item.from_user_name,
    user_head: item.from_user_log,
  };
  const shop = {
    merchant_id: item.to_user_id,
    merchant_account: item.to_user_account,
    merchant_name: item.to_user_name,
    merchant_logo: item.to_user_log,
  };
  // The app shows the conversation in a web view of its own, which has nothing of what this one keeps for itself.
  stored.set('socketUser', member);
  stored.set('socketMerchant', shop);
  // `findParties` compares `a` with the stored shop's account and `b` with the stored member's,
  // and finds nobody if either differs.
  const sides = new URLSearchParams({ a: serviceAccount, b: item.from_user_account, service: '1' });
  goTo(`websocket?${sides}`);
}

const Shoppers = () => (
  <div class="still-screen shoppers">
    <ListBox
      of={groupArr}
      refresh={getGroup}
      empty={
        <Nothing picture="speech-balloon" advice="有人咨询后会出现在这里" lead={null}>
          无数据
        </Nothing>
      }
      end={groupArr.rows.value.length > pageSize && '已经显示全部产品了'}
      row={(item) => <Shopper key={item.from_user_account} item={item} />}
    />
  </div>
);

function Shopper({ item }: { item: Conversation }) {
  const { from_user_account, from_user_name, from_user_log, read_count } = item;
  // A pushed 0 has to win over the row's count, which `??` allows and `||` would not: 3 in the
  // list and 0 pushed shows no badge.
  const count = unread.value[from_user_account] ?? Number(read_count);
  return (
    <li>
      <button type="button" class="go" onClick={() => goWebsocket(item)}>
        <span class="face">
          <HeadPicture src={from_user_log} size={44} />
          {count > 0 && <b class="badge-count">{count > 99 ? '99+' : count}</b>}
        </span>
        <span class="one-line">
          <b>{shownText(from_user_name)}</b> {from_user_account}
        </span>
      </button>
    </li>
  );
}
