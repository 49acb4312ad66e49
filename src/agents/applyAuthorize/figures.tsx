import { Missing, type Needed } from '../../ui/waiting/needed';
import { leftTo } from './rules';

/** How many orders a dealer has brought, and how many are left to his target. */
export const Figures = ({
  title,
  names: [done, left],
  of,
  target,
}: {
  title: string;
  names: [done: string, left: string];
  of: Needed<number>;
  target: number;
}) => (
  <section class="dealer-figures">
    <h2>{title}</h2>
    {of.isMissing.value && <Missing of={of} />}
    {(of.answer.value !== null || !of.isMissing.value) && (
      <dl>
        <Count name={done} number={of.answer.value} />
        <Count name={left} number={of.answer.value === null ? null : leftTo(target, of.answer.value)} />
      </dl>
    )}
  </section>
);

/** Until a number is known, none stands there. */
export const Count = ({ name, number }: { name: string; number: number | null }) => (
  <div>
    <dt>{name}</dt>
    <dd>
      {number ?? '--'}
      <small>单</small>
    </dd>
  </div>
);
