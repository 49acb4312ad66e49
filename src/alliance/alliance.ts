import {
  $_GET,
  offerWeChatShare,
  openPage,
  ownRow,
  pageTitle,
  phoneUser,
  ready,
  replaceable,
  setWeChatShare,
  stored,
  toast,
  withReferee,
} from 'shell';

/** What the pages of the merchant alliance do in a way of their own. Each of them imports it. */

pageTitle.value = '商家联盟';

/** What the share menus of WeChat send of this page. */
let shared = { title: '商家联盟', desc: '附近好店，到店就付', imgUrl: '' };

/** Shares this page with these texts from now on. Nobody is rewarded for it. */
export function shareAs(texts: typeof shared): void {
  shared = texts;
  setWeChatShare();
}

replaceable.setWeChatShare = () => {
  const message = () => {
    const imgUrl = shared.imgUrl || stored.record('share_setting')?.share_logo || '';
    return { ...shared, imgUrl, link: withReferee(sharedAddress()) };
  };
  offerWeChatShare(
    message,
    () => toast('分享成功', 500),
    () => toast('签名校验接口获取失败!', 1000),
  );
};

/** Whoever shares a page takes the place of whoever has brought him here. What only members see leads others home. */
function sharedAddress(): string {
  const address = new URL(ownRow.notLoginPage ? location.href : 'index.html', location.href);
  address.searchParams.delete('user_referee');
  address.hash = '';
  return address.href;
}

ready(() => {
  const { user_referee } = $_GET;
  if (!phoneUser.value && user_referee && user_referee !== 'undefined')
    stored.set('userReferee', user_referee);
});

/** Opens a page of the alliance, or of the mall, in this web view: all that belongs to the alliance stays in one. */
export function open(page: string, fields: Record<string, string | number> = {}, how?: 'replace'): void {
  const query = Object.entries(fields).map(([name, value]) => `${name}=${encodeURIComponent(value)}`);
  openPage(`${page}.html${query.length ? `?${query.join('&')}` : ''}`, how);
}

/** Opens a merchant at his first tab, whichever the shopper has looked at last. */
export function openMerchant(id: number): void {
  stored.remove('initialSlide');
  open('alliance/store', { id });
}
