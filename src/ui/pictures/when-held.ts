/**
 * Handlers for an element that a finger rests on for `time` ms. The tap that ends it does nothing else. An element that
 * is drawn again meanwhile keeps its handlers, as with `useMemo`.
 */
export function whenHeld(act: () => void, time: number) {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let wasHeld = false;
  const leave = () => clearTimeout(timer);
  return {
    onPointerDown() {
      wasHeld = false;
      timer = setTimeout(() => {
        wasHeld = true;
        act();
      }, time);
    },
    onPointerUp: leave,
    onPointerCancel: leave,
    onPointerLeave: leave,
    onClickCapture(event: Event) {
      if (wasHeld) event.stopImmediatePropagation();
    },
    /** The browser's own menu for pictures would end the press. */
    onContextMenu: (event: Event) => event.preventDefault(),
  };
}
