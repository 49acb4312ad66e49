/*
 * Passes takeOver a lookup of the account that the address names, or undefined if it names none or
 * the one signed in.
 */
import { $_GET, askRecord, decoded, phoneUser, ready } from 'shell';
import { takeOver } from '../account/take-over';

ready(() => {
  const userAccount = decoded($_GET.userAccount);
  const isHere = !userAccount || userAccount === phoneUser.value?.user_account;
  takeOver(isHere ? undefined : () => askRecord('productshow/find_user_byUserAccount', { userAccount }));
});
