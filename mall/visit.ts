import type { Running } from './server';

export interface Answer<Data> {
  status: string;
  errMsg: string;
  data: Data;
  total?: number;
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
