import { ask, baseUrl, openPage, packDomain, paySourceMall, stored, weChatAuthorisation } from 'shell';

/** The number under which WeChat knows the operator's account. */
export async function findAppId(): Promise<string> {
  const { app_id } = await ask<{ app_id: string }>('wechat/get_wechat_setting');
  stored.set('appid', app_id);
  return app_id;
}

/**
 * Leaves for WeChat, which tells whether the visitor follows the operator's account. The answer comes with the address of
 * the way back to `page`.
 */
export function askWeChat(appid: string, page: string, how?: 'replace'): void {
  const back = new URLSearchParams({ toUrl: packDomain + page, pay_source_mall: String(paySourceMall) });
  const question = new URLSearchParams({
    appid,
    redirect_uri: `${baseUrl}wxpay/wxbind1.shtml?${back}`,
    response_type: 'code',
    scope: 'snsapi_userinfo',
    state: '1',
  });
  openPage(`${weChatAuthorisation}?${question}#wechat_redirect`, how);
}
