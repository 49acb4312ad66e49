import {
  baseUrl,
  depart,
  fromFirstEntry,
  goTo,
  isAppAround,
  openPage,
  Refusal,
  stored,
  weChatAuthorisation,
  wx_setting,
} from 'shell';

/** What somebody learns whose payment can't begin because the reply leads nowhere. */
const unusable = () => new Refusal('', '支付暂时无法进行，请稍后再试或更换付款方式');

/**
 * An address that the mall has returned, as long as nobody else can listen to what goes there. Against a mall on this
 * machine it may also be on this machine.
 */
function paymentAddress(address: unknown): string {
  const url = typeof address === 'string' && parsed(address);
  const isLocal = baseUrl.startsWith('http:') && url && /(^|\.)localhost$/.test(url.hostname);
  if (url && (url.protocol === 'https:' || (isLocal && url.protocol === 'http:'))) return url.href;
  throw unusable();
}

function parsed(address: string): URL | undefined {
  try {
    return new URL(address);
  } catch {
    return undefined;
  }
}

export const leaveFor = (address: unknown): void => openPage(paymentAddress(address));

/** Sends the form that some markup holds. Of the markup only the form's address and fields come into the page. */
export function sendFormIn(markup: string): void {
  const given = new DOMParser().parseFromString(markup, 'text/html').querySelector('form');
  const form = document.createElement('form');
  form.method = 'post';
  form.action = paymentAddress(given?.getAttribute('action'));
  for (const { name, value } of given?.querySelectorAll<HTMLInputElement>('input[name]') ?? []) {
    const field = document.createElement('input');
    Object.assign(field, { type: 'hidden', name, value });
    form.append(field);
  }
  document.body.append(form);
  depart();
  // A field may be called "submit".
  fromFirstEntry(() => HTMLFormElement.prototype.submit.call(form));
}

/** Who is paid through WeChat, and how one leaves for it. */
interface Passage {
  /** The number under which WeChat knows who is paid: the mall's payments have one, and the mall itself another. */
  appid: string | null | undefined;
  /** What the shopper learns when there is none. */
  none?: string;
  how?: 'replace';
}

/**
 * Leaves for WeChat's authorisation, which tells a page of the mall's server who the shopper is. That page takes his
 * payment. Only WeChat's own browser gets there: the app shows within the shop, with a way back, that it doesn't.
 */
export function payThroughWeChat(
  page: string,
  fields: Record<string, string | number>,
  { appid, none = '暂不支持微信支付，请更换付款方式', how }: Passage,
): void {
  if (!appid) throw new Refusal('', none);
  const redirect_uri = `${baseUrl}${page}.shtml?${encoded(fields)}`;
  const question = { redirect_uri, appid, response_type: 'code', scope: 'snsapi_base' };
  const address = `${weChatAuthorisation}?${encoded(question)}`;
  if (isAppAround()) goTo(address, how);
  else openPage(address, how);
}

/** The mall's own number with WeChat, for what is paid to somebody else than the mall. */
export async function mallAppId(): Promise<string | null> {
  await wx_setting();
  return stored.text('appid');
}

const encoded = (fields: Record<string, string | number>): string =>
  Object.entries(fields)
    .map(([name, value]) => `${name}=${encodeURIComponent(value)}`)
    .join('&');
