import './shop-row.css';
import { goTo } from 'shell';
import { Picture } from '../pictures/picture';

/** A shop in a list (`class="shop-rows"`): who it is, and how far away. */
export const ShopRow = ({
  address,
  logo,
  name,
  about,
  distance,
  isUrgent,
}: {
  address: string;
  logo: string;
  name: string;
  about: string;
  distance: string;
  /** Its picture comes at once, also where one sees it later. */
  isUrgent?: boolean;
}) => (
  <li>
    <button type="button" onClick={() => goTo(address)}>
      <Picture src={logo} width={72} height={72} isUrgent={isUrgent} />
      <span>
        <b>{name || '附近的门店'}</b>
        <small class="two-lines">{about}</small>
        <small>距离您：{distance}</small>
      </span>
      <em class="button soft">点击进店</em>
    </button>
  </li>
);
