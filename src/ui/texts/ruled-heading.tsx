import './ruled-heading.css';

/** Stands between cards, with a short rule to either side, and names those that follow. */
export const RuledHeading = ({ id, children }: { id?: string; children: string }) => (
  <h2 id={id} class="ruled-heading">
    {children}
  </h2>
);
