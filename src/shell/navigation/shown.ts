import { signal } from '@preact/signals';
import { withRuntime } from '../../platform/runtime';

/** Whether somebody has opened this page, and not loaded it again or come back to it. Old phones tell it only so. */
export const isAfresh = performance.navigation.type === PerformanceNavigation.TYPE_NAVIGATE;

const returns: (() => void)[] = [];
const tellReturn = () => {
  for (const act of returns) act();
};
window.addEventListener('pageshow', ({ persisted }) => persisted && tellReturn());
withRuntime((runtime) =>
  runtime.onShow(async () => {
    // The web view may have come to the front for another page, which is still on its way into it.
    if (withoutFragment(await runtime.views.own.address()) === withoutFragment(location.href)) tellReturn();
  }),
);
const withoutFragment = (address: string) => address.replace(/#.*/, '');

/** Calls `act` whenever somebody comes back to this page: in the app, or from a browser's memory. */
export function whenShown(act: () => void): void {
  returns.push(act);
}

/**
 * Whether another page is on its way. What a tap does once must not be done again meanwhile. It ends when somebody
 * comes back to this page, or when the other one has not come in time.
 */
export const isLeaving = signal(false);
const patience = 15_000;
let timer: ReturnType<typeof setTimeout> | undefined;

/** Whether another page lies over this one, which in the app lives on under it, or is on its way. */
export const isBelow = signal(false);

/** Whether what is on its way lies behind this page. One more step back would lead past it. */
let isReturning = false;

export function depart(): void {
  isLeaving.value = true;
  isBelow.value = true;
  isReturning = false;
  clearTimeout(timer);
  timer = setTimeout(stay, patience);
}

/** Takes a step back, unless the page is on its way back already. */
export function turnBack(step: () => void): void {
  if (isReturning) return;
  depart();
  step();
  isReturning = true;
}

function stay(): void {
  clearTimeout(timer);
  isLeaving.value = false;
  isReturning = false;
}

whenShown(() => {
  isBelow.value = false;
  stay();
});

// A press on the phone's own button counts. "beforeunload" tells of it as well, but also of calls and downloads, after
// which the page is still there.
window.navigation?.addEventListener('navigate', ({ navigationType, destination }) => {
  const here = window.navigation?.currentEntry?.index ?? 0;
  const isBack = navigationType === 'traverse' && !destination.sameDocument && destination.index < here;
  if (isBack) turnBack(() => undefined);
});

// Older browsers tell only that the page is about to go. Unless a link was tapped, which may be a call, that is a press on
// the phone's own button.
if (!window.navigation) {
  let tapped = Number.NEGATIVE_INFINITY;
  document.addEventListener(
    'click',
    ({ target, timeStamp }) => {
      if (target instanceof Element && target.closest('a')) tapped = timeStamp;
    },
    true,
  );
  window.addEventListener('beforeunload', ({ timeStamp }) => {
    if (!isLeaving.value && timeStamp - tapped > 1000) turnBack(() => undefined);
  });
}
