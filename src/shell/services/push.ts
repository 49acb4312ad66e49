import type { Runtime } from '../../platform/runtime';
import { isIos } from '../environment';
import { phoneUser } from '../member/session';
import { goTo } from '../navigation/navigation';
import { ignoreRefusal, Refusal } from '../server/refusal';
import { send } from '../server/requests';
import { stored } from '../storage';
import { readPush } from './push-payload';

/** Where a push message leads, by its type: to the tab of the message page that holds such messages. */
const targets: Record<string, string | undefined> = {
  1: 'message.html?key=1',
  2: 'message.html',
  3: 'message.html',
  4: 'message.html?key=2',
};

/** Opens the messages when the member taps a push message, or when one arrives while the app is open. */
export function getPush(runtime: Runtime): void {
  runtime.push.onMessage((payload) => {
    const message = readPush(payload);
    if (!message) return;
    runtime.push.clear();
    const target = targets[String(message.type)];
    if (target) goTo(target);
  });
}

/** Tells the mall which phone the member has, once for each sign-in. */
export async function getPushInfo(runtime: Runtime): Promise<void> {
  const clientid = await runtime.push.clientId();
  if (clientid === phoneUser.value?.clientid) return;
  const equipment_number = await runtime.deviceNumber();
  const phone_type = isIos() ? 2 : 1;
  try {
    await send('phone/user/update_user_equipment', { clientid, phone_type, equipment_number });
  } catch (reason) {
    ignoreRefusal(reason);
    // Without any answer the next page tries again.
    if (reason instanceof Refusal && !reason.status) return;
  }
  stored.set('equipment', '1');
}
