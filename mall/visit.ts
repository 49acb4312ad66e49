import { once } from 'node:events';
import type { Running } from './server';
import { texts } from './sms';

export interface Answer<Data> {
  status: string;
  errMsg: string;
  data: Data;
  total?: number;
  isRepeated?: true;
}

export type Ask = <Data = unknown>(
  path: string,
  fields?: Record<string, string | number>,
) => Promise<Answer<Data>>;

/** Asks a running mall as a guest's page does; with credentials, as a member's. For tests. */
export function visit({ port }: Running, credentials: Record<string, string> = {}): Ask {
  return async (path, fields = {}) => {
    const body = new URLSearchParams(Object.entries(fields).map(([name, value]) => [name, String(value)]));
    const address = `http://127.0.0.1:${port}/brevashop/${path}.shtml`;
    return (await fetch(address, { method: 'POST', headers: credentials, body })).json();
  };
}

/** The same for a member who signs in first: without an account, the one who has been here for a while. */
export async function signedIn(running: Running, user_account = '13857126021', user_password = 'lumvia2027') {
  const { data } = await visit(running)<{ token: string }>('user_login', { user_account, user_password });
  return visit(running, { useraccount: user_account, token: data.token });
}

/** The code in the next text message that the mall sends, once `ask` has asked for it. */
export async function codeAfter({ mall }: Running, ask: () => Promise<unknown>): Promise<string> {
  const arrives = once(texts(mall), 'message');
  await ask();
  const [, text] = await arrives;
  return /\d{6}/.exec(text)?.[0] ?? '';
}

/** Sets a login password as somebody who has forgotten his. */
export async function setPassword(
  running: Running,
  user_phone: string,
  user_password: string,
): Promise<void> {
  const guest = visit(running);
  const code = await codeAfter(running, () =>
    guest('admin/sms/send_sms', { dest_mobiles: user_phone, model_id: 1 }),
  );
  const { status, errMsg } = await guest('common/update_user_password', { user_phone, user_password, code });
  if (status !== '0') throw new Error(errMsg);
}
