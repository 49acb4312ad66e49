import { computed, signal } from '@preact/signals';
import {
  accMul,
  asList,
  asMember,
  dcmAdd,
  type Fields,
  ignoreRefusal,
  isOldSession,
  noSession,
  phoneUser,
  Refusal,
  send,
  sendOnLeaving,
  toast,
  unlessSilent,
  whenShown,
} from 'shell';
import { add_shop_car, find_isxg, type Seller } from '../../checkout/cart-requests';
import { type CheckoutLine, type MerchantGroup, toCheckout } from '../../checkout/temporary-order';
import { oneAtATime } from '../../ui/one-at-a-time';
import { inform } from '../../ui/over/dialog';
import { needed } from '../../ui/waiting/needed';

/** A line of the cart that a nearby shop keeps for the member. */
export interface ShopLine {
  seller: Seller;
  /** As the mall has it. One that is new to it has no `id` and no pieces yet. */
  row: CheckoutLine;
  /** How many pieces the shopper wants by now: he sees them at once, and the mall hears of them behind him. */
  wanted: number;
}

const shopData = signal<readonly ShopLine[]>([]);
export const lines = computed(() => shopData.value.filter(({ wanted }) => wanted > 0));

/** What the goods cost together, before any discount. */
export const total = computed(() =>
  lines.value.reduce((sum, { row, wanted }) => dcmAdd(sum, accMul(row.single_money, wanted)), 0),
);

/** The shop whose cart it is. */
export const mid = signal(0);

/** The cart's questions and changes go out one after another, so that no answer tells of an earlier state. */
let last: Promise<unknown> = Promise.resolve();
function inTurn<Result>(work: () => Promise<Result>): Promise<Result> {
  const own = last.then(work);
  last = own.catch(() => undefined);
  return own;
}

/** Whether the page knows what is in the cart, and the way to ask for it. */
const isGetShop = signal(false);
export const shopCart = needed(() => inTurn(find_cart));

/** Shows the cart of a shop from now on, also to whoever comes back from its checkout or from one of its goods. */
export function cart_init(shop: number): void {
  mid.value = shop;
  shopCart.ask();
  whenShown(shopCart.ask);
  window.addEventListener('pagehide', sendLast);
}

async function find_cart(): Promise<void> {
  if (!phoneUser.value) {
    shopData.value = [];
    return;
  }
  const groups = await send<MerchantGroup[] | null>('phone/user/find_shop_car', {
    mall_merchant_id: mid.value,
  });
  const sent = asList<MerchantGroup>(groups).flatMap(({ merchant_id, merchant_name, product_list }) =>
    product_list.map((row) => lineOf({ merchant_id, merchant_name }, row)),
  );
  const isNew = (line: ShopLine) =>
    !line.row.product_number && !sent.some((one) => isSame(one.row, line.row));
  shopData.value = [...shopData.value.filter(isNew), ...sent];
  isGetShop.value = true;
}

/** A row as the mall has sent it, with what the shopper has changed and the mall has yet to hear. */
function lineOf(seller: Seller, sent: CheckoutLine): ShopLine {
  const row = { ...sent, product_number: Number(sent.product_number) };
  const earlier = shopData.value.find((line) => isSame(line.row, row));
  const ahead = earlier ? earlier.wanted - earlier.row.product_number : 0;
  return { seller, row, wanted: Math.max(row.product_number + ahead, 0) };
}

type Goods = Pick<CheckoutLine, 'product_id' | 'attribute'>;
const isSame = (a: Goods, b: Goods) =>
  Number(a.product_id) === Number(b.product_id) && a.attribute === b.attribute;

const find = (goods: Goods) => shopData.value.find(({ row }) => isSame(row, goods));

export const linesOf = (product_id: number) =>
  lines.value.filter(({ row }) => Number(row.product_id) === Number(product_id));

/** How many pieces of a product the shopper has in the cart: all of them, or those of one specification. */
export const get_pro_num = (product_id: number, attribute?: string): number =>
  linesOf(product_id)
    .filter(({ row }) => attribute === undefined || row.attribute === attribute)
    .reduce((sum, { wanted }) => sum + wanted, 0);

/** Puts goods without a specification into the cart, or adds to those that are there. */
export function add(row: CheckoutLine, { merchant_id, merchant_name }: Seller): Promise<void> {
  const line = find(row);
  if (line) return setNumber(line.row, line.wanted + row.product_number);
  const seller = { merchant_id, merchant_name };
  shopData.value = [{ seller, row: { ...row, product_number: 0 }, wanted: 0 }, ...shopData.value];
  return setNumber(row, row.product_number);
}

