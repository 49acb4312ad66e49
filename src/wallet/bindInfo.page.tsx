/*
 * Lists the ways of payout that the settings allow, and a tap on one opens the binding page with
 * its id as the type. The settings are asked for at the start and again through whenShown; until
 * they hold an answer, Awaited stands in place of the list.
 */
import '../ui/lists/menu-rows.css';
import { goTo, ready, set_header, show, whenShown } from 'shell';
import { BrandMark } from '../ui/payment/brand-mark';
import { Awaited, needed } from '../ui/waiting/needed';
import { find_cashSetting } from './payout';

const settings = needed(find_cashSetting);

ready(() => {
  set_header('bindInfo', '提现信息绑定');
  show(<Kinds />);
  settings.ask();
});
whenShown(settings.ask);

/**
 * The rows keep this order, whatever the order in the settings.
 */
const kinds = [
  ['3', '支付宝'],
  ['2', '微信'],
  ['1', '银行卡'],
] as const;

function Kinds() {
  const allowed = settings.answer.value?.kinds;
  if (!allowed) return <Awaited of={settings} />;
  return (
    <ul class="menu-rows">
      {kinds
        .filter(([kind]) => allowed.includes(kind))
        .map(([kind, name]) => (
          <li key={kind}>
            <button type="button" class="go" onClick={() => goTo(`binding?type=${kind}`)}>
              <BrandMark name={name} />
              <span class="name">{name}</span>
            </button>
          </li>
        ))}
    </ul>
  );
}
