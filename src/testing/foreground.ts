/** Simulates that the user switches to another app, or comes back. */
export function setForeground(isInFront: boolean) {
  Object.defineProperty(document, 'hidden', { configurable: true, value: !isInFront });
  document.dispatchEvent(new Event('visibilitychange'));
}
