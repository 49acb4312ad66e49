import '../ui/lists/menu-rows.css';
import '../ui/payment/brand-mark.css';
import { goTo, ready, set_header, show, whenShown } from 'shell';
import { Awaited, Missing, needed } from '../ui/waiting/needed';
import { find_cashSetting } from './payout';

const settings = needed(find_cashSetting);

ready(() => {
  set_header('bindInfo', '提现信息绑定');
  show(<Kinds />);
  settings.ask();
});
whenShown(settings.ask);

const kinds = [
  ['3', '支付宝', 'alipay'],
  ['2', '微信', 'wxpay'],
  ['1', '银行卡', 'bank'],
] as const;

function Kinds() {
  const allowed = settings.answer.value?.kinds;
  if (!allowed) return settings.isMissing.value ? <Missing /> : <Awaited />;
  return (
    <ul class="menu-rows payout-kinds">
      {kinds
        .filter(([kind]) => allowed.includes(kind))
        .map(([kind, name, brand]) => (
          <li key={kind}>
            <button type="button" class="go" onClick={() => goTo(`binding?type=${kind}`)}>
              <i class={`brand-mark ${brand}`} aria-hidden="true">
                {name[0]}
              </i>
              {name}
            </button>
          </li>
        ))}
    </ul>
  );
}
