/*
 * Hands takeOver a lookup of the member in the address, or undefined if none is named or he is the
 * one signed in.
 */
import { $_GET, askRecord, phoneUser, ready } from 'shell';
import { takeOver } from '../account/take-over';

ready(() => {
  const id = Number($_GET.userid);
  const isHere = !id || id === phoneUser.value?.user_id;
  takeOver(isHere ? undefined : () => askRecord('productshow/find_user_byid', { id, login_user_id: id }));
});
