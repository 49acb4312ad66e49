import { effect, signal } from '@preact/signals';
import { get_datetime } from './dates';
import { memberDiscount } from './money';
import { openPage, pageAddress } from './page-address';
import { phoneUserOf } from './phone-user';
import type { MallDetail, PaymentWay, PhoneUser, ShareTexts, UserRecord } from './records';
import { Refusal } from './refusal';
import { replaceable } from './replaceable';
import { ask } from './requests';
import { paySourceMall } from './settings';
import type { Credentials } from './stamp';
import { readRecord, takeText, writeRecord } from './storage';

/** The signed-in member, or null for a guest. */
export const phoneUser = signal<PhoneUser | null>(readRecord<PhoneUser>('phoneUser'));
/** The mall's own settings, once they are known. */
export const mallDetail = signal<MallDetail | null>(null);
/** 1 when goods show how many people bought them. */
export const is_show_paynumber = signal(1);
/** A page's own title. Without one the document carries the mall's. */
export const pageTitle = signal('');
const mallTitle = signal(localStorage.getItem('mall_title') ?? '');

/** Keeps what follows from the records up to date, for as long as the page lives. */
export function followSession(): void {
  effect(() => {
    const title = pageTitle.value || mallTitle.value;
    if (title) document.title = title;
  });
  effect(() => {
    memberDiscount.list = phoneUser.value?.discount || 100;
  });
}

export const readCredentials = () => readRecord<Credentials>('phoneCredentials');

export function set_phoneUser(record: UserRecord): void {
  phoneUser.value = phoneUserOf(record);
  writeRecord('phoneUser', phoneUser.value);
}

/** Corrects single fields of the stored member, as after a purchase from his balance. */
export function patchPhoneUser(fields: Partial<PhoneUser>): void {
  const user = readRecord<PhoneUser>('phoneUser');
  if (!user) return;
  phoneUser.value = { ...user, ...fields };
  writeRecord('phoneUser', phoneUser.value);
}

/** The member's own record. Two flags that other pages leave for the next fetch go with it. */
export async function find_userbyid(user_id: number): Promise<UserRecord> {
  const month = readRecord<{ start_month: number; end_month: number }>('monthCycle');
  localStorage.removeItem('monthCycle');
  try {
    return await ask<UserRecord>('phone/password/find_user_byid', {
      id: user_id,
      unixtime: Date.now(),
      month_start_time: month?.start_month,
      month_end_time: month?.end_month,
      noJump: takeText('noJump') && 1,
    });
  } catch (reason) {
    const isOldSession = reason instanceof Refusal && reason.message === '验证错误!,请返回登录!';
    throw isOldSession ? new Refusal(reason.status, '') : reason;
  }
}

/** Fetches and stores the signed-in member anew. A guest goes to the login page and comes back from there. */
export const getUserInfo = () => replaceable.getUserInfo();

replaceable.getUserInfo = async () => {
  phoneUser.value = readRecord<PhoneUser>('phoneUser');
  if (!phoneUser.value) {
    openPage(`login.html?redirect=${encodeURIComponent(pageAddress())}`, 'replace');
    throw new Refusal('', '');
  }
  const record = await find_userbyid(phoneUser.value.user_id);
  set_phoneUser(record);
  return record;
};

/** The mall's settings as they are stored, however old; fetched when there are none. */
export async function getMallDetails(): Promise<MallDetail> {
  const detail = readRecord<MallDetail>('mallDetail') ?? (await fetchMallDetails());
  set_mallDetail(detail);
  return detail;
}

/** Fetches and stores the mall's settings anew, for pages that show them. */
export async function fetchMallDetails(): Promise<MallDetail> {
  const detail = await find_mallDetail(paySourceMall);
  localStorage.setItem('mallDetail_date', get_datetime(0, '/').date1);
  writeRecord('mallDetail', detail);
  mallDetail.value = detail;
  return detail;
}

export function find_mallDetail(pay_source_mall: number): Promise<MallDetail> {
  return ask('mall/find_mall_detail', { pay_source_mall });
}

function set_mallDetail(detail: MallDetail): void {
  mallDetail.value = detail;
  mallTitle.value = detail.title;
  is_show_paynumber.value = Number(detail.is_show_paynumber);
  localStorage.setItem('logoUrl', detail.logo ?? '');
  localStorage.setItem('mall_title', detail.title ?? '');
  localStorage.setItem('about_us', detail.about_us ?? '');
}

let fetchingSetting: Promise<void> | undefined;

/** Keeps the mall's WeChat app id and its usual share texts, fetched once and kept until storage is emptied. */
export async function wx_setting(): Promise<void> {
  if (localStorage.getItem('share_setting')) return;
  fetchingSetting ??= fetchSetting().finally(() => {
    fetchingSetting = undefined;
  });
  return fetchingSetting;
}

async function fetchSetting(): Promise<void> {
  const setting = await ask<ShareTexts & { app_id: string }>('wechat/get_wechat_setting');
  const { app_id, share_logo, share_title, share_describe } = setting;
  localStorage.setItem('appid', app_id);
  writeRecord('share_setting', { share_logo, share_title, share_describe });
}

/** The app id of the WeChat payment way, or undefined when the mall has none. */
export async function weChatPayAppId(): Promise<string | undefined> {
  const stored = localStorage.getItem('payAppId');
  if (stored) return stored;
  const ways = await ask<PaymentWay[]>('common/find_pay_list');
  const appId = ways.filter((way) => Number(way.dict_code) === 2).pop()?.app_id;
  if (appId) localStorage.setItem('payAppId', appId);
  return appId;
}
