import './trans-toast.css';
import { pop_init } from 'shell';

/** What was bought or sold, and what goes beyond what the member can buy or sell. */
const notices = [
  ['购买成功', '继续购买'],
  ['卖出成功', '继续卖出'],
  ['期权购买', '返回购买'],
  ['卖出期权', '返回卖出'],
] as const;

/** Tells how an order went. Its button, or its close mark, leads back to the form. */
export function transToast(message: string, index: 0 | 1 | 2 | 3 = 0): void {
  const [title, button] = notices[index];
  const notice = pop_init('transToast', false, undefined, title);
  notice.show(
    <div class="trans-toast">
      <h2>{title}</h2>
      <p>{message}</p>
      <button type="button" class="button wide" onClick={notice.hide}>
        {button}
      </button>
    </div>,
  );
}
