import './way-list.css';
import { inYuan, payRecommendId, phoneUser } from 'shell';
import { Picture } from '../pictures/picture';
import { balanceCode, type Way } from './way-rules';

/** The ways to choose from, one a row. */
export function WayList({ ways, chosen, choose }: { ways: Way[]; chosen?: Way; choose: (way: Way) => void }) {
  return (
    <ul class="way-list">
      {ways.map((way) => (
        <li key={way.dict_code}>
          <button
            type="button"
            aria-pressed={way.dict_code === chosen?.dict_code}
            onClick={() => choose(way)}
          >
            <Picture src={way.payment_logo} width={24} height={24} />
            {way.title}
            {way.dict_code === balanceCode && <span>￥{inYuan(phoneUser.value?.user_balance ?? 0)}</span>}
            {way.dict_code === payRecommendId && <small>(推荐)</small>}
          </button>
        </li>
      ))}
    </ul>
  );
}
