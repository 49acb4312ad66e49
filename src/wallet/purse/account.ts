import { type Signal, signal } from '@preact/signals';
import { $_GET, ask, askSome, type Fields, goTo, isEmptyObject, noAnswer, send, whole } from 'shell';
import { type Look, sendOnce } from '../../ui/outcome';
import { hasPayPassword, payWithPassword } from '../../ui/payment/password-sheet';
import { needed } from '../../ui/waiting/needed';
import { calcNumber, type TokenSettings, unitsOfToken } from './rules';

/** What a member has on the token chain. */
export interface TokenAccount {
  /** Its address there. */
  monoAccount: string;
  /** The member's number there, where the chain itself was asked. */
  userId?: number;
  /** In units; the others are in tokens. */
  availableTokenNumber: number;
  pledgeNumber: number;
  redeemNumber: number;
}

const blankAccount: TokenAccount = {
  monoAccount: '',
  availableTokenNumber: 0,
  pledgeNumber: 0,
  redeemNumber: 0,
};

/** The second form of the wallet, which only an address opens, shows what the token chain itself says. */
export const readsChain = $_GET.p === 'purse2';

interface ChainAccount {
  monoAccount: string;
  userId: number | string;
  /** In units: what can be sent, and what is set aside. */
  getBalanceMap: { free: number | string; reserved: number | string };
}

async function findOnChain(): Promise<TokenAccount | null> {
  const found = await ask<ChainAccount | null>('phone/monoUser/getOneOne');
  if (!found || isEmptyObject(found)) return null;
  const { monoAccount, userId, getBalanceMap } = found;
  const { free, reserved } = getBalanceMap ?? { free: 0, reserved: 0 };
  return {
    monoAccount,
    userId: Number(userId),
    availableTokenNumber: Number(free),
    pledgeNumber: calcNumber(reserved),
    redeemNumber: 0,
  };
}

const findAccount = () => ask<TokenAccount | null>('phone/monoUser/getOne', { unixtime: Date.now() });

/** Whichever screen a member comes to first opens his account. */
export const account = needed(async () => {
  const found = await (readsChain ? findOnChain() : findAccount());
  const isOpen = found && !isEmptyObject(found);
  const own = isOpen ? found : await send<TokenAccount | null>('phone/monoUser/applyAccount');
  // Nobody may send tokens to an empty address.
  if (!own?.monoAccount) throw noAnswer();
  return whole(blankAccount, own);
});

const blankSettings: TokenSettings = {
  minimum: 0,
  maximumDaily: 0,
  minersFees: 0,
  minersFeesNum: 0,
  specialMiniNumber: 0,
  specialStartTime: 0,
  specialEndTime: 0,
};

export const settings = needed(async () => {
  const [first] = await askSome<TokenSettings>('phone/monoConfig/list');
  return whole(blankSettings, first ?? blankSettings);
});

/** For who can't know whether his tokens have moved: their records tell. `done` is what may have happened. */
export const lookAtRecords = (done: string, page = 'record'): Look => ({
  text: `没有收到结果，${done}。请先核对记录，再决定是否重新提交。`,
  lead: { name: '查看记录', follow: () => goTo(`pubIndex?p=${$_GET.p}&done=${page}`) },
});

interface Move {
  look: Look;
  /** The field with the amount, where there is one. */
  number?: Signal<string>;
  /** How many tokens it takes from those that are available. */
  taken?: number;
}

/** The keypad has closed, and what the member wants is on its way. */
export const isSending = signal(false);

/**
 * Sends a form that moves something of value here, with the payment password for which it asks. Resolves with whether it
 * was done; not when the member closes the keypad.
 */
export async function sendWithPassword(
  path: string,
  fields: Fields,
  { look, number, taken = 0 }: Move,
): Promise<boolean> {
  if (!(await hasPayPassword())) return false;
  const takes = { lower: () => lower(taken), renew: account.renew, number };
  const submit = (userPaypassword: string) => {
    isSending.value = true;
    return sendOnce(path, { ...fields, userPaypassword }, { wish: true, look, takes });
  };
  try {
    if (!(await payWithPassword({ submit }))) return false;
  } finally {
    isSending.value = false;
  }
  if (number) number.value = '';
  return true;
}

function lower(tokens: number): void {
  const own = account.answer.value;
  if (own) {
    const availableTokenNumber = own.availableTokenNumber - tokens * unitsOfToken;
    account.answer.value = { ...own, availableTokenNumber };
  }
  account.renew();
}
