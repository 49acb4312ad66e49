/**
 * Steps that pages of other sites make, in a frame on a page or in a web view of their own. The phone cannot look
 * into such pages, but the browser tab counts their steps in its history; and as long as no page of ours has added
 * to it since, the tab can take them back.
 */
let counted = history.length;
/** Whose steps lie at the end of the tab's history. Those of nobody lead nowhere, and are passed over. */
let last: (object | undefined)[] = [];
let landed: (() => void) | undefined;

/** A page of ours has added to the tab's history, and so has cut off the way back to what lies before. */
export function noteOwnStep(): void {
  counted = history.length;
  last = [];
}

/** What the tab's history has more than is known of comes from frames in the web view that is used now. */
export function countFramedSteps(owner: object): void {
  while (counted < history.length) {
    last.push(owner);
    counted += 1;
  }
}

/** The page that held the frames has gone, and their steps with it. */
export function forgetFramedSteps(owner: object): void {
  last = last.map((other) => (other === owner ? undefined : other));
}

/** How many steps can be taken back in frames of this web view. */
export function framedSteps(owner: object): number {
  const end = last.findLastIndex((other) => other && other !== owner);
  return last.slice(end + 1).filter(Boolean).length;
}

export async function takeBackFramedSteps(owner: object, steps: number): Promise<void> {
  if (landed) return;
  let start = last.length;
  for (let left = steps; left > 0; left -= 1) start = last.lastIndexOf(owner, start - 1);
  history.go(start - last.length);
  last.length = start;
  await new Promise<void>((resolve) => {
    landed = resolve;
    // A step within one document loads nothing.
    setTimeout(resolve, 1000);
  });
  landed = undefined;
  // The steps ahead would hide the next one in the count, so an entry of the phone's own takes their place.
  history.pushState(history.state, '');
  last.push(undefined);
  counted = history.length;
}

/** A frame has loaded a page, be it new or one that was returned to. */
export function noteFramedPage(): void {
  landed?.();
}
