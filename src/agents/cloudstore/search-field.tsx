import './search-field.css';
import { useRef } from 'preact/hooks';
import { Magnifier } from '../../ui/forms/magnifier';
import { remembered } from '../../ui/remembered';

/** What the lists of this page are searched for; empty for all that there is. */
export const keyword = remembered('keyword', '');

/** Stands above a list. The phone's search key asks for what was typed. */
export function SearchField({ placeholder, search }: { placeholder: string; search: () => unknown }) {
  const box = useRef<HTMLInputElement>(null);
  const keyup_submit = (event: Event) => {
    event.preventDefault();
    // Puts the phone's keyboard away.
    box.current?.blur();
    keyword.value = box.current?.value.trim() ?? '';
    search();
  };
  return (
    // Without an action some phones offer no search key.
    <form action="." class="list-search" onSubmit={keyup_submit}>
      <Magnifier />
      <input
        ref={box}
        type="search"
        enterkeyhint="search"
        autocomplete="off"
        aria-label={placeholder}
        placeholder={placeholder}
        value={keyword.value}
      />
    </form>
  );
}
