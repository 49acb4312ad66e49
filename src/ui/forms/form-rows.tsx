import './form-rows.css';
import type { ComponentChildren, ComponentProps } from 'preact';
import { TextField } from './text-field';

/** A line of a form: what it asks for on the left, the answer on the right. */
export const Row = ({ label, children }: { label: string; children: ComponentChildren }) => (
  <div class="row">
    <span aria-hidden="true">{label}</span>
    {children}
  </div>
);

/** The answer is typed here. */
export const Field = (props: ComponentProps<typeof TextField>) => (
  <Row label={props.label}>
    <TextField {...props} />
  </Row>
);

/** The answer is chosen elsewhere: in a sheet, or on another page. */
export const Choice = ({
  label,
  placeholder = '',
  text,
  choose,
}: {
  label: string;
  placeholder?: string;
  text: string;
  choose: () => void;
}) => (
  <Row label={label}>
    <button type="button" class="choice go" aria-label={`${label} ${text || placeholder}`} onClick={choose}>
      {text || <span class="placeholder">{placeholder}</span>}
    </button>
  </Row>
);
