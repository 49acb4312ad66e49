import './purse.css';
import type { ComponentChildren } from 'preact';
import { assetFolder } from 'shell';
import { Missing, type Needed } from '../waiting/needed';

/** What somebody came for: how much there is of a balance. Below it may stand a part of it, as a `.part`. */
export const Purse = ({
  label,
  amount,
  picture,
  of,
  children,
}: {
  label: string;
  /** As it is written; none while it is unknown. */
  amount?: string;
  /** An icon of the package's own. */
  picture: string;
  /** Where the amount comes from. */
  of?: Needed<unknown>;
  children?: ComponentChildren;
}) => (
  <section class="purse">
    <img src={`${assetFolder}icons/${picture}.svg`} alt="" width="60" height="60" />
    <div class="balance">
      {label}
      <b>{amount ?? '--'}</b>
      {of?.isMissing.value && <Missing of={of} />}
    </div>
    {children}
  </section>
);
