/*
 * Draws the card of an approved dealer from his application record: badge, area, privileges,
 * orders against the yearly and monthly targets, and gift boxes. The record comes in as a prop,
 * while the two order counts are module-level values that the card asks for when it mounts and
 * hands to `Figures`.
 */
import { useEffect } from 'preact/hooks';
import { assetFolder, goTo, phoneUser } from 'shell';
import { shownText } from '../../ui/texts/kept-text';
import { dealerCriteria } from './application';
import { Count, Figures } from './figures';
import type { DealerApplication } from './records';
import { areaNames, targets } from './rules';

/**
 * The argument picks the period: 1 for the year's count, 0 for the month's. They must match the
 * targets of 240 and 20 that they are paired with below.
 */
const year = dealerCriteria(1);
const month = dealerCriteria(0);
const badges = { 3: '3rd-place-medal', 4: '2nd-place-medal', 5: '1st-place-medal' };

/** What a dealer is, has brought and gets. */
export function DealerCard({ of: record }: { of: DealerApplication }) {
  // The empty dependency list makes this run once for each mount, not on every render.
  useEffect(() => {
    year.ask();
    month.ask();
  }, []);
  const { areaType, userName, province, city, county } = record;
  // The smaller the area, the more names it needs: type 4 gives province and city, type 5 the
  // province alone. The `Set` below drops a repeated name, as where 北京市 is both province and city.
  const area = { 3: [province, city, county], 4: [province, city], 5: [province] }[areaType] ?? [];
  return (
    <div class="dealer-card">
      <header>
        <img src={`${assetFolder}icons/${badges[areaType] ?? badges[3]}.svg`} alt="" />
        <div>
          <h2>{areaNames[areaType]}级授权经销商</h2>
          <p>{shownText(userName || phoneUser.value?.user_name)}</p>
          <p>{[...new Set(area)].join(' ')}</p>
        </div>
      </header>
      <section class="enjoys">
        <h2>经销商尊享权益</h2>
        <Privileges />
      </section>
      <Figures title="年度业绩" names={['年度已完成', '年度待完成']} of={year} target={targets.year} />
      <Figures title="月度业绩" names={['月度已完成', '月度待完成']} of={month} target={targets.month} />
      <section class="dealer-figures">
        <h2>赠品区</h2>
        <dl>
          <Count name="大礼包" number={Number(record.bigGiftNumber ?? 0)} />
          <Count name="小礼包" number={Number(record.smallGiftNumber ?? 0)} />
        </dl>
      </section>
      <button type="button" class="papers go" onClick={() => goTo('applyAuthorize?qua=2')}>
        相关资质
      </button>
    </div>
  );
}

/** The dealers' banner, with what they have from being one. */
export const Privileges = () => (
  <div class="privileges">
    <img src={`${assetFolder}icons/crown.svg`} alt="" />
    <p>
      <b>授权经销商</b>
      授权区域内优先供货
    </p>
  </div>
);
