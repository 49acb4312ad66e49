import '../ui/menu-rows.css';
import { getUserInfo, ready, set_header, show, toPage, unlessSilent } from 'shell';

ready(() => {
  set_header('modifyPsw_list', '修改密码');
  show(<Choices />);
  getUserInfo().catch(unlessSilent);
});

const Choices = () => (
  <ul class="menu-rows">
    <li>
      <button type="button" onClick={() => toPage('', '', 'modifyPsw?type=loginpwd')}>
        修改登录密码
      </button>
    </li>
    <li>
      <button type="button" onClick={() => toPage('', '', 'modifyPsw?type=secpwd')}>
        修改二级密码
      </button>
    </li>
  </ul>
);
