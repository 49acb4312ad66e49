const steps: (() => void)[] = [];
let hasBegun = false;

/** Called by a page with what it does once its document is there. */
export function ready(step: () => void): void {
  if (hasBegun) step();
  else steps.push(step);
}

/** Runs the steps, and whatever comes later at once. Returns how many there have been. */
export function takeSteps(): number {
  hasBegun = true;
  for (const step of steps) step();
  return steps.length;
}
