import { type Answers, refuse } from '../../answer';
import type { Mall, Member } from '../../mall';

export const answers: Answers = {
  /** Star and phone come along, but nobody changes them here. Texts stay escaped, as the page sends them. */
  'phone/password/update_portrait'({ mall, params, member }) {
    const own = member();
    const { user_name = '', user_sex = '', user_birthday = '', user_head = '', user_referee = '' } = params;
    if (!user_name.trim()) refuse('请输入您的姓名');
    if (Number(user_birthday) > Date.now()) refuse('生日不能晚于今天');
    if (user_referee !== own.user_referee) changeReferee(mall, own, user_referee);
    Object.assign(own, {
      user_name: user_name.trim(),
      user_sex: Number(user_sex),
      user_birthday: Number(user_birthday),
      user_head,
    });
  },
};

/** Only who has just come may still say who has brought him. */
function changeReferee(mall: Mall, own: Member, account: string): void {
  const referee = [...mall.members.values()].find(({ user_account }) => user_account === account);
  if (own.star !== 1) refuse('服务顾问不能修改');
  if (!referee || referee === own) refuse('服务顾问不存在，请核对邀请码');
  own.user_referee = account;
}
