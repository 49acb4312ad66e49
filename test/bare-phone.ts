import { spawn } from 'node:child_process';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Readable, Writable } from 'node:stream';
import { phoneBrowser } from './browser';
import { findChromium } from './chromium';

/**
 * A phone's browser to measure in, so many times slower than this machine. The tests' tools have the browser note which line of a script asks for a file, for
 * which it compiles the whole script once more on every page: that takes longer than anything a page does itself. Here
 * nothing listens but for answers. It is no private window either: the browser keeps what it would for a shopper.
 */
export async function barePhone(slower: number) {
  const folder = await mkdtemp(join(tmpdir(), 'phone-'));
  const options = ['--no-sandbox', '--disable-dev-shm-usage', '--remote-debugging-pipe'];
  const browser = spawn(findChromium() ?? '', [...options, `--user-data-dir=${folder}`, 'about:blank'], {
    stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'],
  });
  const [, , , questions, answers] = browser.stdio as unknown as [null, null, null, Writable, Readable];

  const waiting: ((answer: { result: unknown; error?: { message: string } }) => void)[] = [];
  let begun = '';
  answers.setEncoding('utf8').on('data', (text: string) => {
    const messages = (begun + text).split('\0');
    begun = messages.pop() ?? '';
    for (const message of messages.map((one) => JSON.parse(one))) waiting[message.id]?.(message);
  });
  const call = <T>(method: string, params: object = {}, sessionId?: string) =>
    new Promise<T>((resolve, reject) => {
      const id = waiting.push(({ result, error }) =>
        error ? reject(new Error(`${method}: ${error.message}`)) : resolve(result as T),
      );
      questions.write(`${JSON.stringify({ id: id - 1, method, params, sessionId })}\0`);
    });

  const { targetInfos } = await call<{ targetInfos: { type: string; targetId: string }[] }>(
    'Target.getTargets',
  );
  const targetId = targetInfos.find(({ type }) => type === 'page')?.targetId;
  const { sessionId } = await call<{ sessionId: string }>('Target.attachToTarget', {
    targetId,
    flatten: true,
  });
  const page = <T = unknown>(method: string, params?: object) => call<T>(method, params, sessionId);

  const { viewport, userAgent } = phoneBrowser;
  await page('Emulation.setDeviceMetricsOverride', { ...viewport, deviceScaleFactor: 1, mobile: true });
  await page('Emulation.setUserAgentOverride', { userAgent });
  await page('Emulation.setCPUThrottlingRate', { rate: slower });
  await page('Page.enable');

  /** Resolves with what an expression is worth on the page that is open now. */
  const read = async <T>(expression: string): Promise<T> => {
    const answer = await page<{ result: { value: T } }>('Runtime.evaluate', {
      expression,
      awaitPromise: true,
      returnByValue: true,
    });
    return answer.result.value;
  };
  return {
    read,
    /** Has a script run at the beginning of every page. */
    begin: (source: string) => page('Page.addScriptToEvaluateOnNewDocument', { source }),
    open: (url: string) => page('Page.navigate', { url }),
    async close(): Promise<void> {
      const ended = new Promise((done) => browser.once('exit', done));
      // Killed, it would leave the processes of its pages behind.
      call('Browser.close').catch(() => undefined);
      await ended;
      await rm(folder, { recursive: true, force: true, maxRetries: 5 });
    },
  };
}
