/** Whoever taps again so soon, in the same place, has not read what has opened there. */
const HURRIED_MS = 800;
/** A choice is soon found in its list, and soon corrected. */
const CHOICE_MS = 450;
/** Nobody has read what came into sight so short a time ago, however long ago the first tap was. */
const SEEN_MS = 400;
const SAME_PLACE_PX = 48;

/** What opens above or in place of what was there. A block that does so has the class `app-opened`. */
const OPENED = 'ion-alert, ion-action-sheet, ion-popover, ion-modal, .app-opened, .ion-page';
/** The class of a list of choices that opens under the finger. */
const CHOICES = '.app-choices';
/** The way back changes nothing: its button has the class `back`. */
const HARMLESS = '.back, ion-menu-button';
const CONTROL = 'a, button, label, [role], [tabindex], ion-button, ion-item';
/** These events tell that something else is in sight now. */
const CHANGED = ['Alert', 'ActionSheet', 'Popover', 'Modal']
  .flatMap((it) => [`ion${it}DidPresent`, `ion${it}DidDismiss`])
  .concat('ionViewDidEnter');

/** Things that have moved, though nobody scrolled. Only Chromium tells. */
interface Shift extends PerformanceEntry {
  sources: { node: Node | null; previousRect: DOMRectReadOnly; currentRect: DOMRectReadOnly }[];
}

interface Tap {
  time: number;
  x: number;
  y: number;
  /** the opened window or screen that was tapped */
  on: Element | null;
}

const isIn = (box: DOMRectReadOnly, x: number, y: number) =>
  x >= box.left && x <= box.right && y >= box.top && y <= box.bottom;

/** Whether something else was in this place before the shift. */
function hasBrought(target: Element, x: number, y: number, { sources }: Shift) {
  const control = target.closest(CONTROL) ?? target;
  return sources.some(({ node, previousRect: was, currentRect: is }) => {
    if (node?.contains(control))
      return !isIn(control.getBoundingClientRect(), x + is.left - was.left, y + is.top - was.top);
    return node?.parentElement?.contains(control) && isIn(was, x, y) && !isIn(is, x, y);
  });
}

/**
 * Keeps the second of two quick taps from acting in what the first has opened: a window, a sheet, a question, the
 * next screen; and any tap in what a late reply has just moved below the finger. Taps elsewhere, those of a keyboard
 * and a mouse's single clicks count at once.
 */
export function ignoreHurriedTaps(page: Document) {
  let last: Tap | undefined;
  let changed = 0;
  for (const type of CHANGED)
    page.addEventListener(type, ({ timeStamp }) => (changed = timeStamp), { capture: true });
  let shifts: Shift[] = [];
  const take = (more: PerformanceEntryList) => {
    const isRecent = ({ startTime }: Shift) => performance.now() - startTime < HURRIED_MS;
    shifts = [...shifts, ...(more as Shift[])].filter(isRecent);
  };
  const moving = new PerformanceObserver((list) => take(list.getEntries()));
  moving.observe({ type: 'layout-shift' });
  page.addEventListener(
    'click',
    (event) => {
      const { isTrusted, detail, target, clientX: x, clientY: y, timeStamp: time } = event;
      if (!isTrusted || !detail || !(target instanceof Element)) return;
      // What lay below a message was there before.
      if (target.closest('ion-toast')) return;
      const isMeant = event instanceof PointerEvent && event.pointerType === 'mouse' && detail === 1;
      const on = target.closest(OPENED);
      const isNear = last && Math.hypot(x - last.x, y - last.y) < SAME_PLACE_PX;
      const ms = target.closest(CHOICES) ? CHOICE_MS : HURRIED_MS;
      const isHurried = last && (time - last.time < ms || time - changed < SEEN_MS);
      take(moving.takeRecords());
      // Two quick taps in one place are both meant for what was there at the first.
      const first = last && isNear && time - last.time < HURRIED_MS ? last.time : time;
      const aimed = Math.min(time - SEEN_MS, first);
      const isOther =
        (isHurried && isNear && on !== last?.on) ||
        shifts.some((it) => it.startTime > aimed && hasBrought(target, x, y, it));
      if (isOther && !isMeant && !target.closest(HARMLESS)) {
        event.preventDefault();
        event.stopImmediatePropagation();
        return;
      }
      last = { time, x, y, on };
    },
    { capture: true },
  );
}
