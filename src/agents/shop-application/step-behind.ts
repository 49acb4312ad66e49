import { useEffect } from 'preact/hooks';
import { cover } from 'shell';

/** Drawn once for each step that lies behind: the phone's back button takes them back, one after the other. */
export function StepBehind({ back }: { back: () => void }) {
  useEffect(() => cover(back).release, []);
  return null;
}
