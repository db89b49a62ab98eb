let region: HTMLElement | undefined;

/** Has a screen reader say what others see: that a list is empty, that a record is saved. */
export function announce(text: string) {
  if (!region) {
    const host = document.createElement('div');
    host.className = 'app-unseen';
    region = document.createElement('p');
    region.role = 'status';
    // The announced words stand on the screen already: nothing there finds them twice.
    host.attachShadow({ mode: 'closed' }).append(region);
    document.body.append(host);
  }
  region.textContent = '';
  // Only what changes is read.
  setTimeout(() => (region!.textContent = text), 100);
}
