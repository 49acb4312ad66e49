import './merchant-row.css';
import { Thumbnail } from '../ui/pictures/thumbnail';
import { distanceParts } from './distance';
import type { ListedMerchant } from './records';

/** A merchant in a list (`class="merchant-rows"`): who he is, and how far from here. */
export function MerchantRow({
  of: { logo, alliancesName, alliancesDescribe, distance },
  far = '距您：',
  decimals = 3,
  action,
  open,
}: {
  of: ListedMerchant;
  /** Stands before the distance, which has so many decimals. */
  far?: string;
  decimals?: number;
  /** The whole row is the button; this says so where there is room. */
  action?: string;
  open: () => void;
}) {
  const parts = distanceParts(distance, decimals);
  return (
    <li>
      <button type="button" onClick={open}>
        <Thumbnail src={logo} size={68} />
        <span class="about">
          <b class="two-lines">{alliancesName}</b>
          <span class="two-lines">{alliancesDescribe}</span>
          <span class="far">
            {far}
            {parts && (
              <em>
                {parts.whole}
                <small>
                  {parts.rest}
                  {parts.unit}
                </small>
              </em>
            )}
          </span>
        </span>
        {action && <i class="button soft">{action}</i>}
      </button>
    </li>
  );
}
