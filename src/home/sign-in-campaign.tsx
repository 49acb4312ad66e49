/*
 * Opens the campaign's sign-in panel and sends the sign-in. The two signals outlast a pop-up, so
 * `openCampaign` fills them from the store before it shows `Panel`. `sign` then changes them,
 * which redraws the open panel, and writes the result back to the store for the next opening.
 */
import { signal } from '@preact/signals';
import { ask, goTo, pop_init, type SignPanel, stored } from 'shell';
import { rebate } from '../ui/balances/red-packets';
import { campaignNews } from '../ui/daily-sign-in';
import { sendOnce } from '../ui/outcome';
import { dayKey } from '../ui/today';

const hasSigned = signal(false);
const info = signal('');

export async function openCampaign(isDue: boolean, close: () => void): Promise<void> {
  const panel = await ask<SignPanel | null>('common/find_sign');
  if (Number(panel?.is_sign) !== 1 || !panel) return;
  // Once the panel is no longer due, only the red packets are asked for.
  if (!isDue) return rebate.getOne();
  hasSigned.value = /^true$/i.test(stored.text('signIn_state') ?? '');
  info.value = stored.text('signIninfo') ?? '';
  pop_init('daily', 0, close, '每日签到').show(<Panel panel={panel} opened={Date.now()} close={close} />);
}

async function sign(): Promise<void> {
  if (hasSigned.value) return;
  // Set before the request, so that a second tap returns above; a failure takes it back and the
  // button works again.
  hasSigned.value = true;
  let granted: number | string;
  try {
    granted = await sendOnce<number | string>('phone/user/sign', {}, { wish: dayKey(), canRepeat: true });
  } catch (reason) {
    hasSigned.value = false;
    throw reason;
  }
  stored.set('signIn_state', 'true');
  stored.set('signIninfo', '今天您已经签到过，请明天再来!');
  info.value = campaignNews(granted);
  // From then on `isDue` comes out false for the rest of the day, even if the panel was never
  // closed.
  setTimeout(() => stored.set('signIn_show_state', 'false'), 5000);
}

function Panel({ panel, opened, close }: { panel: SignPanel; opened: number; close: () => void }) {
  // The operator changes these pictures without changing their addresses.
  const fresh = (picture = '') => `${picture}?${opened}`;
  const { ismidurl, midurl, midpic, mid_start_time: start, mid_end_time: end } = panel;
  // Two zero or empty times mean no limit. Otherwise the moment of opening must lie strictly
  // between them.
  const isOpen = (!Number(start) && !Number(end)) || (start < opened && opened < end);
  const follow = () => {
    close();
    goTo(midurl);
  };
  return (
    <div class="campaign" style={panel.sign_style}>
      <button type="button" aria-label="签到" onClick={sign}>
        <img src={fresh(hasSigned.value ? panel.signbg_back : panel.signbg_front)} alt="" />
      </button>
      <p role="status">{info}</p>
      {hasSigned.value && Number(ismidurl) === 1 && isOpen && (
        <button type="button" aria-label="查看活动" onClick={follow}>
          <img src={fresh(midpic)} alt="" />
        </button>
      )}
    </div>
  );
}
