/** After a tap has opened something, taps at the same spot are ignored for this many milliseconds. */
const DOUBLE_TAP_MS = 800;
/** Milliseconds to ignore taps in a list of options that has just opened. */
const OPTIONS_DELAY_MS = 450;
/** Milliseconds that an element must have been visible before a tap on it counts. */
const MIN_VISIBLE_MS = 400;
const SAME_PLACE_PX = 48;

/** Elements that may open under the user's finger. Give your own elements the class `app-opened`. */
const CONTAINER_SELECTOR = 'ion-alert, ion-action-sheet, ion-popover, ion-modal, .app-opened, .ion-page';
const OPTIONS_SELECTOR = '.app-choices';
/** Buttons that change no data: taps on them always count. */
const HARMLESS_BUTTON_SELECTOR = '.back, ion-menu-button';
const CONTROL_SELECTOR = 'a, button, label, [role], [tabindex], ion-button, ion-item';
const SCREEN_CHANGE_EVENTS = ['Alert', 'ActionSheet', 'Popover', 'Modal']
  .flatMap((it) => [`ion${it}DidPresent`, `ion${it}DidDismiss`])
  .concat('ionViewDidEnter');

/** A layout shift: elements have moved without scrolling. Only Chromium reports these. */
interface LayoutShift extends PerformanceEntry {
  sources: { node: Node | null; previousRect: DOMRectReadOnly; currentRect: DOMRectReadOnly }[];
}

interface Tap {
  time: number;
  x: number;
  y: number;
  /** the screen, modal or alert that was tapped */
  container: Element | null;
}

const isInside = (box: DOMRectReadOnly, x: number, y: number) =>
  x >= box.left && x <= box.right && y >= box.top && y <= box.bottom;

/** Whether another element was at this point before the layout shift. */
function hadOtherElementAt(target: Element, x: number, y: number, { sources }: LayoutShift) {
  const control = target.closest(CONTROL_SELECTOR) ?? target;
  return sources.some(({ node, previousRect: before, currentRect: now }) => {
    if (node?.contains(control))
      return !isInside(control.getBoundingClientRect(), x + now.left - before.left, y + now.top - before.top);
    return node?.parentElement?.contains(control) && isInside(before, x, y) && !isInside(now, x, y);
  });
}

/**
 * Ignores taps that hit something the user hasn't seen yet:
 *
 * - the second of two quick taps, if the first has just opened something there;
 * - a tap on an element that a late reply has just moved under the finger.
 *
 * Single mouse clicks and the keyboard always work.
 */
export function ignoreHurriedTaps(page: Document) {
  let lastTap: Tap | undefined;
  let lastChange = 0;
  for (const type of SCREEN_CHANGE_EVENTS)
    page.addEventListener(type, ({ timeStamp }) => (lastChange = timeStamp), { capture: true });
  let shifts: LayoutShift[] = [];
  const addShifts = (newShifts: PerformanceEntryList) => {
    const isRecent = ({ startTime }: LayoutShift) => performance.now() - startTime < DOUBLE_TAP_MS;
    shifts = [...shifts, ...(newShifts as LayoutShift[])].filter(isRecent);
  };
  const shiftObserver = new PerformanceObserver((list) => addShifts(list.getEntries()));
  shiftObserver.observe({ type: 'layout-shift' });
  page.addEventListener(
    'click',
    (event) => {
      const { isTrusted, detail, target, clientX: x, clientY: y, timeStamp: time } = event;
      if (!isTrusted || !detail || !(target instanceof Element)) return;
      // A tap on a toast must not block the next tap: what is below the toast was there before.
      if (target.closest('ion-toast')) return;
      const isMouseClick = event instanceof PointerEvent && event.pointerType === 'mouse' && detail === 1;
      const container = target.closest(CONTAINER_SELECTOR);
      const isNear = lastTap && Math.hypot(x - lastTap.x, y - lastTap.y) < SAME_PLACE_PX;
      const ignoredMs = target.closest(OPTIONS_SELECTOR) ? OPTIONS_DELAY_MS : DOUBLE_TAP_MS;
      const isHurried = lastTap && (time - lastTap.time < ignoredMs || time - lastChange < MIN_VISIBLE_MS);
      addShifts(shiftObserver.takeRecords());
      const firstTapTime = lastTap && isNear && time - lastTap.time < DOUBLE_TAP_MS ? lastTap.time : time;
      const aimTime = Math.min(time - MIN_VISIBLE_MS, firstTapTime);
      const isUnseen =
        (isHurried && isNear && container !== lastTap?.container) ||
        shifts.some((it) => it.startTime > aimTime && hadOtherElementAt(target, x, y, it));
      if (isUnseen && !isMouseClick && !target.closest(HARMLESS_BUTTON_SELECTOR)) {
        event.preventDefault();
        event.stopImmediatePropagation();
        return;
      }
      lastTap = { time, x, y, container };
    },
    { capture: true },
  );
}
