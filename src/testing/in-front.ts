/** As if the user had gone to another app, or come back. */
export function putInFront(isInFront: boolean) {
  Object.defineProperty(document, 'hidden', { configurable: true, value: !isInFront });
  document.dispatchEvent(new Event('visibilitychange'));
}