/** Each tap on a stepper counts at once. The mall hears of it in turn, and of the last number only. */
export function setNumber(goods: Goods, wanted: number): Promise<void> {
  const line = find(goods);
  const limit = Number(line?.row.product_limit);
  const others = line ? get_pro_num(goods.product_id) - line.wanted : 0;
  if (line && limit && wanted > line.wanted && others + wanted > limit) {
    forgetEmpty();
    return inform(`此产品最多限购${limit}件!`);
  }
  put(goods, { wanted });
  return inTurn(() => save(goods));
}

function put(goods: Goods, change: Partial<ShopLine>): void {
  shopData.value = shopData.value.map((line) => (isSame(line.row, goods) ? { ...line, ...change } : line));
  forgetEmpty();
}

const forgetEmpty = () => {
  shopData.value = shopData.value.filter(({ row, wanted }) => wanted || row.product_number);
};

/** How many changes have failed. The shopper has been told of each. */
let failures = 0;

/** Ends when the mall has as many pieces as the shopper sees; or refuses, and he sees how many it has. */
async function save(goods: Goods): Promise<void> {
  let sent: number | undefined;
  try {
    if (!isGetShop.value || isWithoutId(find(goods))) await find_cart();
    // The session may have ended while the change waited for its turn: the cart is a guest's by now.
    if (!phoneUser.value) throw noSession();
    const line = find(goods);
    if (!line || line.wanted === line.row.product_number) return;
    sent = line.wanted;
    await send_number(line);
    // Once deleted, the row is no more, though the shopper may want the goods again by now.
    put(goods, { row: { ...line.row, id: sent ? line.row.id : undefined, product_number: sent } });
    if (isWithoutId(find(goods))) await find_cart().catch(unlessSilent);
  } catch (reason) {
    const hasRefused = reason instanceof Refusal && reason.status && !isOldSession(reason);
    // He has thought better of it meanwhile, and the mall is about to hear that.
    if (hasRefused && sent !== undefined && find(goods)?.wanted !== sent) return;
    failures++;
    put(goods, { wanted: find(goods)?.row.product_number });
    // Without an answer the mall may have done it all the same.
    if (!hasRefused) await find_cart().catch(ignoreRefusal);
    // What it refuses may be gone, since the member has ordered it on another page.
    else shopCart.ask();
    throw reason;
  }
}

/** The mall has the pieces, but the page doesn't know yet under which number. */
const isWithoutId = (line?: ShopLine) => Boolean(line?.row.product_number && !line.row.id);

/** Who leaves the page right after his last taps finds them in the cart all the same. */
function sendLast(): void {
  for (const { row, wanted } of shopData.value) {
    if (!row.id || wanted === row.product_number) continue;
    sendOnLeaving(...changeOf(row, wanted));
    // He may come back to this very page.
    put(row, { row: { ...row, product_number: wanted } });
  }
}

const changeOf = ({ id }: CheckoutLine, product_number: number): [path: string, fields: Fields] =>
  product_number
    ? ['phone/user/update_shop_car', { id_number: JSON.stringify([{ id, product_number }]) }]
    : ['phone/user/delete_shop_car', { id }];

async function send_number({ seller, row, wanted }: ShopLine): Promise<void> {
  if (wanted > row.product_number) await find_isxg(seller, row, wanted);
  if (row.id) await send(...changeOf(row, wanted));
  else await add_shop_car(seller, row, wanted);
}

/** Does something else that changes the cart, such as adding what was chosen on a panel, and shows what is in it then. */
export const changeCart = (change: () => Promise<unknown>): Promise<void> =>
  inTurn(async () => {
    try {
      await change();
    } finally {
      await find_cart().catch(ignoreRefusal);
    }
  });

/** Hands the cart over to checkout as soon as the mall has heard of every change. */
export const checkout = oneAtATime(() =>
  asMember({ name: 'checkout' }, async () => {
    const wasKnown = isGetShop.value;
    const seen = numbers();
    const earlierFailures = failures;
    if (!wasKnown) toast('正在获取购物车商品，请稍等！', 1000);
    await last;
    // The shopper looks at what is left first.
    if (wasKnown && failures !== earlierFailures) return;
    // He may have ordered the goods on another page by now.
    await inTurn(find_cart);
    if (!lines.value.length) return toast('您的购物车空空如也，请先添加商品！', 1500);
    if (wasKnown && numbers() !== seen) return toast('购物车有变化，请确认后再结算', 1500);
    toCheckout(groupsOf(lines.value), { mid: mid.value, cart: 1 });
  }),
);

const numbers = () => lines.value.map(({ wanted }) => wanted).join();

/** The rows as the mall sent them, by merchant. */
function groupsOf(lines: readonly ShopLine[]): MerchantGroup[] {
  const sellers = new Map(lines.map(({ seller }) => [seller.merchant_id, seller]));
  return [...sellers.values()].map((seller) => ({
    ...seller,
    product_list: lines
      .filter((line) => line.seller.merchant_id === seller.merchant_id)
      .map(({ row }) => row),
  }));
}
