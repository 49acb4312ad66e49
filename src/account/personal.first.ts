/*
 * Puts two questions through `askFirst` with the ids of the stored member, unless `isOurs()` is
 * false.
 */
import { askFirst, isOurs } from '../shell/loader/first';
import { stored } from '../shell/storage';

const member = isOurs() ? stored.record('phoneUser') : null;
if (member) {
  askFirst('phone/password/find_user_byid', { id: member.user_id, unixtime: Date.now(), is_zr_money: 1 });
  askFirst('common/find_star_user_permission', { star_id: member.user_star });
}
