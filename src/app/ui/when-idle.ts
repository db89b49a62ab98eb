export function whenIdle(act: () => void) {
  if (window.requestIdleCallback) window.requestIdleCallback(act);
  else setTimeout(act, 50);
}
