/*
 * Lets a typed code stand for a scanned one. Each owner gets a scanner that keeps its light and
 * the way to end its current scan; a scan opens a dialog with the form, whose submission answers
 * the promise, while cancelling makes it fail.
 */
import { type Signal, signal } from '@preact/signals';
import type { Code, Scanner } from '../src/platform/runtime';
import { Failure } from './device';
import { ask, type Ways } from './dialogs';
import { Icon } from './icons';
import './scanner.css';

const cancelled = new Failure(-2, '用户中途取消');

/** A scanner without a camera: a tester types what the code says. */
export function scannerFor(owner: object): Scanner {
  const isLit = signal(false);
  // Does nothing until a scan has been drawn.
  let cancel = () => {};
  const look = (top: number, kinds: string[]) => {
    // Ends the scan before, so that its caller isn't left waiting.
    cancel();
    isLit.value = false;
    const draw = ({ answer, fail }: Ways<Code>) => {
      // Set while drawing, since `fail` is known only there.
      cancel = () => fail(cancelled);
      return <Viewfinder top={top} kinds={kinds} isLit={isLit} read={answer} cancel={cancel} />;
    };
    // Wrapped, so that `cancel` is looked up when called and not while it is still the older
    // function.
    return ask<Code>(owner, draw, () => cancel());
  };
  return {
    scan: async (top = 0) => (await look(top, ['qr'])).text,
    scanAny: (top = 0) => look(top, ['qr', 'ean13', 'ean8', 'code128']),
    cancel: () => cancel(),
    setLight(isOn) {
      isLit.value = isOn;
    },
  };
}

interface ViewfinderProps {
  top: number;
  /** Which codes it can read. */
  kinds: string[];
  isLit: Signal<boolean>;
  read: (code: Code) => void;
  cancel: () => void;
}

/**
 * With `top` 0 it has its own buttons for closing and light. Otherwise it begins that many px
 * below the status bar and leaves both to the page.
 */
const Viewfinder = ({ top, kinds, isLit, read, cancel }: ViewfinderProps) => (
  <form
    class={`scanner ${top ? 'below' : ''} ${isLit.value ? 'lit' : ''}`}
    style={top ? { top: `calc(var(--status) + ${top}px)` } : undefined}
    onSubmit={(event) => {
      event.preventDefault();
      const form = new FormData(event.currentTarget);
      // A single kind has no select, so `type` is null and the first kind counts.
      read({ type: String(form.get('type') ?? kinds[0]), text: String(form.get('code')) });
    }}
  >
    {!top && (
      <button type="button" class="sheet-close" aria-label="取消" onClick={cancel}>
        <Icon name="close" />
      </button>
    )}
    <div class="viewfinder" />
    {kinds.length > 1 && (
      <label>
        码的种类
        <select name="type">
          {kinds.map((kind) => (
            <option key={kind}>{kind}</option>
          ))}
        </select>
      </label>
    )}
    <label>
      {kinds.length > 1 ? '码的内容' : '二维码的内容'}
      <input name="code" required />
    </label>
    <button type="submit" class="main-button">
      识别
    </button>
    {!top && (
      <button
        type="button"
        class="light"
        aria-pressed={isLit.value}
        onClick={() => {
          isLit.value = !isLit.value;
        }}
      >
        手电筒
      </button>
    )}
  </form>
);
