import './rule.css';
import { pop_init } from 'shell';
import { shownText } from '../texts/kept-text';

/** Shows a text of the mall's rules over the page, a paragraph for each of its lines. */
export function showRule(title: string, text: string): void {
  const lines = shownText(text).split('\n');
  pop_init('rule', false, undefined, title).show(
    <div class="rule">
      <h2>{title}</h2>
      <div>
        {lines.map((line, place) => (
          <p key={place}>{line}</p>
        ))}
      </div>
    </div>,
  );
}
