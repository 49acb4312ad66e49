import { $_GET, back, endDetour, goTo, openForm, openPage, wantedPage } from 'shell';

/** What the forms tell one another: the page that the guest came for, and who has brought him. */
const passedOn = ['redirect', 'alliance', 'user_referee'];

/** Opens another of the forms through which a guest becomes a member, or gets his password back. */
export function toForm(key: 'login' | 'register' | 'forgetPsw', how?: 'replace'): void {
  const known = passedOn.filter((name) => $_GET[name] && $_GET[name] !== 'undefined');
  const query = known.map((name) => `${name}=${$_GET[name]}`).join('&');
  openForm(`${key}.html${query && `?${query}`}`, how);
}

/** Leads from another form to the login page, which most guests have come from. */
export function toLoginForm(): void {
  if (/\/login\.html(\?|$)/.test(document.referrer)) back();
  else toForm('login', 'replace');
}

/** Leads a new member back to the page that he came from, or on to the one that he came for, or else to `home`. */
export function goOn(home: string): void {
  endDetour(() => {
    const wanted = wantedPage();
    if (wanted) openPage(wanted, 'replace');
    else goTo(home, 'replace');
  });
}
