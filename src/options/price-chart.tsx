/*
 * Draws the price history of an option as an SVG line with a fade below it, price lines behind it
 * and a few days underneath. `priceHistory` turns the records into points, `ticksFor` sets the
 * range of the height, and `x` and `y` turn a place in the history and a price into units of the
 * drawing. A pointer on the drawing sets `touched`, which moves the mark from the newest point to
 * the nearest one and shows its day and price.
 */
import './price-chart.css';
import { useSignal } from '@preact/signals';
import { inYuan } from 'shell';
import { dayOf, priceHistory } from './market';
import type { PriceRecord } from './records';
import { ticksFor } from './ticks';

/** In the units of the drawing, which is as wide as a card on a usual phone. */
const box = { width: 327, height: 136, left: 44, right: 319, top: 10, bottom: 112 };

/** What an option has cost, as one line. Whoever touches it reads the price of that day. */
export function PriceChart({ of: records }: { of: PriceRecord[] }) {
  // The place in `history` under the finger, or null when nothing is touched. As a hook it has to
  // stay above the early return.
  const touched = useSignal<number | null>(null);
  const history = priceHistory(records);
  const last = history.length - 1;
  const [oldest, newest] = [history[0], history[last]];
  // Without a point there is nothing to scale, so this comes before `ticksFor`.
  if (!oldest || !newest) return null;

  const ticks = ticksFor(history.map(({ money }) => money));
  // The lowest and highest price lines bound the drawing. `ticksFor` gives at least two different
  // ones, so `y` does not divide by 0 even if the price never changed.
  const [low = 0, high = 1] = [ticks[0], ticks[ticks.length - 1]];
  // With five points, place 2 lies at 44 + 2/4 × 275 = 181.5. A single point makes `last` 0, and
  // 0/0 would be NaN, so it goes to the right edge.
  const x = (place: number) => (last ? box.left + (place / last) * (box.right - box.left) : box.right);
  // SVG counts downwards, hence the subtraction: between lines at 2.4 and 2.7, a price of 2.55
  // lies at 112 − 0.5 × 102 = 61.
  const y = (money: number) => box.bottom - ((money - low) / (high - low)) * (box.bottom - box.top);
  // Joined with L, so that the paths need to put just an M in front.
  const line = history.map(({ money }, place) => `${x(place)} ${y(money).toFixed(1)}`).join('L');

  const follow = ({ clientX, currentTarget }: PointerEvent & { currentTarget: SVGSVGElement }) => {
    const { left, width } = currentTarget.getBoundingClientRect();
    // Pixels on the screen become units of the drawing first, then a share of the stretch between
    // `left` and `right`. The middle of the drawing gives (163.5 − 44) / 275, about 0.43.
    const along = (((clientX - left) / width) * box.width - box.left) / (box.right - box.left);
    // Touches beside the line count as its nearest end. With five points, 0.43 × 4 is 1.74 and
    // picks place 2.
    touched.value = Math.round(Math.min(Math.max(along, 0), 1) * last);
  };
  const release = () => {
    touched.value = null;
  };
  // New records can make the history shorter while a finger rests on it, so the place is held to
  // the last point.
  const place = Math.min(touched.value ?? last, last);
  const marked = history[place] ?? newest;
  return (
    <svg
      class="price-chart"
      viewBox={`0 0 ${box.width} ${box.height}`}
      role="img"
      aria-label={`价格走势：${[oldest, newest].map((one) => `${dayOf(one)} ￥${inYuan(one.money)}`).join(' 至 ')}`}
      onPointerDown={follow}
      onPointerMove={follow}
      onPointerUp={release}
      onPointerLeave={release}
      onPointerCancel={release}
    >
      <linearGradient id="price-fade" x2="0" y2="1">
        <stop stop-opacity=".18" />
        <stop offset="1" stop-opacity="0" />
      </linearGradient>
      {ticks.map((tick) => (
        <g key={tick}>
          <path class="grid" d={`M${box.left - 6} ${y(tick)}H${box.width}`} />
          {tick > 0 && (
            <text x="0" y={y(tick) + 3.5}>
              ￥{inYuan(tick)}
            </text>
          )}
        </g>
      ))}
      {labelled(last).map((place) => (
        <text
          key={place}
          x={x(place)}
          y={box.height - 5}
          text-anchor={place === last ? 'end' : 'middle'}
          dx={place === last ? 8 : 0}
        >
          {dayOf(history[place] ?? newest)}
        </text>
      ))}
      <path fill="url(#price-fade)" d={`M${line}V${box.bottom}H${x(0)}`} />
      <path class="curve" d={`M${line}`} />
      {touched.value !== null && <path class="touched" d={`M${x(place)} ${box.top}V${box.bottom}`} />}
      <circle class="halo" cx={x(place)} cy={y(marked.money)} r="7" />
      <circle cx={x(place)} cy={y(marked.money)} r="3.5" />
      {touched.value !== null && <Said of={marked} at={x(place)} />}
    </svg>
  );
}

/** The days below the line: four at most, evenly apart, the last one always. */
function labelled(last: number): number[] {
  // A step of at least 1 keeps a lone point from being labelled four times under the same key.
  const step = Math.max(Math.ceil(last / 3), 1);
  // Counts back from the newest day: a `last` of 7 gives a step of 3 and 7, 4, 1, −2, of which the
  // last is dropped.
  const places = Array.from({ length: 4 }, (_, count) => last - count * step);
  return places.filter((place) => place >= 0);
}

/** The day and its price, above the finger. */
function Said({ of: record, at }: { of: PriceRecord; at: number }) {
  const half = 46;
  // Keeps the whole box inside the drawing: a point at 319 gets its box around 281, from 235 to
  // 327.
  const middle = Math.min(Math.max(at, half), box.width - half);
  return (
    <g class="said">
      <rect x={middle - half} y={-12} width={half * 2} height="20" rx="5" />
      <text x={middle} y={2} text-anchor="middle">
        {dayOf(record)} ￥{inYuan(record.money)}
      </text>
    </g>
  );
}
