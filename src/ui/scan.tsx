import './scan.css';
import { drawLayer, goTo, isApp, isWxBrowser, noAnswer, Refusal, weChat } from 'shell';
import { type RuntimeFailure, withRuntime } from '../platform/runtime';
import { inform } from './over/dialog';

/**
 * Reads a QR code, with the scanner of the app or of WeChat. Resolves with its text, or with nothing when the member
 * cancels. Where nothing can scan, he reads why, and may tap again.
 */
export async function scanCode(): Promise<string | undefined> {
  const scan = await findScanner();
  try {
    return await scan();
  } catch (reason) {
    const { code, message } = reason as RuntimeFailure;
    if (code === cancelled) return undefined;
    throw new Refusal('', message || '扫码失败，请稍后再试');
  }
}

const cancelled = -2;
/** How long a member waits for WeChat to know the page, in ms. */
const patience = 15_000;

async function findScanner(): Promise<() => Promise<string>> {
  if (isApp()) return new Promise((found) => withRuntime(({ scanner }) => found(() => scanner.scan())));
  if (!isWxBrowser()) throw new Refusal('', '当前浏览器不支持扫码，请在手机 APP 或微信中打开');
  const silence = new Promise<never>((_, fail) => setTimeout(() => fail(noAnswer()), patience));
  drawLayer('scanner-comes', <Waiting />);
  try {
    return (await Promise.race([weChat(), silence])).scan;
  } finally {
    drawLayer('scanner-comes', null);
  }
}

const Waiting = () => (
  <div class="scanner-comes" role="status" aria-label="正在打开扫码">
    <i class="spinner" />
  </div>
);

/**
 * Goes where a code leads. Whoever has made it may have written anything into it: only an address of the web is opened,
 * and all else is shown. Resolves once that has been read.
 */
export async function followCode(text: string, how?: 'replace'): Promise<void> {
  if (isWebAddress(text)) goTo(text.trim(), how);
  else await inform(text);
}

export function isWebAddress(text: string): boolean {
  try {
    return /^https?:\/\/[^\s]+$/i.test(text.trim()) && Boolean(new URL(text.trim()));
  } catch {
    return false;
  }
}
