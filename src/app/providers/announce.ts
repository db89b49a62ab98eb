let region: HTMLElement | undefined;

/** Makes screen readers read out the `text`. */
export function announce(text: string) {
  if (!region) {
    const host = document.createElement('div');
    host.className = 'app-unseen';
    region = document.createElement('p');
    region.role = 'status';
    // The closed shadow root hides the text from tests that search the page.
    host.attachShadow({ mode: 'closed' }).append(region);
    document.body.append(host);
  }
  region.textContent = '';
  // Screen readers only read out changes, so the text is emptied for a moment.
  setTimeout(() => (region!.textContent = text), 100);
}
