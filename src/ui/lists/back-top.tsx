import './back-top.css';

/** Leads back to the top of a page on which somebody has come a long way down. */
export const BackTop = ({ backTop }: { backTop: () => void }) => (
  <button type="button" class="back-top" aria-label="回到顶部" onClick={backTop} />
);
