/** Milliseconds to hold a pin before it can be dragged. A thumb that scrolls the page touches it for less. */
const HOLD_MS = 250;
/** Movements of fewer pixels don't count as a drag: even a resting finger trembles. */
const MIN_DRAG_PX = 10;

export const MOVABLE_PIN = '.leaflet-marker-draggable';

/** If pins overlap, passes a touch to the one nearest to the finger. */
function redirectTouches(map: HTMLElement, destroyed: AbortSignal) {
  const passToNearest = (event: MouseEvent | TouchEvent) => {
    const touched = (event.target as Element).closest(MOVABLE_PIN);
    const [{ clientX, clientY }, second] = 'touches' in event ? event.touches : [event];
    if (!touched || second || !event.isTrusted) return;
    const distanceTo = (pin: Element) => {
      const { x, y, width, height } = pin.querySelector('img')!.getBoundingClientRect();
      return Math.hypot(x + width / 2 - clientX, y + height / 2 - clientY);
    };
    const [nearest] = [...map.querySelectorAll(MOVABLE_PIN)].toSorted(
      (a, b) => distanceTo(a) - distanceTo(b),
    );
    if (nearest === touched) return;
    event.stopImmediatePropagation();
    const EventType = event.constructor as new (type: string, init: Event) => Event;
    nearest.dispatchEvent(new EventType(event.type, event));
  };
  for (const type of ['touchstart', 'mousedown'] as const)
    map.addEventListener(type, passToNearest, { capture: true, signal: destroyed });
}

/**
 * Decides whether a drag on a map moves the map, a pin or the page. If the page can scroll:
 * - On a small map, a drag up or down scrolls the page.
 * - A pin moves only after the user has held it for a moment.
 */
export function handleDrags(map: HTMLElement, destroyed: AbortSignal) {
  redirectTouches(map, destroyed);
  const page = map.closest('ion-content');
  if (!page) return;
  let scroller: HTMLElement | undefined;
  page.getScrollElement?.().then((it) => (scroller = it));
  let start: Touch | undefined;
  let startedAt = 0;
  let pin: Element | null = null;
  let holdTimer: ReturnType<typeof setTimeout> | undefined;
  let scrollsPage = false;

  const isSmall = () => map.offsetHeight < page.offsetHeight / 2;
  const sizeObserver = new ResizeObserver(() => (map.style.touchAction = isSmall() ? 'pan-y' : ''));
  sizeObserver.observe(map);
  destroyed.addEventListener('abort', () => sizeObserver.disconnect());

  const listen = (
    type: 'touchstart' | 'touchmove' | 'touchend' | 'touchcancel',
    act: (it: TouchEvent) => void,
  ) => map.addEventListener(type, act, { capture: true, passive: type !== 'touchmove', signal: destroyed });
  const release = () => {
    clearTimeout(holdTimer);
    pin?.classList.remove('held');
  };
  listen('touchstart', ({ touches, target, timeStamp }) => {
    release();
    const canScroll = !!scroller && scroller.scrollHeight > scroller.clientHeight;
    pin = (target as Element).closest(MOVABLE_PIN);
    start = canScroll && (pin || isSmall()) && touches.length === 1 ? touches[0] : undefined;
    scrollsPage = false;
    startedAt = timeStamp;
    if (start && pin) holdTimer = setTimeout(() => pin?.classList.add('held'), HOLD_MS);
  });
  listen('touchmove', (event) => {
    const [{ clientX, clientY }] = event.touches;
    const isHeld = !!pin && event.timeStamp - startedAt >= HOLD_MS;
    if (start && !isHeld) {
      const [right, down] = [clientX - start.clientX, clientY - start.clientY].map(Math.abs);
      if (pin && Math.hypot(right, down) < MIN_DRAG_PX) return event.stopPropagation();
      scrollsPage = !!pin || down > right;
      release();
    }
    start = undefined;
    if (scrollsPage) event.stopPropagation();
    else if (pin) event.preventDefault();
  });
  listen('touchend', release);
  listen('touchcancel', release);
  // Holding a pin would open the browser's menu for pictures.
  map.addEventListener(
    'contextmenu',
    (event) => (event.target as Element).closest(MOVABLE_PIN) && event.preventDefault(),
    {
      signal: destroyed,
    },
  );
}
