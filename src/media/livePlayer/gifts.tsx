/*
 * Lets a member give the anchor gifts, and shows the whole room what was given. Giving goes
 * through curtap: the mall takes the gift first, then a message with the gift's place goes out by
 * the socket. When such a message comes in, queueGift lines it up and GiftShow displays the head
 * of the queue. The two sheets, gifts and recharging, hand over to each other through isOpen and
 * isRecharging.
 */
import './gifts.css';
import { signal } from '@preact/signals';
import { askRecord, askSome, isRefused, phoneUser, toast } from 'shell';
import { fromBalance } from '../../ui/balances/figures';
import { oneAtATime } from '../../ui/one-at-a-time';
import { sendOnce } from '../../ui/outcome';
import { Sheet } from '../../ui/over/sheet';
import { Carousel } from '../../ui/pictures/carousel';
import { shownText } from '../../ui/texts/kept-text';
import { Awaited, needed } from '../../ui/waiting/needed';
import type { Gift, RoomMessage } from '../live/records';
import { own, type Room } from '../live/room';
import { RechargePanel } from './recharge';

const tooFewCoins = '您的直播币不足，请先充值!';

const gifts = needed(() => askSome<Gift>('phone/liveCurrency/list'));
export const getCurrencyList = gifts.ask;
const rate = needed(async () => {
  const { liveCurrencyProport } = await askRecord<{ liveCurrencyProport: number }>(
    'phone/liveConfigure/getOne',
  );
  return Number(liveCurrencyProport);
});
export const get_liveConfigure = rate.ask;

/** A message names a gift by its place in the mall's list. */
export const giftOf = (place?: string): Gift | undefined => gifts.answer.value?.[Number(place)];

const isOpen = signal(false);
const isRecharging = signal(false);
/**
 * The place in the whole list, not on the page of the carousel.
 */
const selected = signal<number | null>(null);

export function _setCurrency(): void {
  isOpen.value = !isOpen.value;
}
// Runs once at the start with false, then at each change. Closing drops the selection, so after
// reopening the first tap can't give anything.
isOpen.subscribe((open) => {
  // A gift goes without a further question, at the price of now.
  if (open) gifts.renew();
  else selected.value = null;
});

function goRecharge(): void {
  isOpen.value = false;
  isRecharging.value = true;
}

/** The first tap on a gift selects it, every further one gives it. */
const curtap = oneAtATime(async (gift: Gift, sn: number, say: Room['socket']['sendMessage']) => {
  // With nothing selected, or another gift, the tap ends here and costs nothing.
  if (selected.value !== sn) {
    selected.value = sn;
    return;
  }
  const form = { liveBookId: own.id, liveCurrencyId: gift.id };
  // The same test decides in GiftCell whether the price reads 币 or 红包; the two must agree.
  const figure = Number(gift.type) === 1 ? 'live_currency' : 'user_integral';
  const takes = fromBalance(figure, gift.currency);
  try {
    await sendOnce('phone/liveBookCurrency/rewardsAnchor', form, { wish: true, takes });
  } catch (reason) {
    // After a refusal the next tap selects again instead of giving. Any other failure leaves the
    // gift selected.
    if (isRefused(reason)) selected.value = null;
    // Too few coins is told from other refusals by its exact wording, so tooFewCoins must match
    // the mall's text to the letter. Everything else goes on to the caller.
    if (!isRefused(reason) || reason.message !== tooFewCoins) throw reason;
    return toast(tooFewCoins, 1000, '', goRecharge);
  }
  const username = phoneUser.value?.user_name ?? '';
  // Reached only once the mall has taken the gift. isreward makes the viewers' pages queue it, and
  // hoverIndex lets them find the picture in their own list.
  say({ username, content: `送出了${gift.title}`, hoverIndex: String(sn), isreward: 1 });
});

/** Two rows of four on a page. */
const perPage = 8;

export function GiftPanels({ socket }: { socket: Room['socket'] }) {
  const list = gifts.answer.value;
  // The first place on each page: 10 gifts give [0, 8], and no list gives no pages.
  const pages = Array.from({ length: Math.ceil((list?.length ?? 0) / perPage) }, (_, page) => page * perPage);
  return (
    <>
      <Sheet isOpen={isOpen} title="快来赠主播一个礼物吧~" class="gifts">
        {list ? (
          <Carousel label="礼物" endless={false} every={0}>
            {pages.map((first) => (
              <div key={first} class="cells">
                {list.slice(first, first + perPage).map((gift, place) => (
                  <GiftCell
                    key={gift.id}
                    of={gift}
                    isSelected={selected.value === first + place}
                    tap={() => curtap(gift, first + place, socket.sendMessage)}
                  />
                ))}
              </div>
            ))}
          </Carousel>
        ) : (
          <Awaited of={gifts} name="礼物" />
        )}
        <footer>
          <p>
            {phoneUser.value?.live_currency ?? 0}币/{phoneUser.value?.user_integral ?? 0}红包
          </p>
          <button type="button" class="button soft" onClick={goRecharge}>
            充值
          </button>
        </footer>
      </Sheet>
      <RechargePanel
        rate={rate}
        isOpen={isRecharging}
        closed={() => {
          // Opening the gifts again also renews their prices.
          isOpen.value = true;
        }}
      />
    </>
  );
}

const GiftCell = ({
  of: { image, title, currency, type },
  isSelected,
  tap,
}: {
  of: Gift;
  isSelected: boolean;
  tap: () => void;
}) => (
  <button type="button" aria-pressed={isSelected} aria-label={title} onClick={tap}>
    <img src={image} alt="" width={46} height={46} />
    {isSelected ? <b class="send">发送</b> : <b class="one-line">{title}</b>}
    <small>
      {currency}
      {Number(type) === 1 ? '币' : '红包'}
    </small>
  </button>
);

interface Given extends RoomMessage {
  /**
   * Serves as the key in GiftShow: the same gift given twice in a row still gets a new element, so
   * its entrance plays again.
   */
  number: number;
}

/** The gifts that everybody in the room is still to see, one after the other. */
const queue = signal<Given[]>([]);
const turn = 1500;
let count = 0;

export function queueGift(message: RoomMessage): void {
  count += 1;
  queue.value = [...queue.value, { ...message, number: count }];
  // Only a gift that finds the queue empty starts the timer; showNext keeps it going for the rest.
  // Three gifts at once leave after 1500, 3000 and 4500 ms. A timer for each would cut the later
  // ones short.
  if (queue.value.length === 1) setTimeout(showNext, turn);
}

function showNext(): void {
  queue.value = queue.value.slice(1);
  if (queue.value.length) setTimeout(showNext, turn);
}

/** How gifts come in, by the mall's names for it. One of another name just appears. */
const entrances = ['bounceIn', 'fadeInUp', 'fadeInLeft', 'fadeInRight', 'fadeInDown', 'zoomIn'];

export function GiftShow() {
  const [given] = queue.value;
  const gift = giftOf(given?.hoverIndex);
  // A gift that can't be found shows nothing but still uses up its turn, since the queue runs by
  // time alone.
  if (!given || !gift) return null;
  return (
    <div
      key={given.number}
      class={`gift-show ${entrances.includes(gift.animate) ? gift.animate : ''}`}
      aria-live="polite"
    >
      <div>
        <img src={gift.image} alt="" width={120} height={120} />
        <p class="glass">
          {shownText(given.username)}: {given.content}
        </p>
      </div>
    </div>
  );
}
