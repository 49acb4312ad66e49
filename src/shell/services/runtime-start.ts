import { askApp } from '../../platform/position';
import type { Runtime, RuntimeFailure } from '../../platform/runtime';
import { packageFolder, pageKey } from '../addresses/page-address';
import { tabs } from '../addresses/page-table';
import { auths, isInstallWx, isOauthReady, payment_channels, shares, wgtVer } from '../environment';
import { isClosed } from '../member/login-gate';
import { phoneUser } from '../member/session';
import { takeBackButton } from '../navigation/back-button';
import { sendsPush } from '../settings';
import { stored } from '../storage';
import { getPush, getPushInfo } from './push';
import { getVersionType } from './update';

/** Makes the phone's services ready for this page. Each answers in its own time. */
export function plusReady(runtime: Runtime): void {
  runtime.setFullScreen(false);
  takeBackButton(runtime);

  const failed = (text: string) => (failure: RuntimeFailure) => runtime.dialogs.alert(text + failure.message);
  const silently = () => undefined;
  runtime.isInstalled({ android: 'com.tencent.mm', ios: 'weixin' }).then((installed) => {
    isInstallWx.value = installed;
  }, silently);
  runtime.paymentChannels().then((channels) => {
    payment_channels.value = channels;
  }, failed('获取支付通道失败：'));
  runtime.loginServices().then(
    (services) => {
      auths.value = services;
      isOauthReady.value = true;
    },
    ({ message, code }: RuntimeFailure) => runtime.dialogs.alert(`获取登录服务失败：${message} - ${code}`),
  );
  runtime.shareServices().then((services) => {
    shares.value = Object.fromEntries(services.map((service) => [service.id, service]));
  }, silently);
  runtime.packageVersion().then((version) => {
    wgtVer.value = version;
    if (pageKey === 'index' && !location.search) getVersionType(runtime, version);
  }, silently);
  askApp(runtime).then(({ lng, lat }) => stored.set('point', { lng, lat }), silently);
  if (pageKey === 'index') prepareTabs(runtime);
  if (sendsPush) preparePush(runtime);
}

function preparePush(runtime: Runtime): void {
  getPush(runtime);
  const isDue = () => phoneUser.value && !stored.text('equipment');
  // The session may have ended by then, and a guest who asks is sent to the login page.
  if (isDue()) setTimeout(() => isDue() && getPushInfo(runtime).catch(() => undefined), 1000);
}

/** Loads the pages of the tab bar in the background, so that a first tap on them shows them at once. */
async function prepareTabs(runtime: Runtime): Promise<void> {
  for (const [key, row] of tabs) {
    if (key === 'index' || isClosed(row)) continue;
    if (!(await runtime.views.find(key))) await runtime.views.create(`${packageFolder}${key}.html`, key);
  }
}
