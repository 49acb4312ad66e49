import { $_GET, ask, goTo, isOldSession, leaveSession } from 'shell';
import { oneAtATime } from '../../ui/one-at-a-time';
import { confirm } from '../../ui/over/dialog';

/** Ends the session, once the member has confirmed it, and leads to the login page. */
export const logOut = oneAtATime(async () => {
  if (!(await confirm('确定退出登录吗?'))) return;
  await ask('phone/user/login_out').catch((reason) => {
    // Where the session has ended by itself, he has what he wants.
    if (!isOldSession(reason)) throw reason;
  });
  leaveSession();
  goTo($_GET.alliance ? 'login?alliance=1' : 'login', 'replace');
});
