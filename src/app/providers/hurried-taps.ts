/** Whoever taps again so soon, in the same place, has not read what has opened there. */
const HURRIED_MS = 1300;
/** The same on what was there before and is only uncovered: whoever has saved one entry may add the next. */
const HURRIED_BACK_MS = 800;
/** The same in a list of choices that opens under the finger: a choice is soon found, and soon corrected. */
const HURRIED_CHOICE_MS = 450;
/** However late it came: nobody has seen it sooner. */
const SEEN_MS = 300;
const SAME_PLACE_PX = 48;

/** What opens above or in place of what was there. */
const OPENED = 'ion-alert, ion-action-sheet, ion-popover, ion-modal, app-area-table, .app-opened, .ion-page';
/** Tells that another one is in sight now. */
const CHANGED = [
  'ionViewDidEnter',
  ...['Alert', 'ActionSheet', 'Popover', 'Modal'].flatMap((it) => [
    `ion${it}DidPresent`,
    `ion${it}DidDismiss`,
  ]),
];
/** The way back changes nothing. */
const HARMLESS = '.back, ion-menu-button';

interface Tap {
  time: number;
  x: number;
  y: number;
  on: Element | null;
  /** All that was open then, in sight or below. */
  known: Set<Element>;
}

/**
 * Keeps the second of two quick taps from acting in what the first has opened: a window, a sheet, a question, the
 * next screen. Taps elsewhere in it, those of a keyboard and a mouse's single clicks count at once.
 */
export function ignoreHurriedTaps(page: Document) {
  let last: Tap | undefined;
  let changed = 0;
  for (const type of CHANGED)
    page.addEventListener(type, ({ timeStamp }) => (changed = timeStamp), { capture: true });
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
      // Those in other tabs stay open, too, but then so does the one that was tapped.
      const isUncovered = on && last?.known.has(on) && !last.on?.isConnected;
      const known = isUncovered ? HURRIED_BACK_MS : HURRIED_MS;
      const ms = target.closest('app-choices') ? HURRIED_CHOICE_MS : known;
      const isHurried = last && (time - last.time < ms || time - changed < SEEN_MS);
      if (isHurried && isNear && on !== last?.on && !isMeant && !target.closest(HARMLESS)) {
        event.preventDefault();
        event.stopImmediatePropagation();
        return;
      }
      last = { time, x, y, on, known: new Set(page.querySelectorAll(OPENED)) };
    },
    { capture: true },
  );
}
