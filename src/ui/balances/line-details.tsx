import './line-details.css';
import { Fragment } from 'preact';

/** What is known of a movement, for who looks at it more closely. What has no value is left out. */
export const LineDetails = ({ rows }: { rows: [name: string, value?: string | number][] }) => (
  <dl class="line-details">
    {rows.map(([name, value]) =>
      value || value === 0 ? (
        <Fragment key={name}>
          <dt>{name}</dt>
          <dd>{value}</dd>
        </Fragment>
      ) : null,
    )}
  </dl>
);

/** The name of a product, as far as it fits there. */
export const shortName = (name = '') => (name.length > 12 ? `${name.slice(0, 12)}...` : name);
