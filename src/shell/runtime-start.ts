import { signal } from '@preact/signals';
import type {
  LoginService,
  PaymentChannel,
  Runtime,
  RuntimeFailure,
  ShareService,
} from '../platform/runtime';
import { takeBackButton } from './navigation';
import { packageFolder, pageKey } from './page-address';
import { getPush, getPushInfo } from './push';
import { bucket } from './settings';
import { takeText, writeRecord } from './storage';
import { getVersionType } from './update';

/** What the phone around the page can do. Empty until the app has answered, and in a browser. */
export const isInstallWx = signal(false);
export const payment_channels = signal<PaymentChannel[]>([]);
export const auths = signal<LoginService[]>([]);
/** Whether `auths` is the app's answer. */
export const isOauthReady = signal(false);
export const shares = signal<Partial<Record<ShareService['id'], ShareService>>>({});
/** The version of the installed package of pages. */
export const wgtVer = signal('');

/** Makes the phone's services ready for this page. Each answers in its own time. */
export function plusReady(runtime: Runtime): void {
  runtime.setFullScreen(false);
  if (!takeText('setStyle')) runtime.setStatusBar('#FFFFFF', 'dark');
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
  findCity(runtime).catch(silently);
  if (pageKey === 'index') prepareTabs(runtime);
  if (bucket === 'rivashop') preparePush(runtime);
}

/** Only the operator's own mall sends push messages. */
function preparePush(runtime: Runtime): void {
  getPush(runtime);
  const isDue = () => localStorage.getItem('phoneUser') && !localStorage.getItem('equipment');
  // The session may have ended by then, and a guest who asks is sent to the login page.
  if (isDue()) setTimeout(() => isDue() && getPushInfo(runtime).catch(() => undefined), 1000);
}

/**
 * Notes where the phone is, unless the member has chosen to see the whole country. A city that has its codes beside it
 * stays: the member shops there, and its name has to say what its codes do.
 */
async function findCity(runtime: Runtime): Promise<void> {
  if (localStorage.getItem('cityName') === '全国') return;
  const { city, lng, lat } = await runtime.position();
  if (localStorage.getItem('cityName') === '全国') return;
  if (!localStorage.getItem('provinceCode')) localStorage.setItem('cityName', city);
  writeRecord('point', { lng, lat });
}

/** Loads the pages of the tab bar in the background, so that a first tap on them shows them at once. */
async function prepareTabs(runtime: Runtime): Promise<void> {
  const isMember = Boolean(localStorage.getItem('phoneUser'));
  const keys = ['sort', 'cart', 'videoList', ...(isMember ? ['message', 'personal'] : [])];
  for (const key of keys) {
    if (!(await runtime.views.find(key))) await runtime.views.create(`${packageFolder}${key}.html`, key);
  }
}
