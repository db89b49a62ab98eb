let region: HTMLElement | undefined;

/** Has screen readers read out a change that other users see on the screen, such as an empty list. */
export function announce(text: string) {
  if (!region) {
    const host = document.createElement('div');
    host.className = 'app-unseen';
    region = document.createElement('p');
    region.role = 'status';
    // The text is often on the screen, too. The closed shadow root hides this copy from whatever searches the page,
    // such as the tests.
    host.attachShadow({ mode: 'closed' }).append(region);
    document.body.append(host);
  }
  region.textContent = '';
  // Screen readers only read changes. Emptying the text first makes them read a repeated one again.
  setTimeout(() => (region!.textContent = text), 100);
}
