import { signal } from '@preact/signals';
import type { WeChatPage, WeChatShare } from '../../platform/wechat';
import { readPage } from '../addresses/addresses';
import { ownRow, pageKey } from '../addresses/page-address';
import { $_GET } from '../environment';
import { wx_setting } from '../member/session';
import { replaceable } from '../replaceable';
import type { ShareTexts } from '../server/records';
import { ignoreRefusal, isRefused } from '../server/refusal';
import { packDomain } from '../settings';
import { passing, stored } from '../storage';
import { share_state } from './share-reward';
import { weChat } from './wechat-page';

/** How the mall counts shares: to a friend, to everybody who follows the member, to QQ. */
export type ShareType = 1 | 2 | 3;

/** The column that is in front, kept up to date by pages with column tabs. Its texts go with what is shared there. */
export const shownColumn = signal<Partial<ShareTexts> | undefined>(undefined);
/** Parameters of the shared link that are others than this page's own, since the visitor has turned to another tab. */
export const sharedQuery = signal<Record<string, string | number>>({});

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
 * read when the signature has come, so that of two calls the later texts count. Who cannot share can still shop: what
 * fails here fails in silence, but a page may want to say that the mall has `refused` the signature.
 */
export async function offerWeChatShare(
  message: () => WeChatShare,
  shared: (type: ShareType) => void = share_state,
  refused?: () => void,
): Promise<void> {
  let page: WeChatPage;
  try {
    page = await weChat();
  } catch (reason) {
    if (isRefused(reason)) refused?.();
    return;
  }
  page.offerShare(message(), (to) => shared(shareTypes[to]));
}

/** Adds who shares, so that a newcomer is counted for him: the member, or for a guest whoever brought him here. */
export function withReferee(link: string): string {
  const account = stored.record('phoneUser')?.user_account;
  const carried = $_GET.user_referee === 'undefined' ? '' : $_GET.user_referee;
  const referee = account ? encodeURIComponent(account) : carried;
  return referee ? `${link}${link.includes('?') ? '&' : '?'}user_referee=${referee}` : link;
}

/** The texts of the column or tab that is shown, where the operator has written them all; else the mall's usual ones. */
function shareTexts(): Partial<ShareTexts> {
  const key = pageKey || 'index';
  const tab = passing.list('footerData')?.find(({ column_url }) => readPage(column_url)?.key === key);
  const ofColumn = key === 'sortProductListShow' && stored.record('column_share_setting');
  const sources = [shownColumn.value, tab, ofColumn, stored.record('share_setting')];
  const present = sources.filter((source): source is Partial<ShareTexts> => Boolean(source));
  const isComplete = (texts: Partial<ShareTexts>) =>
    Boolean(texts.share_title && texts.share_describe && texts.share_logo);
  return present.find(isComplete) ?? present[present.length - 1] ?? {};
}

/** Pages that mean nothing to others lead to the home page instead. */
function shareLink(): string {
  const { shareSelfPage } = ownRow;
  if (!shareSelfPage) return `${packDomain}index.html`;
  const names = pageKey === 'pubIndex' ? ['p', ...shareSelfPage] : shareSelfPage;
  const values = { ...$_GET, ...sharedQuery.value };
  const query = names.map((name) => `${name}=${values[name] ?? ''}`).join('&');
  return location.href.replace(/[?#].*$/, '') + (query && `?${query}`);
}
