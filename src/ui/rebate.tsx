import './rebate.css';
import { computed, signal } from '@preact/signals';
import { ask, back, dcmAdd, goTo, phoneUser, pop_init, send, stored, unlessSilent } from 'shell';
import { HeadPicture } from './head-picture';
import { recordTitleFun } from './ledger-types';

/** A red packet that the mall holds for the member until he opens it, or has seen it. */
interface Packet {
  id: number;
  /** Its ledger code. */
  type: number;
  number: number;
}

const isMember = () => Boolean(stored.record('phoneUser'));

/** What happens after the member has taken note of a reward: 0 his red packets open, 1 the page is left. */
type AfterReward = 0 | 1 | 2;

const reward = pop_init('reward');

/** The red packet for joining, shown once on a phone, and the news of any other. */
export const rebate = {
  getOne: () => findRegisterPacket().catch(unlessSilent),

  reward_init(amount: number | string, type: AfterReward = 0): void {
    const take = () => {
      reward.hide();
      setTimeout(() => {
        if (type === 0) goTo('order?key=4');
        if (type === 1) back();
      }, 1000);
    };
    reward.show(
      <div class="red-packet">
        <h2>恭喜您获得购物红包</h2>
        <p class="packet-amount">
          {Number(amount).toFixed(1)}
          <small>元</small>
        </p>
        <button type="button" class="packet-coin" aria-label="收下红包" onClick={take}>
          <span aria-hidden>收</span>
        </button>
      </div>,
    );
  },
};

/** The phone asks no more once there was none, or once the member's is marked as received: a failure loses nothing. */
async function findRegisterPacket(): Promise<void> {
  if (stored.text('getRebate') || !isMember()) return rebateReceive.find_data();
  const question = { type: 92, jeJfType: 2, state: 2, sourceStarSort: 0 };
  const packet = await ask<Packet | null>('phone/rebate/getOne', question);
  if (packet?.id) await send('phone/rebate/updateById', { id: packet.id, state: 1 });
  stored.set('getRebate', '1');
  if (packet?.id) rebate.reward_init(packet.number, 2);
  else await rebateReceive.find_data();
}

const rebateArr = signal<Packet[]>([]);
const total = computed(() => rebateArr.value.reduce((sum, { number }) => dcmAdd(sum, number), 0));
const isClickCollect = signal(0);
const collecting = signal<'closed' | 'asked' | 'opened'>('closed');
const isFolded = signal(false);
const card = pop_init('cashbalance');

/** The member's commissions, which come as red packets: he opens them himself, or the mall has them collected silently. */
export const rebateReceive = {
  /** Asks for what is waiting. With `found` the caller decides when to show the card; it learns whether there is one. */
  find_data: (found?: (isClickCollect: number) => void) => findPackets(found).catch(unlessSilent),

  cashbalance_init(): void {
    if (!rebateArr.value.length) return;
    if (isClickCollect.value) card.show(<Card />);
    else get_rebate_receive();
  },
};

async function findPackets(found?: (isClickCollect: number) => void): Promise<void> {
  if (!isMember()) return;
  const packets = (await ask<Packet[] | null>('phone/rebate/find_rebate_receive')) ?? [];
  rebateArr.value = packets;
  collecting.value = 'closed';
  if (!packets.length) return found?.(0);
  const answer = await ask<{ isClickCollect: number }>('phone/rebate/find_click_collect');
  isClickCollect.value = Number(answer.isClickCollect);
  found?.(isClickCollect.value);
  if (!found || !isClickCollect.value) rebateReceive.cashbalance_init();
}

/** The mall collects all that is waiting; one press asks for it once. */
async function get_rebate_receive(): Promise<void> {
  if (collecting.value !== 'closed') return;
  collecting.value = 'asked';
  try {
    await send('phone/rebate/rebate_receive');
    collecting.value = 'opened';
  } catch (reason) {
    collecting.value = 'closed';
    // Nobody waits for what is collected in silence.
    if (isClickCollect.value) throw reason;
    unlessSilent(reason);
  }
}

function Card() {
  const count = rebateArr.value.length;
  const isOpen = collecting.value === 'opened';
  return (
    <div class={`card ${isOpen ? 'turned' : ''}`}>
      <div class="red-packet front" aria-hidden={isOpen}>
        <h2>
          你有<b>{count}</b>个未拆红包
        </h2>
        <button
          type="button"
          class="packet-coin"
          aria-label="拆红包"
          disabled={collecting.value !== 'closed'}
          onClick={get_rebate_receive}
        >
          <span aria-hidden>開</span>
        </button>
        <p class="packet-note" role="status">
          {collecting.value === 'asked' && '领取中...'}
        </p>
      </div>
      <div class="back" aria-hidden={!isOpen}>
        <Collected />
      </div>
    </div>
  );
}

function Collected() {
  const count = rebateArr.value.length;
  return (
    <>
      <header>
        <HeadPicture src={phoneUser.value?.user_head} size={52} />
        共收到
        <strong>{total}</strong>
      </header>
      <button
        type="button"
        class="fold"
        aria-expanded={!isFolded.value}
        onClick={() => {
          isFolded.value = !isFolded.value;
        }}
      >
        红包总数量: {count}个
      </button>
      <ul class={isFolded.value ? 'folded' : ''}>
        {rebateArr.value.map(({ id, type, number }) => (
          <li key={id}>
            {recordTitleFun(type)}
            <b>{number}元</b>
          </li>
        ))}
      </ul>
    </>
  );
}
