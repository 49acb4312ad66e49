import { type Signal, signal } from '@preact/signals';
import type { Scanner } from '../src/platform/runtime';
import { Failure } from './device';
import { ask, type Ways } from './dialogs';
import { Icon } from './icons';
import './scanner.css';

const cancelled = new Failure(-2, '用户中途取消');

/** A scanner without a camera: a tester types what the code says. */
export function scannerFor(owner: object): Scanner {
  const isLit = signal(false);
  let cancel = () => {};
  return {
    scan(top = 0) {
      cancel();
      isLit.value = false;
      const draw = ({ answer, fail }: Ways<string>) => {
        cancel = () => fail(cancelled);
        return <Viewfinder top={top} isLit={isLit} read={answer} cancel={cancel} />;
      };
      return ask<string>(owner, draw, () => cancel());
    },
    cancel: () => cancel(),
    setLight(isOn) {
      isLit.value = isOn;
    },
  };
}

interface ViewfinderProps {
  top: number;
  isLit: Signal<boolean>;
  read: (text: string) => void;
  cancel: () => void;
}

const Viewfinder = ({ top, isLit, read, cancel }: ViewfinderProps) => (
  <form
    class={`scanner ${top ? 'below' : ''} ${isLit.value ? 'lit' : ''}`}
    style={top ? { top: `calc(var(--status) + ${top}px)` } : undefined}
    onSubmit={(event) => {
      event.preventDefault();
      read(String(new FormData(event.currentTarget).get('code')));
    }}
  >
    {!top && (
      <button type="button" class="sheet-close" aria-label="取消" onClick={cancel}>
        <Icon name="close" />
      </button>
    )}
    <div class="viewfinder" />
    <label>
      二维码的内容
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
