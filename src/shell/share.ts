import { signal } from '@preact/signals';
import type { PageSignature, WeChatShare } from '../platform/wechat';
import { $_GET } from './environment';
import { pageKey } from './page-address';
import type { PhoneUser, ShareTexts, TabColumn } from './records';
import { ignoreRefusal } from './refusal';
import { replaceable } from './replaceable';
import { send } from './requests';
import { wx_setting } from './session';
import { packDomain, shareSelfPage } from './settings';
import { share_state } from './share-reward';
import { readRecord } from './storage';

/** How the mall counts shares: to a friend, to everybody who follows the member, to QQ. */
export type ShareType = 1 | 2 | 3;

/** The column that is in front, kept up to date by pages with column tabs. Its texts go with what is shared there. */
export const shownColumn = signal<Partial<ShareTexts> | undefined>(undefined);

/** Sets the WeChat browser's share menus for this page, in the page's own way where it has one. */
export const setWeChatShare = () => replaceable.setWeChatShare();

replaceable.setWeChatShare = async () => {
  // On a visitor's first page the mall's usual texts are still on their way.
  await wx_setting().catch(ignoreRefusal);
  await offerWeChatShare(() => {
    const { share_title: title = '', share_describe: desc = '', share_logo: imgUrl = '' } = shareTexts();
    return { title, desc, link: withReferee(shareLink()), imgUrl };
  });
};

const shareTypes = { friend: 1, timeline: 2, qq: 3 } as const;

/**
 * Has the mall sign this page and sets the share menus of the WeChat browser; elsewhere there are none. `message` is
 * read when the signature has come, so that of two calls the later texts count. Who cannot share can still shop:
 * what fails here fails in silence.
 */
export async function offerWeChatShare(
  message: () => WeChatShare,
  shared: (type: ShareType) => void = share_state,
): Promise<void> {
  const { wechat } = window;
  if (!wechat) return;
  try {
    // The mall takes this address escaped.
    const shareUrl = encodeURIComponent(location.href);
    await wechat.configure(await send<PageSignature>('wxpay/share', { shareUrl }), ['share']);
  } catch {
    return;
  }
  wechat.offerShare(message(), (to) => shared(shareTypes[to]));
}

/** Adds who shares, so that a newcomer is counted for him: the member, or for a guest whoever brought him here. */
export function withReferee(link: string): string {
  const account = readRecord<PhoneUser>('phoneUser')?.user_account;
  const carried = $_GET.user_referee === 'undefined' ? '' : $_GET.user_referee;
  const referee = account ? encodeURIComponent(account) : carried;
  return referee ? `${link}${link.includes('?') ? '&' : '?'}user_referee=${referee}` : link;
}

const tabPages = ['index', 'sort', 'message', 'cart', 'personal'];

/** The texts of the column or tab that is shown, where the operator has written them all; else the mall's usual ones. */
function shareTexts(): Partial<ShareTexts> {
  const key = pageKey || 'index';
  const tab = readRecord<TabColumn[]>('footerData', sessionStorage)?.[tabPages.indexOf(key)];
  const ofColumn = key === 'sortProductListShow' && readRecord<ShareTexts>('column_share_setting');
  const sources = [shownColumn.value, tab, ofColumn, readRecord<ShareTexts>('share_setting')];
  const present = sources.filter((source): source is Partial<ShareTexts> => Boolean(source));
  const isComplete = (texts: Partial<ShareTexts>) =>
    Boolean(texts.share_title && texts.share_describe && texts.share_logo);
  return present.find(isComplete) ?? present[present.length - 1] ?? {};
}

/** The parameters without which these pages would show something else. */
const ownParameters: Record<string, string[] | undefined> = {
  sortProductListShow: ['id', 'fid', 'index'],
  store: ['id'],
  goodCommentList: ['goodId'],
  pubIndex: ['p'],
};

/** Pages that mean nothing to others lead to the home page instead. */
function shareLink(): string {
  const names = ownParameters[pageKey];
  const isShared = pageKey && shareSelfPage.some((fragment) => pageKey.includes(fragment));
  if (!isShared && (!names || pageKey === 'pubIndex')) return `${packDomain}index.html`;
  const query = (names ?? []).map((name) => `${name}=${$_GET[name] ?? ''}`).join('&');
  return location.href.replace(/[?#].*$/, '') + (query && `?${query}`);
}
