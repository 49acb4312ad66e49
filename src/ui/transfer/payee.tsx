import './payee.css';
import '../pictures/head-picture.css';
import { computed, type ReadonlySignal, type Signal, signal } from '@preact/signals';
import { askRecord, isRefused, phoneUser, toast } from 'shell';
import { HeadPicture } from '../pictures/head-picture';
import { shownText } from '../texts/kept-text';

/** The member who is to get something. */
export interface Payee {
  id: number;
  user_account: string;
  user_name: string;
  user_phone: string;
  user_head?: string | null;
  star: number;
}

/** The account that a member types, and whose it is. */
export interface PayeeSearch {
  account: Signal<string>;
  /** Whose account it is: undefined until that was checked, null for nobody's. It never is that of an earlier text. */
  payee: ReadonlySignal<Payee | null | undefined>;
  isChecking: ReadonlySignal<boolean>;
  /** Asks the mall whose it is, or waits for the answer that is on its way. */
  check(): Promise<void>;
}

const phrases = { none: '转出账号不能为空!', own: '不能转给自己!' };

export function payeeSearch(initial = '', { none, own } = phrases): PayeeSearch {
  const account = signal(initial);
  const typed = computed(() => account.value.trim());
  const answer = signal<{ to: string; payee: Payee | null } | null>(null);
  const asking = signal<string | null>(null);

  let finding = Promise.resolve();
  async function check(): Promise<void> {
    const asked = typed.value;
    if (!asked) return toast(none, 1000);
    if (asked === phoneUser.value?.user_account) return toast(own, 1000);
    if (asking.value !== asked) finding = find(asked);
    return finding;
  }

  async function find(asked: string): Promise<void> {
    asking.value = asked;
    try {
      const payee = await findPayee(asked);
      if (typed.value === asked) answer.value = { to: asked, payee };
    } finally {
      if (asking.value === asked) asking.value = null;
    }
  }

  return {
    account,
    payee: computed(() => (answer.value?.to === typed.value ? answer.value.payee : undefined)),
    isChecking: computed(() => asking.value === typed.value),
    check,
  };
}

/** The member with this account, or null when there is none. */
export async function findPayee(user_phone: string): Promise<Payee | null> {
  try {
    return await askRecord<Payee>('phone/password/find_user_byuserphone', { user_phone });
  } catch (reason) {
    if (isRefused(reason)) return null;
    throw reason;
  }
}

/** A card that asks for the account, and shows whose it is. */
export function PayeeCard({
  of: { account, payee, isChecking, check },
  label,
  placeholder = `请输入${label}`,
  unknown,
}: {
  of: PayeeSearch;
  label: string;
  placeholder?: string;
  /** What it says when nobody has this account. */
  unknown: string;
}) {
  return (
    <section class="value-card">
      <label>
        <span>{label}</span>
        <input
          value={account}
          onInput={(event) => {
            account.value = event.currentTarget.value;
          }}
          placeholder={placeholder}
          autocomplete="off"
          autocapitalize="off"
          spellcheck={false}
        />
      </label>
      <button type="button" class="check-payee" aria-busy={isChecking.value} onClick={check}>
        检测账号
      </button>
      <div role="status">{payee.value ? <Face of={payee.value} /> : payee.value === null && unknown}</div>
    </section>
  );
}

const Face = ({ of: { user_account, user_name, user_head } }: { of: Payee }) => (
  <div class="seen payee">
    <span>
      <HeadPicture src={user_head} size={52} />
      <svg viewBox="0 0 16 16" aria-hidden="true">
        <path d="m3 8.5 3.5 3.5L13 5" />
      </svg>
    </span>
    <div>
      <p>账号：{user_account}</p>
      <p>
        昵称：<b>{shownText(user_name)}</b>
      </p>
      <p class="reminder">请确认账号无误后再转账</p>
    </div>
  </div>
);
