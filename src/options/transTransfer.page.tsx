/*
 * Lets the member transfer options to another account, beginning with the platform's own option.
 * The shared transfer screen does the work; this page gives it the wording, the remembered tab and
 * the way to choose another option.
 */
import { signal } from '@preact/signals';
import { phoneUser, ready, set_header, show, whenShown } from 'shell';
import { remembered } from '../ui/remembered';
import { chooseOption } from './choose-option';
import { platform } from './market';
import { OptionTransferTabs, optionTransfer } from './option-transfer';

const option = signal(platform);

const transfer = optionTransfer(option, {
  tab: remembered('tab', 0),
  phrases: {
    account: '到',
    whichAccount: '请输入会员账户',
    noAccount: '请输入划转账户',
    number: '划转数量',
    whichNumber: '请输入划转数量',
    noNumber: '请输入正确的期权值',
    tooMany: (held) => `转出的期权值不能大于剩余期权值，你剩余期权值为${held}`,
    send: '确认划转',
    tabs: ['划转', '转出', '转入'],
    noRecords: () => '暂无记录',
  },
});

ready(() => {
  set_header('transTransfer', '划转');
  if (!phoneUser.value) return;
  show(
    <div class="still-screen">
      <OptionTransferTabs of={transfer} choose={choose} />
    </div>,
  );
  transfer.refresh();
  whenShown(transfer.refresh);
});

async function choose(): Promise<void> {
  const chosen = await chooseOption(option.value);
  if (!chosen) return;
  // Set before the refresh, so that it runs with the new option. Choosing nothing leaves both
  // untouched.
  option.value = chosen;
  transfer.refresh();
}
