/**
 * What keeps a new password, typed twice, from being taken. Blanks around a password are cut off before it is tested
 * or sent, on every screen, so that whoever sets one can sign in with it.
 */
export function passwordFault(password: string, again: string): 'differ' | 'short' | 'long' | undefined {
  if (password !== again) return 'differ';
  if (password.length < 6) return 'short';
  if (password.length > 25) return 'long';
  return undefined;
}
