import './bowl.css';
import type { ComponentChildren } from 'preact';

/** The bowl into which the dice fall. It stands there empty until they have come. */
export const Bowl = ({ children }: { children?: ComponentChildren }) => (
  <div class="bowl">
    <svg viewBox="0 0 270 236" aria-hidden="true">
      <ellipse cx="135" cy="224" rx="84" ry="11" fill="#5c0703" opacity=".5" />
      <path d="M2 100c0 62 36 100 74 118v7c0 9 118 9 118 0v-7c38-18 74-56 74-118z" fill="#e9bd83" />
      <path d="M2 100c0 50 30 88 64 106 20 9 118 9 138 0 34-18 64-56 64-106z" fill="#f8dcb0" />
      <ellipse cx="135" cy="100" rx="133" ry="98" fill="#fff3da" />
      <ellipse cx="135" cy="101" rx="124" ry="90" fill="#e3a94f" />
      <ellipse cx="135" cy="102" rx="121" ry="87.5" fill="#74100a" />
      <ellipse cx="135" cy="113" rx="106" ry="72" fill="#951a10" />
    </svg>
    {children}
  </div>
);
