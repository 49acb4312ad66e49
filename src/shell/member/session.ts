import { effect, signal } from '@preact/signals';
import { replaceable } from '../replaceable';
import type { MallDetail, PaymentWay, PhoneUser, ShareTexts, UserRecord } from '../server/records';
import { isOldSession, noSession, Refusal } from '../server/refusal';
import { askList, askRecord } from '../server/requests';
import { paySourceMall } from '../settings';
import { stored } from '../storage';
import { get_datetime } from '../values/dates';
import { memberDiscount } from '../values/money';
import { phoneUserOf } from './phone-user';

/** The signed-in member, or null for a guest. */
export const phoneUser = signal<PhoneUser | null>(readMember());
/** The mall's own settings, once they are known. */
export const mallDetail = signal<MallDetail | null>(null);
/** 1 when goods show how many people bought them. */
export const is_show_paynumber = signal(1);
/** A page's own title. Without one the document carries the mall's. */
export const pageTitle = signal('');
const mallTitle = signal(stored.text('mall_title') ?? '');

function readMember(): PhoneUser | null {
  const record = stored.record('phoneUser');
  return record?.user_id && record.user_account ? record : null;
}

/** Reads the member anew: pages share him, and any of them may have changed him, signed him in or out. */
export function rereadMember(): void {
  const record = readMember();
  if (JSON.stringify(record) !== JSON.stringify(phoneUser.value)) phoneUser.value = record;
}

/** Keeps what follows from the records up to date, for as long as the page lives. */
export function followSession(): void {
  effect(() => {
    const title = pageTitle.value || mallTitle.value;
    if (title) document.title = title;
  });
  effect(() => {
    memberDiscount.value = phoneUser.value?.discount || 100;
  });
  // Emptied storage has no key.
  window.addEventListener('storage', ({ key }) => (key === 'phoneUser' || key === null) && rereadMember());
}

/** Stores the signed-in member's record. One that comes after he has signed out is nobody's any more. */
export function set_phoneUser(record: UserRecord): void {
  if (stored.record('phoneCredentials')) keepMember(phoneUserOf(record));
}

/** Corrects single fields of the stored member, as after a purchase from his balance. */
export function patchPhoneUser(fields: Partial<PhoneUser>): void {
  const user = readMember();
  if (user) keepMember({ ...user, ...fields });
}

/** These balances also have a record of their own on the phone, for pages that read only that. */
const copied = ['user_balance', 'user_contribute', 'option_stock', 'option_bonus'] as const;

function keepMember(user: PhoneUser): void {
  phoneUser.value = user;
  stored.set('phoneUser', user);
  for (const name of copied) stored.set(name, String(user[name] ?? ''));
}

/** The member's own record. Two flags that other pages leave for the next fetch go with it. */
export async function find_userbyid(user_id: number): Promise<UserRecord> {
  const month = stored.record('monthCycle');
  stored.remove('monthCycle');
  const noJump = stored.take('noJump') && 1;
  try {
    return await askRecord<UserRecord>('phone/password/find_user_byid', {
      id: user_id,
      unixtime: Date.now(),
      month_start_time: month?.start_month,
      month_end_time: month?.end_month,
      noJump,
    });
  } catch (reason) {
    throw noJump && isOldSession(reason) ? new Refusal('-999', '') : reason;
  }
}

/** Fetches and stores the signed-in member anew. */
export const getUserInfo = () => replaceable.getUserInfo();

replaceable.getUserInfo = async () => {
  rereadMember();
  if (!phoneUser.value) throw noSession();
  const record = await find_userbyid(phoneUser.value.user_id);
  set_phoneUser(record);
  return record;
};

/** The mall's settings as they are stored, however old; fetched when there are none. */
export async function getMallDetails(): Promise<MallDetail> {
  const detail = stored.record('mallDetail') ?? (await fetchMallDetails());
  set_mallDetail(detail);
  return detail;
}

/** Fetches and stores the mall's settings anew, for pages that show them. */
export async function fetchMallDetails(): Promise<MallDetail> {
  const detail = await find_mallDetail(paySourceMall);
  stored.set('mallDetail_date', get_datetime(0, '/').date1);
  stored.set('mallDetail', detail);
  mallDetail.value = detail;
  return detail;
}

export function find_mallDetail(pay_source_mall: number): Promise<MallDetail> {
  return askRecord('mall/find_mall_detail', { pay_source_mall });
}

function set_mallDetail(detail: MallDetail): void {
  mallDetail.value = detail;
  mallTitle.value = detail.title;
  is_show_paynumber.value = Number(detail.is_show_paynumber);
  stored.set('logoUrl', detail.logo ?? '');
  stored.set('mall_title', detail.title ?? '');
  stored.set('about_us', detail.about_us ?? '');
}

let fetchingSetting: Promise<void> | undefined;

/** Keeps the mall's WeChat app id and its usual share texts, fetched once and kept until storage is emptied. */
export async function wx_setting(): Promise<void> {
  if (stored.record('share_setting')) return;
  fetchingSetting ??= fetchSetting().finally(() => {
    fetchingSetting = undefined;
  });
  return fetchingSetting;
}

async function fetchSetting(): Promise<void> {
  const setting = await askRecord<ShareTexts & { app_id: string }>('wechat/get_wechat_setting');
  const { app_id, share_logo, share_title, share_describe } = setting;
  stored.set('appid', app_id);
  stored.set('share_setting', { share_logo, share_title, share_describe });
}

/** The app id of the WeChat payment way, or undefined when the mall has none. */
export async function weChatPayAppId(): Promise<string | undefined> {
  const kept = stored.text('payAppId');
  if (kept) return kept;
  const ways = await askList<PaymentWay>('common/find_pay_list');
  const appId = ways.filter((way) => Number(way.dict_code) === 2).pop()?.app_id;
  if (appId) stored.set('payAppId', appId);
  return appId;
}
