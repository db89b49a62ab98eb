/**
 * On a small map in a long page, a finger that goes up or down scrolls the page. One that starts sideways moves
 * the map, wherever it goes then; so do two, and a finger on a pin that can be moved.
 */
export function shareDrags(map: HTMLElement, gone: AbortSignal) {
  const page = map.closest('ion-content');
  if (!page) return;
  let scroller: HTMLElement | undefined;
  page.getScrollElement?.().then((it) => (scroller = it));
  let start: Touch | undefined;
  let isPages = false;

  // One that takes more of the screen is what the user works on.
  const isSmall = () => map.offsetHeight < page.offsetHeight / 2;
  const resized = new ResizeObserver(() => (map.style.touchAction = isSmall() ? 'pan-y' : ''));
  resized.observe(map);
  gone.addEventListener('abort', () => resized.disconnect());

  const hear = (type: 'touchstart' | 'touchmove', act: (event: TouchEvent) => void) =>
    map.addEventListener(type, act, { capture: true, passive: true, signal: gone });
  hear('touchstart', ({ touches, target }) => {
    const isLong = !!scroller && scroller.scrollHeight > scroller.clientHeight;
    const isPin = (target as Element).closest('.leaflet-marker-draggable');
    start = isSmall() && isLong && !isPin && touches.length === 1 ? touches[0] : undefined;
    isPages = false;
  });
  hear('touchmove', (event) => {
    const [{ clientX, clientY }] = event.touches;
    if (start) isPages = Math.abs(clientY - start.clientY) > Math.abs(clientX - start.clientX);
    start = undefined;
    if (isPages) event.stopPropagation();
  });
}
