import type { ComponentChildren } from 'preact';

/** A form that the page itself sends, by its button or by the phone's return key. */
export function Form({
  submit,
  class: kind,
  children,
}: {
  submit: () => unknown;
  class: string;
  children: ComponentChildren;
}) {
  return (
    <form
      class={kind}
      onSubmit={(event) => {
        event.preventDefault();
        submit();
      }}
    >
      {children}
    </form>
  );
}
