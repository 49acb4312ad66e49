import type { Download, Runtime, RuntimeFailure } from '../../platform/runtime';
import { isIos } from '../environment';
import { isSignedArchive, packageId } from '../loader/signature';
import { act } from '../navigation/actions';
import { ready } from '../ready';
import { pop_init } from '../screen/pop-up';
import type { PackageVersion } from '../server/records';
import { ignoreRefusal } from '../server/refusal';
import { ask } from '../server/requests';
import { bucket, operator, paySourceMall } from '../settings';
import { stored } from '../storage';
import { get_datetime } from '../values/dates';
import { cprVersion } from './versions';

/** Written in by the build: the public half of the key that signs the mall's packages. */
declare const PUBLIC_KEY: string;

const { mall } = operator;
const owner = { id: packageId(bucket, paySourceMall), key: PUBLIC_KEY };
const box = pop_init('upVersion');

/** Offers the app's newest pages, once a day. When there are none, the home page's own pop-ups have their turn. */
export async function getVersionType(runtime: Runtime, wgtVer: string): Promise<void> {
  const newest = await ask<PackageVersion>('app_version/version_type').catch(ignoreRefusal);
  if (!newest) return;
  const [change, version, path] = isIos()
    ? [newest.ios_change, newest.ios_varsion, newest.ios_path]
    : [newest.android_change, newest.android_varsion, newest.android_path];
  if (Number(change) !== 1 || !cprVersion(wgtVer, version)) return ready(() => act('signIn.init'));

  const today = get_datetime().date1;
  if (stored.text('todayDate') === today && stored.text('newWgtVer') === version) return;
  stored.set('todayDate', today);
  stored.set('newWgtVer', version);
  popBox({
    title: '发现新版本',
    text: newest.topic_notes || '解决了旧版中的已知BUG\n优化了一部分不合理的功能',
    choice: ['更新', () => doUpdate(runtime, path)],
  });
}

async function doUpdate(runtime: Runtime, path: string): Promise<void> {
  popBox({ text: `下载"${mall}"资源升级包...`, isBusy: true });
  const loaded = await runtime.download(path, 'update/').catch((): Download => ({ status: 0, file: '' }));
  if (loaded.status === 200) return installWgt(runtime, loaded.file);
  popBox({ text: `下载"${mall}"资源升级包失败！` });
}

/** New pages have all the rights of the old ones, so only those that the mall has signed for this app are installed. */
async function installWgt(runtime: Runtime, file: string): Promise<void> {
  popBox({ text: `安装"${mall}"资源升级包...`, isBusy: true });
  try {
    const isGenuine = await isSignedArchive(owner, new Uint8Array(await runtime.read(file)));
    if (!isGenuine) return popBox({ text: `"${mall}"资源升级包未通过安全校验，没有安装` });
    await runtime.install(file);
  } catch (reason) {
    const { code, message } = reason as RuntimeFailure;
    return popBox({ text: `安装"${mall}"资源升级包失败[${code}]：${message}` });
  }
  popBox({
    title: mall,
    text: '资源升级包更新完成,\n是否重新打开商城?',
    choice: ['确定', () => runtime.restart()],
  });
}

interface Notice {
  title?: string;
  text: string;
  /** Nothing to decide, only to wait for. */
  isBusy?: boolean;
  /** What the member may choose instead of leaving things as they are. */
  choice?: [name: string, choose: () => void];
}

function popBox({ title, text, isBusy, choice }: Notice): void {
  box.show(
    <div class="notice">
      {title && <h2>{title}</h2>}
      <p>{text}</p>
      {isBusy && <span class="spinner" />}
      {!isBusy && (
        <div class="answers">
          <button type="button" class={choice ? 'button soft grey' : 'button'} onClick={box.hide}>
            {choice ? '取消' : '确定'}
          </button>
          {choice && (
            <button type="button" class="button" onClick={choice[1]}>
              {choice[0]}
            </button>
          )}
        </div>
      )}
    </div>,
  );
}
