/*
 * Lists past exchange ratios for one kind of conversion, which the address names. A row carries
 * the ratios of one time, and the conversion picks from them the figure that is shown as 1:n. The
 * list is drawn for a known member; others get the title alone.
 */
import { $_GET, get_datetime, phoneUser, ready, set_header, show } from 'shell';
import { ListBox } from '../ui/lists/list-box';
import { byPage, pagedRows } from '../ui/lists/paged-list';
import { type ContributionRatios, conversionOf, ratioOf } from './conversions';

/**
 * A missing or unknown type falls back to conversion 12. Should that be unknown too, the rows show
 * their time without a ratio.
 */
const conversion = conversionOf($_GET.type) ?? conversionOf(12);
const history = pagedRows(
  byPage<ContributionRatios & { showTime: number }>('phone/configure/find_configure_contribute_list'),
);

ready(() => {
  set_header('ratio_history', '历史兑换比例');
  if (phoneUser.value) show(<History />);
});

const History = () => (
  <div class="still-screen">
    <ListBox
      of={history}
      class="ratios"
      empty="暂无历史兑换比例哦~"
      end="已经显示所有信息了"
      row={(ratios) => (
        <li key={ratios.showTime}>
          <time>{get_datetime(ratios.showTime, '/').date6}</time>
          {conversion && (
            <p>
              {conversion.name}
              <b>1:{ratioOf(conversion, ratios)}</b>
            </p>
          )}
        </li>
      )}
    />
  </div>
);
