/** Calls `act` once the browser is idle. Some phones can't tell when that is; there it is called after 50 ms. */
export function whenIdle(act: () => void) {
  if (window.requestIdleCallback) window.requestIdleCallback(act);
  else setTimeout(act, 50);
}
