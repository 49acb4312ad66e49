import { library } from '../loader/library';
import { replaceable } from '../replaceable';

/**
 * Asks a member whom WeChat has brought for his phone number. `state` says what follows once it is bound: 1 the page
 * loads again, 2 the member centre shows it, 5 only what `callback` does.
 */
export const set_userLogin: typeof replaceable.set_userLogin = (...how) => replaceable.set_userLogin(...how);

replaceable.set_userLogin = async (state = 1, callback) => {
  const { open } = await library<typeof import('../../libraries/bindPhone')>('bindPhone');
  open(state, callback);
};
