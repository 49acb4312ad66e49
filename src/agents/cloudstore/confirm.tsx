/*
 * Shows the goods that leave a cloud store with their receiver and the sum due, and has the member
 * pay for them. The shipment handed on by an earlier page is remembered here; `askForGoods` then
 * fetches the product as it is now and, where the screen names one, the seller. Goods, receiver
 * and number together make up the wish under which `pay` buys and `askForGoods` asks whether the
 * matter is over. Once `shipment` is null, the screen says that nothing was chosen.
 */
import '../../ui/forms/switch.css';
import { $_GET, askRecord, inYuan, phoneUser, Refusal, stored, toast, unlessSilent } from 'shell';
import { find_product_detail } from '../../catalogue/choice/product';
import { freeCash } from '../../ui/balances/figures';
import { Stepper } from '../../ui/forms/stepper';
import { keepUnsent } from '../../ui/forms/unsent';
import { Price } from '../../ui/goods/price';
import { oneAtATime } from '../../ui/one-at-a-time';
import { hasPayPassword } from '../../ui/payment/password-sheet';
import { Thumbnail } from '../../ui/pictures/thumbnail';
import { remembered } from '../../ui/remembered';
import { shownText } from '../../ui/texts/kept-text';
import { Awaited, Missing, needed } from '../../ui/waiting/needed';
import { priceOf } from './amounts';
import { kinds } from './records';
import { handedOn, type Shipment } from './shipment';
import { NothingChosen } from './stock';
import { buy, dueFor, isOver, pieceOf, toOrders } from './transaction';

/** The goods go into the buyer's store, and not to his address. */
const toStore = $_GET.s === '1';

const shipment = remembered('shipment', handedOn());
/**
 * Starts at the number handed on and then goes its own way: the total, the wish and the order read
 * this one, not `shipment.value.number`.
 */
const number = remembered('number', shipment.value?.number ?? 0);
/** Tells these goods from others that he sends out in the same way. */
const what = [
  toStore,
  shipment.value?.yuncangUserId,
  shipment.value?.productId,
  shipment.value?.receiver?.id,
].join();
keepUnsent({ number }, { of: what });

/**
 * Another number makes another wish. Three pieces of product 12 out of store 7 to address 5 give
 * "false,7,12,5 3", and one step up gives "false,7,12,5 4".
 */
const wish = () => `${what} ${number.value}`;

/** At the price of now. */
const product = needed(async () => {
  const found = await find_product_detail(String(shipment.value?.productId));
  if (!found) throw new Refusal('gone', '你无法购买此商品');
  return found;
});

/** The member out of whose store the goods come. */
const seller = needed(() => {
  const id = shipment.value?.yuncangUserId;
  return askRecord<{ user_name: string }>('productshow/find_user_byid', { id, login_user_id: id });
});
/**
 * With no member known the right side is NaN, which equals nothing, so the store then counts as
 * somebody else's.
 */
const isOwn = () => shipment.value?.yuncangUserId === Number(phoneUser.value?.user_id);

/**
 * The product and the seller load side by side without being waited for. The seller is asked for
 * under the same condition under which `Stores` shows a `Seller`; if the two drift apart, that
 * name would never arrive.
 */
export async function askForGoods(): Promise<void> {
  if (!shipment.value) return;
  product.ask();
  if (toStore && !isOwn()) seller.ask();
  if (await isOver(wish()).catch(unlessSilent)) shipment.value = null;
}

/**
 * A number above the maximum is refused, not cut down: with a maximum of 5, a 6 brings the toast
 * and the old number stays. Without a shipment the maximum is 0.
 */
function calcPrice(next: number): void {
  const { maxNumber = 0 } = shipment.value ?? {};
  if (next > maxNumber) toast(`最大数量不能超过${maxNumber}`, 1000);
  else number.value = next;
}

/** "立即付款": orders what the page shows, once, and has the member pay it. */
const pay = oneAtATime(async ({ receiver, userAccount, yuncangUserId }: Shipment) => {
  if (!(await hasPayPassword())) return;
  // Handed to `buy` as a function, so product and number are read when it is called. Without a
  // loaded product there is no order to describe, and it gives undefined.
  const prepare = async () =>
    product.answer.value
      ? {
          product: product.answer.value,
          number: number.value,
          receiver,
          type: toStore ? kinds.toStore : kinds.toAddress,
          yuncangUserAccount: userAccount,
          yuncangUserId,
        }
      : undefined;
  try {
    const isPaid = await buy(wish(), prepare);
    // Undefined means neither paid nor left unpaid: the page stays as it is, with the stored goods
    // untouched.
    if (isPaid === undefined) return;
    // They have their order, paid or not. Whoever goes back to the store chooses anew.
    stored.remove('doi');
    // The numbers are places in the tabs of the order list: 2 is the finished orders, 1 those that
    // await payment.
    toOrders(isPaid ? 2 : 1, 'replace');
  } catch (reason) {
    // The price may be another one by now.
    product.renew();
    // Thrown on after the product is asked for again, so that the failure still reaches whoever
    // handles it.
    throw reason;
  }
});

export function Confirm() {
  // The rest in `goods` lacks the two fields checked below; the button puts all three together
  // again as a whole `Shipment` for `pay`.
  const { receiver, userAccount, ...goods } = shipment.value ?? {};
  if (!receiver || !userAccount) return <NothingChosen />;
  const found = product.answer.value;
  if (!found) return <Awaited of={product} name="商品" outline="detail" />;
  return (
    <div class="shipment">
      {toStore ? <Stores buyer={userAccount} /> : <Destination of={receiver} />}
      <section class="goods">
        <Thumbnail src={found.product_cover_image} size={88} />
        <h2 class="two-lines">{shownText(found.product_name)}</h2>
        <Price amount={priceOf(pieceOf(found))} />
        <fieldset disabled={pay.isBusy.value}>
          <Stepper number={number.value} set={calcPrice} />
        </fieldset>
      </section>
      <section class="way">
        <span>
          余额支付 <small>可用￥{inYuan(freeCash())}</small>
        </span>
        <input type="checkbox" class="switch" checked disabled aria-label="余额支付" />
      </section>
      <footer class="foot-bar">
        <p>
          合计金额：
          <Price amount={inYuan(dueFor(wish(), found, number.value))} />
        </p>
        <button
          type="button"
          class="button"
          aria-busy={pay.isBusy.value}
          onClick={() => pay({ ...(goods as Shipment), receiver, userAccount })}
        >
          {pay.isBusy.value ? '正在提交中' : '立即付款'}
        </button>
      </footer>
    </div>
  );
}

const Destination = ({ of: { consignee_name, phone, place } }: { of: Shipment['receiver'] }) => (
  <section class="to">
    <p>
      收货人：<b>{consignee_name}</b> {phone}
    </p>
    <p>收货地址：{place}</p>
  </section>
);

/** From one store into another. */
const Stores = ({ buyer }: { buyer: string }) => (
  <section class="stores">
    <span>{isOwn() ? '我的云仓' : <Seller />}</span>
    <i aria-hidden="true" />
    <span>{buyer === phoneUser.value?.user_account ? '我的云仓' : buyer}</span>
  </section>
);

/**
 * Until the name is there, this is either a spinner or, once the request has failed to bring one,
 * the notice for a missing answer. Payment does not wait for it.
 */
function Seller() {
  const found = seller.answer.value;
  if (found) return <>{shownText(found.user_name)}的云仓</>;
  return seller.isMissing.value ? (
    <Missing of={seller} />
  ) : (
    <i class="spinner" role="status" aria-label="正在加载" />
  );
}
