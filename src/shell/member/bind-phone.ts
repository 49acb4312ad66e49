import { library } from '../loader/library';

/**
 * Asks a member whom WeChat has brought for his phone number. `state` says what follows once it is bound: 1 the page
 * loads again, 2 the member centre shows it, 5 only what `callback` does.
 */
export async function set_userLogin(state: 1 | 2 | 5 = 1, callback?: () => void): Promise<void> {
  const { open } = await library<typeof import('../../libraries/bindPhone')>('bindPhone');
  open(state, callback);
}
