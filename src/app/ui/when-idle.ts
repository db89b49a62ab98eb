/** As soon as nothing more urgent is to be done. Some phones can't tell. */
export function whenIdle(act: () => void) {
  if (window.requestIdleCallback) window.requestIdleCallback(act);
  else setTimeout(act, 50);
}
