/*
 * Shows a menu of two rows that lead to the same page, `modifyPsw`. Only the `type` in the
 * address, loginpwd or secpwd, tells that page which password is meant.
 */
import '../ui/lists/menu-rows.css';
import { getUserInfo, goTo, ready, set_header, show, unlessSilent } from 'shell';

ready(() => {
  set_header('modifyPsw_list', '修改密码');
  show(<Choices />);
  getUserInfo().catch(unlessSilent);
});

const Choices = () => (
  <ul class="menu-rows">
    <li>
      <button type="button" class="go" onClick={() => goTo('modifyPsw?type=loginpwd')}>
        <span class="name">修改登录密码</span>
      </button>
    </li>
    <li>
      <button type="button" class="go" onClick={() => goTo('modifyPsw?type=secpwd')}>
        <span class="name">修改二级密码</span>
      </button>
    </li>
  </ul>
);
