/** Whoever taps again so soon, in the same place, has not read what stands there now. */
const HURRIED_MS = 1300;
/** The same in a list of choices that opens under the finger: a choice is soon found, and soon corrected. */
const HURRIED_CHOICE_MS = 450;
const SAME_PLACE_PX = 48;

/** What opens above or in place of what was there. */
const OPENED = 'ion-alert, ion-action-sheet, ion-popover, ion-modal, app-area-table, .ion-page';
/** The way back changes nothing. */
const HARMLESS = '[aria-label=Back], ion-menu-button';

interface Tap {
  time: number;
  x: number;
  y: number;
  on: Element | null;
}

/**
 * Keeps the second of two quick taps from acting in what the first has opened: a window, a sheet, a question, the
 * next screen. Taps elsewhere in it, those of a keyboard and a mouse's single clicks count at once.
 */
export function ignoreHurriedTaps(page: Document) {
  let last: Tap | undefined;
  page.addEventListener(
    'click',
    (event) => {
      const { isTrusted, detail, target, clientX: x, clientY: y, timeStamp: time } = event;
      if (!isTrusted || !detail || !(target instanceof Element)) return;
      const isMeant = event instanceof PointerEvent && event.pointerType === 'mouse' && detail === 1;
      const on = target.closest(OPENED);
      const isNear = last && Math.hypot(x - last.x, y - last.y) < SAME_PLACE_PX;
      const ms = target.closest('app-choices') ? HURRIED_CHOICE_MS : HURRIED_MS;
      const isHurried = last && isNear && on !== last.on && time - last.time < ms;
      if (isHurried && !isMeant && !target.closest(HARMLESS)) {
        event.preventDefault();
        event.stopImmediatePropagation();
        return;
      }
      last = { time, x, y, on };
    },
    { capture: true },
  );
}
