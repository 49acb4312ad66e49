/** Stands in place of what did not arrive, and asks for it again. Where the mall has said why, that stands above. */
export const Retry = ({
  again,
  isRefused = false,
  class: kind = '',
}: {
  again: () => unknown;
  isRefused?: boolean;
  class?: string;
}) => (
  <button type="button" class={`button soft retry ${kind}`} onClick={() => again()}>
    {isRefused ? '重新加载' : '加载失败，点击重试'}
  </button>
);
