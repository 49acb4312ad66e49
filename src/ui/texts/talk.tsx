import './talk.css';
import type { Signal } from '@preact/signals';
import type { ComponentChildren } from 'preact';
import { Form } from '../forms/form';
import { TextField } from '../forms/text-field';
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

/** Where the member writes what he asks a shop, or the mall. */
export const Say = ({
  text,
  label,
  submit,
  isBusy = false,
}: {
  text: Signal<string>;
  label: string;
  submit: () => unknown;
  isBusy?: boolean;
}) => (
  <Form class="say" submit={submit}>
    <TextField text={text} label={label} placeholder="请输入您遇到的问题，我们将尽快回复!" maxLength={2000} />
    {/* A tap leaves the field as it is, and the keyboard where it is. */}
    <button type="submit" class="button" disabled={isBusy} onMouseDown={(event) => event.preventDefault()}>
      发送
    </button>
  </Form>
);
