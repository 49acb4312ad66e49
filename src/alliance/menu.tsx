/*
 * Draws the menu button of the head and its entries: scan, payment code, the mall's index and the
 * sign-up of merchants. One signal holds whether the menu is open, and the button, the area beside
 * it and the entries all change it. Scanning goes by the platform, while the payment code is
 * fetched for the member and shown in a pop-up. `ewm` is exported as well, so that the home page
 * can show the code without the menu.
 */
import './menu.css';
import { signal } from '@preact/signals';
import { useLayoutEffect } from 'preact/hooks';
import {
  allianceAdminDomain,
  asMember,
  cover,
  IsPC,
  isWxBrowser,
  openPage,
  operator,
  ownSite,
  phoneUser,
  send,
  toast,
} from 'shell';
import { oneAtATime } from '../ui/one-at-a-time';
import { showCode } from '../ui/over/code-pop-up';
import { followCode, scanCode } from '../ui/scan';
import { open } from './alliance';

/**
 * Kept outside the component, so it outlasts a redraw and even an unmount of `Menu`.
 */
const isOpen = signal(false);
const close = () => {
  isOpen.value = false;
};

/** WeChat has a scanner. Elsewhere a page of the mall looks through the phone's camera. */
const sweepcode = oneAtATime(async () => {
  // The desktop is ruled out first, as it gets neither the scanner nor the camera page.
  if (IsPC()) return toast('请用手机打开', 1000);
  if (!isWxBrowser()) return open('snap');
  const text = await scanCode();
  // A scan that yields no text ends here without a word.
  if (text) await followCode(text);
});

/** Whoever scans the member's code can pay him. */
export const ewm = () =>
  asMember({ name: 'ewm' }, () => {
    const { user_account = '', user_head = '' } = phoneUser.value ?? {};
    // Others open it, so it names the mall's site, also in the app on a test server.
    const url = `${ownSite}cash.html?phone=${encodeURIComponent(user_account)}`;
    // Handed over as a function, so `showCode` decides when to ask. Until there is an answer,
    // `PaymentCode` can be drawn without a code.
    const find = () => send<string>('phone/user/receivables_code', { url, userHead: user_head });
    return showCode('付款码', find, PaymentCode, () => {});
  });

/**
 * An undefined or empty code shows the waiting sign in place of the picture.
 */
const PaymentCode = (code?: string) => (
  <div class="code-card">
    <h2>付款码</h2>
    {code ? <img src={code} alt="付款码" /> : <i class="waiting" />}
    <p>出示给对方扫一扫，即可向我付款</p>
  </div>
);

/**
 * Each name is both the label and the list key, so no two entries may share one. The icon is the
 * path data of a 24 by 24 drawing.
 */
const entries: [name: string, icon: string, act: () => unknown][] = [
  [
    '扫一扫',
    'M4 8V5a1 1 0 0 1 1-1h3M16 4h3a1 1 0 0 1 1 1v3M20 16v3a1 1 0 0 1-1 1h-3M8 20H5a1 1 0 0 1-1-1v-3M4 12h16',
    sweepcode,
  ],
  ['付款码', 'M4 4h6v6H4zM14 4h6v6h-6zM4 14h6v6H4zM14 14h2v2h-2zM18 18h2v2h-2zM18 14h2M14 20v-2', ewm],
  [operator.mall, 'M6 8h12l1 12H5zM9 10V7a3 3 0 0 1 6 0v3', () => open('index')],
  [
    '商家入驻',
    'M4 10 5.500 5h13L20 10M5 10v9h14v-9M4 10h16M10 19v-5h4v5',
    () => openPage(`${allianceAdminDomain}index.html?p=register`),
  ],
];

/** The button at the right end of the head, and the menu that it opens. */
export function Menu() {
  // Opening calls `cover` with `close`, and the `release` returned here is the effect's cleanup.
  // Preact runs it when `isOpen` changes or the menu unmounts, so each cover is released once. A
  // closed menu has nothing to release.
  useLayoutEffect(() => (isOpen.value ? cover(close).release : undefined), [isOpen.value]);
  return (
    <div class="alliance-menu">
      <button
        type="button"
        aria-label="更多"
        aria-expanded={isOpen.value}
        onClick={() => {
          isOpen.value = !isOpen.value;
        }}
      >
        <svg class="line-icon" viewBox="0 0 24 24" aria-hidden="true">
          <circle cx="12" cy="12" r="9" />
          <path d="M12 8v8M8 12h8" />
        </svg>
      </button>
      {isOpen.value && (
        <>
          <button type="button" class="beside" tabIndex={-1} aria-hidden onClick={close} />
          <ul>
            {entries.map(([name, icon, act]) => (
              <li key={name}>
                <button
                  type="button"
                  onClick={() => {
                    // Closing comes first, so the menu does not stay open behind whatever the
                    // entry shows, such as a toast or the code.
                    close();
                    act();
                  }}
                >
                  <svg class="line-icon" viewBox="0 0 24 24" aria-hidden="true">
                    <path d={icon} />
                  </svg>
                  {name}
                </button>
              </li>
            ))}
          </ul>
        </>
      )}
    </div>
  );
}
