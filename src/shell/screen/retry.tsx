/** Stands in place of what did not arrive, and asks for it again. */
export const Retry = ({ again }: { again: () => unknown }) => (
  <button type="button" class="button soft retry" onClick={() => again()}>
    加载失败，点击重试
  </button>
);
