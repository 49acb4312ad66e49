import './way-list.css';
import type { PaymentChannel } from '../../platform/runtime';
import { BrandMark } from './brand-mark';

type WayId = PaymentChannel['id'];
export type PhoneWay = [id: WayId, name: string];

/** The phone's own WeChat and Alipay to choose from, for what is no order of goods. */
export const PhoneWays = ({
  ways,
  chosen,
  choose,
}: {
  ways: PhoneWay[];
  chosen?: WayId;
  choose: (id: WayId) => void;
}) => (
  <ul class="way-list">
    {ways.map(([id, name]) => (
      <li key={id}>
        <button type="button" aria-pressed={id === chosen} onClick={() => choose(id)}>
          <BrandMark name={name} />
          {name}
        </button>
      </li>
    ))}
  </ul>
);
