import {
  $_GET,
  askAs,
  changeMember,
  decoded,
  followUp,
  noAnswer,
  openPage,
  pageNamedBy,
  phoneUser,
  Refusal,
  tell,
  type UserRecord,
} from 'shell';
import { confirm } from '../ui/over/dialog';
import { shownText } from '../ui/texts/kept-text';

interface Known {
  id: number;
  user_account: string;
}

const token = takeToken();

/** Takes the session out of the address, so that neither the history nor the pages' references to one another hold it. */
function takeToken(): string {
  const taken = decoded($_GET.token);
  delete $_GET.token;
  const query = Object.entries($_GET).map(([name, value]) => `${name}=${value}`);
  history.replaceState(history.state, '', `${location.pathname}${query.length ? `?${query.join('&')}` : ''}`);
  return taken;
}

/**
 * Goes on with the session that a link from one of the operator's other sites carries, and opens the page that the
 * link names. `find` tells whose session it is; without it there is nothing to take over. Whoever is here, member or
 * guest, stays who he is until the mall has answered to the session and he has agreed.
 */
export async function takeOver(find?: () => Promise<Known>): Promise<void> {
  const folder = new URL('.', location.href).href;
  const home = pageNamedBy('index', folder);
  try {
    if (find) await adopt(await find());
    openPage(pageNamedBy($_GET.target, folder) || home, 'replace');
  } catch (reason) {
    if (!(reason instanceof Refusal)) throw reason;
    await tell(reason);
    openPage(home, 'replace');
  }
}

async function adopt({ id, user_account }: Known): Promise<void> {
  const session = { token, account: user_account };
  const record = await askAs<UserRecord | null>(session, 'phone/password/find_user_byid', { id });
  if (!record) throw noAnswer();
  if (!(await wantsToBe(record))) return;
  changeMember({ ...record, token });
  await followUp(id);
}

/**
 * Anybody can send a link. In another's account the visitor would leave his orders and his money with him, and what he
 * types there, down to his bank card.
 */
function wantsToBe({ user_name, user_account }: UserRecord): Promise<boolean> {
  // He can call himself as the visitor does, or after his number. The whole number comes first, and is his alone.
  const other = `${user_account}（昵称：${shownText(user_name)}）`;
  const own = phoneUser.value?.user_account;
  const question = own ? `当前账号是 ${own}，切换为 ${other}？` : `登录账号 ${other}？`;
  // He may have joined with the visitor's own number.
  return confirm(`${question}别人发来的链接请取消，即使是您的手机号`);
}
