import { $_GET, decoded, goTo, Nothing, phoneUser, ready, set_header, set_phone, show } from 'shell';
import { ListBox } from '../ui/lists/list-box';
import { byOffset, pagedRows } from '../ui/lists/paged-list';
import { HeadPicture } from '../ui/pictures/head-picture';
import { shownText } from '../ui/texts/kept-text';

/** Somebody whom a member has brought, or who was brought by those. */
interface Fan {
  user_head: string;
  user_account: string;
  user_name: string;
  /** 1: he has bought something, and has a level. */
  user_isavailable: number;
  star_name: string;
  cumulat_spent: number | string;
}

const names = ['一级粉丝', '二级粉丝', '三级粉丝'];
const typeid = names[Number($_GET.typeid)] ? Number($_GET.typeid) : 0;
const own = phoneUser.value?.user_account;
/** Whose fans they are. */
const account = decoded($_GET.user_account) || own;

/** The phone numbers of strangers are theirs: a member sees those of the fans whom he has brought himself. */
const areOwn = typeid === 0 && account === own;

const fans = pagedRows(
  byOffset<Fan>('phone/user/find_fan', () => ({ user_account: account, need: typeid + 1 })),
);

ready(() => {
  set_header('fans', names[typeid]);
  show(<Fans />);
});

const toJunioFans = ({ user_account }: Fan) =>
  goTo(`fans?typeid=0&user_account=${encodeURIComponent(user_account)}`);

const Fans = () => (
  <div class="still-screen fans">
    <ListBox
      of={fans}
      empty={<Nothing picture="busts-in-silhouette">暂时没有粉丝记录哦~</Nothing>}
      end="已经显示全部粉丝了"
      row={(fan) => <FanCard key={fan.user_account} fan={fan} />}
    />
  </div>
);

const FanCard = ({ fan }: { fan: Fan }) => (
  <li class="fan">
    <div>
      <HeadPicture src={fan.user_head} size={44} />
      <dl>
        <dt>账号：</dt>
        <dd>
          {areOwn ? fan.user_account : set_phone(fan.user_account)}
          {Number(fan.user_isavailable) === 1 ? <b>{fan.star_name}</b> : <b class="inactive">未激活</b>}
        </dd>
        <dt>姓名：</dt>
        <dd class="two-lines">{shownText(fan.user_name)}</dd>
      </dl>
      <p class="spent">
        <strong>{fan.cumulat_spent}</strong>
        总消费
      </p>
    </div>
    <button type="button" class="go" onClick={() => toJunioFans(fan)}>
      查看下级粉丝
    </button>
  </li>
);
