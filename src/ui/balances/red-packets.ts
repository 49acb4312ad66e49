// The cards bring no styles of their own.
import '../pictures/head-picture.css';
import './red-packets.css';
import { ask, askList, askRecord, ignoreRefusal, library, send, stored, unlessSilent } from 'shell';
import { outcome } from '../outcome';
import type { AfterReward, Packet } from './red-packet-cards';

/** Few visits need them, so a page loads them when there is a red packet. */
const cards = () => library<typeof import('../../libraries/redPackets')>('redPackets');

const isMember = () => Boolean(stored.record('phoneUser'));

let looking: Promise<void> | undefined;

/** The red packet for joining, shown once on a phone, and the news of any other. */
export const rebate = {
  /** However often a page asks, one packet is taken once. */
  getOne(): Promise<void> {
    looking ??= findRegisterPacket()
      .catch(unlessSilent)
      .finally(() => {
        looking = undefined;
      });
    return looking;
  },

  async reward_init(amount: number | string, type?: AfterReward): Promise<void> {
    const { showReward } = await cards();
    showReward(amount, type);
  },
};

/**
 * Shows the red packet that a new member gets for joining. The phone notes that there is none to come only when the mall
 * has said so, or has marked it as received; after a failure it asks again.
 */
async function findRegisterPacket(): Promise<void> {
  if (stored.text('getRebate') || !isMember()) return findPackets();
  const question = { type: 92, jeJfType: 2, state: 2, sourceStarSort: 0 };
  const find = () => ask<Packet | null>('phone/rebate/getOne', question);
  const packet = await find();
  if (!packet?.id) {
    stored.set('getRebate', '1');
    return findPackets();
  }
  // Nothing is taken that could not be shown.
  const { showReward } = await cards();
  await outcome(send('phone/rebate/updateById', { id: packet.id, state: 1 }), {
    find: async () => (await find())?.id !== packet.id,
  });
  stored.set('getRebate', '1');
  showReward(packet.number, 2);
}

let rebateArr: Packet[] = [];
let isClickCollect = 0;
let tellFound: ((isClickCollect: number) => void) | undefined;

/** The member's commissions, which come as red packets: he opens them himself, or the mall has them collected silently. */
export const rebateReceive = {
  /**
   * Asks for what is waiting. With `found` the caller decides when to show the card; it learns whether there is one, also
   * when the packets are opened. `ended` is called whatever has become of them: they may be in the member's balance.
   */
  find_data: (found?: (isClickCollect: number) => void, ended?: () => void) =>
    findPackets(found, ended).catch(unlessSilent),

  async cashbalance_init(ended?: () => void): Promise<void> {
    const waiting = rebateArr;
    if (!waiting.length) return;
    const collect = () =>
      get_rebate_receive(waiting).finally(() => {
        ended?.();
      });
    if (isClickCollect) return (await cards()).showPackets(waiting, collect);
    rebateArr = [];
    await collect().catch(unlessSilent);
  },
};

const findWaiting = () => askList<Packet>('phone/rebate/find_rebate_receive');

/** The mall collects all that is waiting. */
async function get_rebate_receive(waiting: Packet[]): Promise<void> {
  const isWaiting = ({ id }: Packet) => waiting.some((one) => one.id === id);
  const areCollected = async () => !(await findWaiting()).some(isWaiting);
  await outcome(send('phone/rebate/rebate_receive'), { find: areCollected });
  tellFound?.(0);
}

async function findPackets(found?: (isClickCollect: number) => void, ended?: () => void): Promise<void> {
  if (!isMember()) return;
  tellFound = found;
  rebateArr = await findWaiting();
  if (!rebateArr.length) return found?.(0);
  const answer = await askRecord<{ isClickCollect: number }>('phone/rebate/find_click_collect');
  isClickCollect = Number(answer.isClickCollect);
  // By the time of the tap the card is there.
  if (isClickCollect) cards().catch(ignoreRefusal);
  found?.(isClickCollect);
  if (!found || !isClickCollect) await rebateReceive.cashbalance_init(ended);
}
