import { withRuntime } from '../platform/runtime';

/** Has the member centre draw itself anew. It shows the member and what he keeps, and stays alive in the app. */
export function refreshMemberCentre(): void {
  withRuntime(async ({ views }) => (await views.find('personal'))?.run('personal.init'));
}
