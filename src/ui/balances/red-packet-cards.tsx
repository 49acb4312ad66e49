import { computed, signal } from '@preact/signals';
import { back, dcmAdd, goTo, phoneUser, pop_init } from 'shell';
import { HeadPicture } from '../pictures/head-picture';
import { recordTitleFun } from './ledger-types';

/** A red packet that the mall holds for the member until he opens it, or has seen it. */
export interface Packet {
  id: number;
  /** Its ledger code. */
  type: number;
  number: number;
}

/** What happens after the member has taken note of a reward: 0 his orders take the page's place, 1 he leaves it. */
export type AfterReward = 0 | 1 | 2;

const reward = pop_init('reward', 0, undefined, '购物红包');

export function showReward(amount: number | string, type: AfterReward = 0): void {
  const take = () => {
    reward.hide();
    setTimeout(() => {
      if (type === 0) goTo('order?key=4', 'replace');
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
}

const packets = signal<Packet[]>([]);
const total = computed(() => packets.value.reduce((sum, { number }) => dcmAdd(sum, number), 0));
const state = signal<'closed' | 'asked' | 'opened'>('closed');
const isFolded = signal(false);
const card = pop_init('cashbalance', 0, undefined, '未拆红包');
let collect: () => Promise<void>;

/** The member's waiting red packets, which he opens all at once: `collecting` puts them into his balance. */
export function showPackets(waiting: Packet[], collecting: () => Promise<void>): void {
  if (waiting !== packets.value) state.value = 'closed';
  collect = collecting;
  packets.value = waiting;
  card.show(<Card />);
}

/** One press asks for it once. */
async function openAll(): Promise<void> {
  if (state.value !== 'closed') return;
  state.value = 'asked';
  try {
    await collect();
    state.value = 'opened';
  } catch (reason) {
    state.value = 'closed';
    throw reason;
  }
}

function Card() {
  const count = packets.value.length;
  const isOpen = state.value === 'opened';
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
          disabled={state.value !== 'closed'}
          onClick={openAll}
        >
          <span aria-hidden>開</span>
        </button>
        <p class="packet-note" role="status">
          {state.value === 'asked' && '领取中...'}
        </p>
      </div>
      <div class="back" aria-hidden={!isOpen}>
        <Collected />
      </div>
    </div>
  );
}

function Collected() {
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
        红包总数量: {packets.value.length}个
      </button>
      <ul class={isFolded.value ? 'folded' : ''}>
        {packets.value.map(({ id, type, number }) => (
          <li key={id}>
            {recordTitleFun(type)}
            <b>{number}元</b>
          </li>
        ))}
      </ul>
    </>
  );
}
