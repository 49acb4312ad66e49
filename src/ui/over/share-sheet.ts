import { share_state, shares, toast } from 'shell';
import { type ShareMessage, type ShareService, withRuntime } from '../../platform/runtime';

export interface SharedLink extends Omit<ShareMessage, 'to'> {
  /** What follows once it was shared with a friend (1) or with all followers (2). Else the member has his reward. */
  shared?: (i: 1 | 2) => void;
}

interface Choice {
  text: string;
  choose(): void;
}

/** Inside the app: lets the member share with WeChat, or choose what else the page offers. */
export function openShareSheet(message: SharedLink, ...others: Choice[]): void {
  const choices: Choice[] = [
    { text: '发送给微信好友', choose: () => shareAction(1, 'weixin', message) },
    { text: '分享到微信朋友圈', choose: () => shareAction(2, 'weixin', message) },
    ...others,
  ];
  const texts = choices.map(({ text }) => text);
  withRuntime(async ({ dialogs }) => {
    const button = await dialogs.actionSheet('', '取消', texts);
    choices[button - 1]?.choose();
  });
}

/** Shares with a friend (1) or with everybody who follows the member (2). */
export async function shareAction(i: 1 | 2, id: ShareService['id'], message: SharedLink): Promise<void> {
  const service = shares.value[id];
  if (!service) return toast('无效的分享服务！', 1000);
  try {
    await service.authorise();
  } catch {
    return toast('认证授权失败', 1000);
  }
  await shareMessage(i, service, message);
}

async function shareMessage(
  i: 1 | 2,
  service: ShareService,
  { shared = share_state, ...message }: SharedLink,
): Promise<void> {
  try {
    await service.send({ ...message, to: i === 1 ? 'friend' : 'timeline' });
  } catch {
    return toast('分享失败!', 1000);
  }
  toast('分享成功!', 1000);
  shared(i);
}
