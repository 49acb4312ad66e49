/*
 * Lists vouchers in three tabs, with one paged list for each state. The lists are set up when the
 * script loads, and `VouchersOfTab` picks one by the number of its tab. A tap on a row leads to
 * the page of that voucher.
 */
import { $_GET, goTo, Nothing, ready, set_header, show, whenShown } from 'shell';
import { ListBox } from '../ui/lists/list-box';
import { byPage, pagedRows } from '../ui/lists/paged-list';
import { Tabs } from '../ui/lists/tabs';
import { Thumbnail } from '../ui/pictures/thumbnail';
import { remembered } from '../ui/remembered';
import { pictureOf, stateOf, type Voucher, validity } from './voucher';

/** By the state of the vouchers in them. */
const tabs = ['未使用', '已使用', '已失效'];

/**
 * `key=2` gives 2. A missing key gives NaN and `key=7` has no name in `tabs`, so both become 0 on
 * the next line.
 */
const wanted = Number.parseInt($_GET.key ?? '', 10);
const tab = remembered('tab', tabs[wanted] ? wanted : 0);
/**
 * The index is sent as `state`, so the order of `tabs` must stay that of the states 0, 1 and 2.
 */
const vouchers = tabs.map((_, state) =>
  pagedRows(byPage<Voucher>('phone/productWriteUser/select', () => ({ state }))),
);

ready(() => {
  set_header('verify', '核销界面');
  show(<Vouchers />);
});
// One may have been used meanwhile.
whenShown(() => {
  // A voucher that was used leaves one list and enters another, so reloading the open tab alone
  // would not do.
  for (const list of vouchers) list.reload();
});

const Vouchers = () => (
  <div class="still-screen vouchers">
    <Tabs names={tabs} current={tab} page={VouchersOfTab} />
  </div>
);

const VouchersOfTab = (state: number) => (
  <ListBox
    of={vouchers[state]}
    class="voucher-list"
    empty={<Nothing picture="ticket">还没有核销信息</Nothing>}
    end="已经显示全部了"
    row={(voucher) => <Ticket key={voucher.id} voucher={voucher} />}
  />
);

const Ticket = ({ voucher }: { voucher: Voucher }) => (
  <li class={`voucher state-${voucher.state}`}>
    <button type="button" onClick={() => goTo(`verify_detail?id=${voucher.id}`)}>
      <Thumbnail src={pictureOf(voucher)} size={64} />
      <span>
        <b class="two-lines">{voucher.title}</b>
        {!voucher.userGradeIds && <small>{voucher.userOperatGrade?.agentName}</small>}
        <small>{validity(voucher)}</small>
      </span>
      <em>{stateOf(voucher)}</em>
    </button>
  </li>
);
