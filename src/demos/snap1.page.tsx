/*
 * Tries out the app's barcode scanner: start, cancel and light. The runtime hands over the
 * scanner, a scan runs as one awaited call, and its result or failure is shown in a dialog. The
 * signal for a running scan blocks a second one and enables the two other buttons.
 */
import './snap1.css';
import { signal } from '@preact/signals';
import { isApp, ready, show } from 'shell';
import { type RuntimeFailure, type Scanner, withRuntime } from '../platform/runtime';
import { inform } from '../ui/over/dialog';

/** The app's one scanner. None in a browser, where the buttons do nothing. */
let scan: Scanner | undefined;
const isScanning = signal(false);
const isOpen = signal(false);

ready(() => {
  withRuntime(({ scanner }) => {
    scan = scanner;
  });
  show(<Trial />);
});

async function startRecognize(): Promise<void> {
  if (!scan || isScanning.value) return;
  const area = document.querySelector('#bcid');
  isScanning.value = true;
  // Each scan begins with the light button unpressed, whatever the last one left.
  isOpen.value = false;
  try {
    // The scanner is told where the marked area begins, measured from the top of the window at
    // this moment.
    const { type, text } = await scan.scanAny(area?.getBoundingClientRect().top);
    onmarked(type, text);
  } catch (reason) {
    // A scan that was cancelled rejects as well; its code is passed over in silence, as the user
    // already knows.
    const { code, message } = reason as RuntimeFailure;
    if (code !== cancelled) inform(message);
  } finally {
    // Runs after a result, a failure and a cancelled scan alike, else the start button would stay
    // dead.
    isScanning.value = false;
  }
}

const cancelled = -2;
const prefixes: Record<string, string> = { qr: 'QR: ', ean13: 'EAN13: ', ean8: 'EAN8: ' };

/**
 * A type that isn't in the table is still shown, marked as 未知.
 */
const onmarked = (type: string, result: string) => inform((prefixes[type] ?? '未知: ') + result);

function switchLight(): void {
  isOpen.value = !isOpen.value;
  scan?.setLight(isOpen.value);
}

const Trial = () => (
  <div class="scan-trial">
    <button type="button" class="button" onClick={startRecognize}>
      开始扫描
    </button>
    <button type="button" class="button soft" disabled={!isScanning.value} onClick={() => scan?.cancel()}>
      取消扫描
    </button>
    <button
      type="button"
      class="button soft"
      disabled={!isScanning.value}
      aria-pressed={isOpen.value}
      onClick={switchLight}
    >
      开启/关闭闪光灯
    </button>
    <div id="bcid">{!isApp() && '扫码控件只在 APP 中可用'}</div>
  </div>
);
