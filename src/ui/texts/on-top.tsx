import './on-top.css';

/** Marks what its operator has pinned to the top of a list. */
export const OnTop = () => <i class="on-top-badge">置顶</i>;
