const steps: (() => void)[] = [];
let hasBegun = false;

/** Called by a page with what it does once its document is there. */
export function ready(step: () => void): void {
  if (hasBegun) step();
  else steps.push(step);
}

/** Runs the steps, and whatever comes later at once. */
export function takeSteps(): void {
  hasBegun = true;
  for (const step of steps) step();
}

/** Whether the page has steps beside the shell's own: the generic page may be asked for a screen that isn't there. */
export const hasLogic = () => steps.length > 1;
