import { useLayoutEffect } from 'preact/hooks';
import { cover } from 'shell';

/** Drawn once for each step that lies behind: the phone's back button takes them back, one after the other. */
export function StepBehind({ back }: { back: () => void }) {
  // A slow phone paints the step only later than it is drawn, and somebody may press the button by then.
  useLayoutEffect(() => cover(back).release, []);
  return null;
}
