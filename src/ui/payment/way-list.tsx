/*
 * Draws the given ways as buttons and hands the tapped one whole to `choose`; the caller keeps the
 * choice and passes it back as `chosen`.
 */
import './way-list.css';
import { inYuan, payRecommendId, phoneUser } from 'shell';
import { BrandMark } from './brand-mark';
import { balanceCode, type Way } from './way-rules';

/** The ways to choose from, one a row. */
export function WayList({ ways, chosen, choose }: { ways: Way[]; chosen?: Way; choose: (way: Way) => void }) {
  // Codes are compared strictly, so they must be numbers, as `offeredWays` makes them; `chosen`
  // may be another object.
  return (
    <ul class="way-list">
      {ways.map((way) => (
        <li key={way.dict_code}>
          <button
            type="button"
            aria-pressed={way.dict_code === chosen?.dict_code}
            onClick={() => choose(way)}
          >
            <BrandMark name={way.title} picture={way.payment_logo} />
            {way.title}
            {way.dict_code === balanceCode && <span>￥{inYuan(phoneUser.value?.user_balance)}</span>}
            {way.dict_code === payRecommendId && <small>(推荐)</small>}
          </button>
        </li>
      ))}
    </ul>
  );
}
