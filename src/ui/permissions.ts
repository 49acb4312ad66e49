import { askSome, phoneUser } from 'shell';
import type { Permission } from './rights';

/** Asks what the member's level allows: see `rightsOf` and `permittedWays`. */
export const findPermissions = (): Promise<Permission[]> =>
  askSome('common/find_star_user_permission', { star_id: phoneUser.value?.user_star });
