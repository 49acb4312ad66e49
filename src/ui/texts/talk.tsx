import './talk.css';
import type { ComponentChildren } from 'preact';
import { HeadPicture } from '../pictures/head-picture';

/** What somebody says in a conversation (`class="talk"`), beside his face. The member's own words stand to the right. */
export const Said = ({
  by,
  face,
  isOwn = false,
  children,
}: {
  by?: string;
  face?: string | null;
  isOwn?: boolean;
  children: ComponentChildren;
}) => (
  <div class={`turn ${isOwn ? 'own' : ''}`}>
    <HeadPicture src={face} size={38} />
    <div>
      {by && <span class="name one-line">{by}</span>}
      {children}
    </div>
  </div>
);
