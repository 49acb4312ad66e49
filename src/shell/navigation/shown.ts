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

export function depart(): void {
  isLeaving.value = true;
  clearTimeout(timer);
  timer = setTimeout(stay, patience);
}

function stay(): void {
  clearTimeout(timer);
  isLeaving.value = false;
}

whenShown(stay);
