/** The member to whom developers tie their WeChat. He exists in the development mall only, and so do his secrets. */
export const testAccount = {
  user_account: '13600010008',
  user_password: '202718',
  sms_code: '202718',
};
