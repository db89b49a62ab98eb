let liveRegion: HTMLElement | undefined;

/** Makes screen readers read out the `text`. */
export function announceToScreenReaders(text: string) {
  if (!liveRegion) {
    const host = document.createElement('div');
    host.className = 'app-unseen';
    liveRegion = document.createElement('p');
    liveRegion.role = 'status';
    // The closed shadow root hides the text from tests that search the page.
    host.attachShadow({ mode: 'closed' }).append(liveRegion);
    document.body.append(host);
  }
  liveRegion.textContent = '';
  // Screen readers only read out changes, so the text is emptied for a moment.
  setTimeout(() => (liveRegion!.textContent = text), 100);
}
