/** After a tap has opened something, taps at the same spot are ignored for this many milliseconds. */
const HURRIED_MS = 800;
/** Milliseconds to ignore taps in a list of options that has just opened. */
const CHOICE_MS = 450;
/** Milliseconds that an element must have been visible before a tap on it counts. */
const SEEN_MS = 400;
const SAME_PLACE_PX = 48;

/** Elements that may open under the user's finger. Give your own elements the class `app-opened`. */
const OPENED = 'ion-alert, ion-action-sheet, ion-popover, ion-modal, .app-opened, .ion-page';
const CHOICES = '.app-choices';
/** Buttons that change no data: taps on them always count. */
const HARMLESS = '.back, ion-menu-button';
const CONTROL = 'a, button, label, [role], [tabindex], ion-button, ion-item';
const CHANGE_EVENTS = ['Alert', 'ActionSheet', 'Popover', 'Modal']
  .flatMap((it) => [`ion${it}DidPresent`, `ion${it}DidDismiss`])
  .concat('ionViewDidEnter');

/** A layout shift: elements have moved without scrolling. Only Chromium reports these. */
interface Shift extends PerformanceEntry {
  sources: { node: Node | null; previousRect: DOMRectReadOnly; currentRect: DOMRectReadOnly }[];
}

interface Tap {
  time: number;
  x: number;
  y: number;
  /** the screen, modal or alert that was tapped */
  on: Element | null;
}

const isIn = (box: DOMRectReadOnly, x: number, y: number) =>
  x >= box.left && x <= box.right && y >= box.top && y <= box.bottom;

/** Whether another element was at this point before the layout shift. */
function wasOtherAt(target: Element, x: number, y: number, { sources }: Shift) {
  const control = target.closest(CONTROL) ?? target;
  return sources.some(({ node, previousRect: before, currentRect: now }) => {
    if (node?.contains(control))
      return !isIn(control.getBoundingClientRect(), x + now.left - before.left, y + now.top - before.top);
    return node?.parentElement?.contains(control) && isIn(before, x, y) && !isIn(now, x, y);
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
  for (const type of CHANGE_EVENTS)
    page.addEventListener(type, ({ timeStamp }) => (lastChange = timeStamp), { capture: true });
  let shifts: Shift[] = [];
  const addShifts = (more: PerformanceEntryList) => {
    const isRecent = ({ startTime }: Shift) => performance.now() - startTime < HURRIED_MS;
    shifts = [...shifts, ...(more as Shift[])].filter(isRecent);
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
      const on = target.closest(OPENED);
      const isNear = lastTap && Math.hypot(x - lastTap.x, y - lastTap.y) < SAME_PLACE_PX;
      const ms = target.closest(CHOICES) ? CHOICE_MS : HURRIED_MS;
      const isHurried = lastTap && (time - lastTap.time < ms || time - lastChange < SEEN_MS);
      addShifts(shiftObserver.takeRecords());
      const firstTime = lastTap && isNear && time - lastTap.time < HURRIED_MS ? lastTap.time : time;
      const aimedAt = Math.min(time - SEEN_MS, firstTime);
      const isUnseen =
        (isHurried && isNear && on !== lastTap?.on) ||
        shifts.some((it) => it.startTime > aimedAt && wasOtherAt(target, x, y, it));
      if (isUnseen && !isMouseClick && !target.closest(HARMLESS)) {
        event.preventDefault();
        event.stopImmediatePropagation();
        return;
      }
      lastTap = { time, x, y, on };
    },
    { capture: true },
  );
}
