let region: HTMLElement | undefined;

/** Makes screen readers say what has changed on the screen, such as that a list is empty now. */
export function announce(text: string) {
  if (!region) {
    const host = document.createElement('div');
    host.className = 'app-unseen';
    region = document.createElement('p');
    region.role = 'status';
    // The page often shows the same text. In a closed shadow root, tests that search the page don't find it twice.
    host.attachShadow({ mode: 'closed' }).append(region);
    document.body.append(host);
  }
  region.textContent = '';
  // Screen readers only read out changes. So the text is emptied first, in case the same one is announced again.
  setTimeout(() => (region!.textContent = text), 100);
}
