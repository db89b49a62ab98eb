/** Calls `act` once the browser is idle. In browsers without `requestIdleCallback()`, calls it after 50 ms. */
export function whenIdle(act: () => void) {
  if (window.requestIdleCallback) window.requestIdleCallback(act);
  else setTimeout(act, 50);
}
