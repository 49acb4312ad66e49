import type { IncomingMessage } from 'node:http';

const address = /^https?:\/\/(([\w-]+\.)*localhost|127\.0\.0\.1)(:\d+)?$/i;

/**
 * Whether a page of this machine asks. Any website that a developer visits can send requests here, and can give this
 * machine a name of its own, under which the browser takes the two for one.
 */
export const isOnThisMachine = ({ headers }: IncomingMessage): boolean =>
  address.test(`http://${headers.host}`) && (!headers.origin || address.test(headers.origin));
