import './ranking.css';
import { pop_init } from 'shell';
import { shownText } from '../../ui/texts/kept-text';
import { Missing } from '../../ui/waiting/needed';
import { All } from './card';
import { type Period, placeText } from './figures';
import type { Ranked } from './records';
import { getUserTop, period, periods, rankings, ruleDict } from './state';

const titles: Record<Period, string> = { day: '日排行榜', month: '月排行榜' };

const shownRows = 5;

/** Who has brought the most members, today or this month. */
export function Ranking() {
  if (!period.value) return null;
  const ranking = rankings[period.value];
  const { answer, isMissing } = ranking;
  return (
    <section class="centre-card ranking" aria-label="排行榜">
      <header>
        <h2>
          {periods.value.length > 1
            ? periods.value.map((one) => (
                <button
                  key={one}
                  type="button"
                  aria-pressed={one === period.value}
                  onClick={() => getUserTop(one)}
                >
                  {titles[one]}
                </button>
              ))
            : titles[period.value]}
        </h2>
        <Rule />
      </header>
      {answer.value ? (
        <Board rows={answer.value.slice(0, shownRows)} />
      ) : isMissing.value ? (
        <Missing of={ranking} />
      ) : (
        <i class="awaited-tiles" role="status" aria-label="正在加载" />
      )}
    </section>
  );
}

function Board({ rows }: { rows: Ranked[] }) {
  if (!rows.length) return <p class="nobody">暂无排名</p>;
  return (
    <table>
      <thead>
        <tr>
          <th>用户名</th>
          <th>排名</th>
          <th>直推数量</th>
        </tr>
      </thead>
      <tbody>
        {rows.map(({ userName, rank, productNumber }, place) => (
          <tr key={place}>
            <td>{shownText(userName)}</td>
            <td>{placeText(rank)}</td>
            <td>{productNumber}</td>
          </tr>
        ))}
      </tbody>
    </table>
  );
}

const popUp = pop_init('ranking-rule', 0, undefined, '排行榜规则');

function Rule() {
  const rule = ruleDict.answer.value?.find(({ code }) => Number(code) === 1);
  if (!rule) return null;
  const open = () =>
    popUp.show(
      <div class="ranking-rule">
        <h2>{rule.name}</h2>
        {String(rule.comment)
          .split(/\r?\n/)
          .map((line, place) => (
            <p key={place}>{line}</p>
          ))}
      </div>,
    );
  return <All text="查看规则" open={open} />;
}
