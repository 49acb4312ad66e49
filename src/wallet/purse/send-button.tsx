import { isSending } from './account';

/** Ends a form that moves tokens. It says so while the form is on its way, since nothing else does. */
export const SendButton = ({ name, isReady = true }: { name: string; isReady?: boolean }) => (
  <button type="submit" class="button wide" aria-disabled={!isReady} aria-busy={isSending.value}>
    {isSending.value ? '正在提交...' : name}
  </button>
);
