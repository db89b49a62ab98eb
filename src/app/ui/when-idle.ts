/** Calls `act` as soon as the browser has nothing more urgent to do. */
export function whenIdle(act: () => void) {
  if (window.requestIdleCallback) window.requestIdleCallback(act);
  else setTimeout(act, 50);
}
