/** A pin is held so long before it goes along: a thumb that scrolls the page touches it for less. */
const HOLD_MS = 250;
/** A finger that lies still trembles so far. */
const STILL_PX = 10;

/** A pin that can be moved. */
export const PIN = '.leaflet-marker-draggable';

/** Where pins lie closer together than a finger is wide, it takes the one whose picture is nearest. */
function takeNearest(map: HTMLElement, gone: AbortSignal) {
  const aim = (event: MouseEvent | TouchEvent) => {
    const touched = (event.target as Element).closest(PIN);
    const [{ clientX, clientY }, second] = 'touches' in event ? event.touches : [event];
    if (!touched || second || !event.isTrusted) return;
    const awayFrom = (pin: Element) => {
      const { x, y, width, height } = pin.querySelector('img')!.getBoundingClientRect();
      return Math.hypot(x + width / 2 - clientX, y + height / 2 - clientY);
    };
    const [nearest] = [...map.querySelectorAll(PIN)].toSorted((a, b) => awayFrom(a) - awayFrom(b));
    if (nearest === touched) return;
    event.stopImmediatePropagation();
    const Kind = event.constructor as new (type: string, like: Event) => Event;
    nearest.dispatchEvent(new Kind(event.type, event));
  };
  for (const type of ['touchstart', 'mousedown'] as const)
    map.addEventListener(type, aim, { capture: true, signal: gone });
}

/**
 * On a small map in a long page, a finger that goes up or down scrolls the page. One that starts sideways moves
 * the map, wherever it goes then; so do two. A pin that can be moved goes along with a finger that has held it.
 */
export function shareDrags(map: HTMLElement, gone: AbortSignal) {
  takeNearest(map, gone);
  const page = map.closest('ion-content');
  if (!page) return;
  let scroller: HTMLElement | undefined;
  page.getScrollElement?.().then((it) => (scroller = it));
  let start: Touch | undefined;
  let startedAt = 0;
  let pin: Element | null = null;
  let holding: ReturnType<typeof setTimeout> | undefined;
  let isPages = false;

  // One that takes more of the screen is what the user works on.
  const isSmall = () => map.offsetHeight < page.offsetHeight / 2;
  const resized = new ResizeObserver(() => (map.style.touchAction = isSmall() ? 'pan-y' : ''));
  resized.observe(map);
  gone.addEventListener('abort', () => resized.disconnect());

  const hear = (
    type: 'touchstart' | 'touchmove' | 'touchend' | 'touchcancel',
    act: (it: TouchEvent) => void,
  ) => map.addEventListener(type, act, { capture: true, passive: type !== 'touchmove', signal: gone });
  const letGo = () => {
    clearTimeout(holding);
    pin?.classList.remove('held');
  };
  hear('touchstart', ({ touches, target, timeStamp }) => {
    letGo();
    const isLong = !!scroller && scroller.scrollHeight > scroller.clientHeight;
    pin = (target as Element).closest(PIN);
    start = isLong && (pin || isSmall()) && touches.length === 1 ? touches[0] : undefined;
    isPages = false;
    startedAt = timeStamp;
    if (start && pin) holding = setTimeout(() => pin?.classList.add('held'), HOLD_MS);
  });
  hear('touchmove', (event) => {
    const [{ clientX, clientY }] = event.touches;
    const isHeld = !!pin && event.timeStamp - startedAt >= HOLD_MS;
    if (start && !isHeld) {
      const [right, down] = [clientX - start.clientX, clientY - start.clientY].map(Math.abs);
      if (pin && Math.hypot(right, down) < STILL_PX) return event.stopPropagation();
      isPages = !!pin || down > right;
      letGo();
    }
    start = undefined;
    if (isPages) event.stopPropagation();
    else if (pin) event.preventDefault();
  });
  hear('touchend', letGo);
  hear('touchcancel', letGo);
  // Held for long, its picture would be offered for saving.
  map.addEventListener(
    'contextmenu',
    (event) => (event.target as Element).closest(PIN) && event.preventDefault(),
    {
      signal: gone,
    },
  );
}
