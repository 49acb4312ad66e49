/*
 * Puts the service's WeChat account in a button; a click copies the account, and a toast says
 * whether the copying worked.
 */
import './we-chat-hint.css';
import { serviceWeChat, toast } from 'shell';
import { copyText } from './copy-text';

async function copyWeChat(): Promise<void> {
  toast((await copyText(serviceWeChat)) ? '微信号复制成功!' : '浏览器不支持自动复制', 1500);
}

/** Where else somebody gets an answer. */
export const WeChatHint = () => (
  <button type="button" class="we-chat-hint" title="点击复制" onClick={copyWeChat}>
    如果客服没有及时回复, 可以加微信: <b>{serviceWeChat}</b>咨询哦
  </button>
);
