/** Simulates that the user switches to another app, or comes back. */
export function putInFront(isInFront: boolean) {
  Object.defineProperty(document, 'hidden', { configurable: true, value: !isInFront });
  document.dispatchEvent(new Event('visibilitychange'));
}
