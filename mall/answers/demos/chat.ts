import type { Answers } from '../../answer';
import type { Sockets } from '../../sockets';

export const answers: Answers = {};

/** The chat of the developers' test page. */
export const sockets: Sockets = { websocket: 'open' };
