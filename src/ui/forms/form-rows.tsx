import './form-rows.css';
import type { ComponentChildren, ComponentProps } from 'preact';
import { enterField } from './enter-field';
import { TextField } from './text-field';

interface Asked {
  label: string;
  /** Marked with a star, since the form cannot do without it. */
  must?: boolean;
}

/** A line of a form: what it asks for on the left, the answer on the right. A tap anywhere in it leads to its field. */
export const Row = ({
  label,
  must,
  class: kind = '',
  children,
}: Asked & { class?: string; children: ComponentChildren }) => (
  <div class={`row ${must ? 'must' : ''} ${kind}`} onClickCapture={enterField}>
    <span aria-hidden="true">{label}</span>
    {children}
  </div>
);

/** The answer is typed here. */
export const Field = ({ must, ...props }: ComponentProps<typeof TextField> & Asked) => (
  <Row label={props.label} must={must}>
    <TextField {...props} />
  </Row>
);

/** The answer is chosen elsewhere: in a sheet, or on another page. The button covers its whole line. */
export const Choice = ({
  label,
  must,
  placeholder = '',
  text,
  choose,
}: Asked & {
  placeholder?: string;
  text: string;
  choose: () => void;
}) => (
  <Row label={label} must={must}>
    <button type="button" class="choice go" aria-label={`${label} ${text || placeholder}`} onClick={choose}>
      {text || <span class="placeholder">{placeholder}</span>}
    </button>
  </Row>
);
