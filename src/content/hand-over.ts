import {
  $_GET,
  askAs,
  changeMember,
  decoded,
  followUp,
  openPage,
  pageNamedBy,
  Refusal,
  tell,
  type UserRecord,
} from 'shell';

interface Known {
  id: number;
  user_account: string;
}

/**
 * Goes on with the session that a link from one of the operator's other sites carries, and opens the page that the
 * link names. `find` tells whose session it is; without it there is nothing to take over. Until the mall has answered
 * to the session, whoever is signed in here stays so.
 */
export async function takeOver(find?: () => Promise<Known>): Promise<void> {
  const folder = new URL('.', location.href).href;
  const target = pageNamedBy($_GET.target, folder) || pageNamedBy('index', folder);
  try {
    if (find) await adopt(await find(), decoded($_GET.token));
    openPage(target, 'replace');
  } catch (reason) {
    if (!(reason instanceof Refusal)) throw reason;
    await tell(reason);
    openPage('index.html', 'replace');
  }
}

async function adopt({ id, user_account }: Known, token: string): Promise<void> {
  const session = { token, account: user_account };
  const record = await askAs<UserRecord>(session, 'phone/password/find_user_byid', { id });
  changeMember({ ...record, token });
  await followUp(id);
}
