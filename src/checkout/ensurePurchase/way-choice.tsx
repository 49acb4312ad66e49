/*
 * Lists the ways to pay that the bill allows and hands the shopper's choice back to it through
 * choosePaymentWay.
 */
import { WayList } from '../../ui/payment/way-list';
import { Missing } from '../../ui/waiting/needed';
import { choosePaymentWay, payable, paymentWays, productFreight } from './bill';

/** How it is paid. What is missing of the amount can be asked for here again. */
export function WayChoice() {
  const { way, isForced } = payable.value ?? {};
  // A forced way stands alone in the list, whatever else is offered.
  const ways = isForced && way ? [way] : (paymentWays.answer.value?.offered ?? []);
  // With both missing, the ways can be asked for first, and the freight once they are there.
  if (paymentWays.isMissing.value || productFreight.isMissing.value)
    return (
      <section class="block">
        <Missing of={paymentWays.isMissing.value ? paymentWays : productFreight} />
      </section>
    );
  if (!paymentWays.answer.value) return <section class="block ways waiting" />;
  return (
    <section class="block ways" aria-label="付款方式">
      {ways.length ? (
        <WayList ways={ways} chosen={way} choose={choosePaymentWay} />
      ) : (
        <p class="none">没有可用的付款方式，请联系客服</p>
      )}
    </section>
  );
}
