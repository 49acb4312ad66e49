import { isApp, Refusal, signPage } from 'shell';
import { type RuntimeFailure, withRuntime } from '../platform/runtime';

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

async function findScanner(): Promise<() => Promise<string>> {
  if (isApp()) return new Promise((found) => withRuntime(({ scanner }) => found(() => scanner.scan())));
  const { wechat } = window;
  if (!wechat) throw new Refusal('', '当前浏览器不支持扫码，请在手机 APP 或微信中打开');
  await signPage(wechat);
  return () => wechat.scan();
}
