import { Signal, WritableSignal, computed, effect, inject, linkedSignal, untracked } from '@angular/core';
import { filter, fromEvent, interval, merge, take, takeWhile } from 'rxjs';
import { chosenHere, openedOn } from '@app/providers/screens/screens';
import { TimerService } from '@app/providers/timer.service';
import { localDay } from '@app/providers/days';

/** Today, or as many days ago, for as long as a screen lives: it follows the clock. */
export function currentDay(daysAgo: () => number | undefined = () => 0): Signal<string> {
  const { day } = inject(TimerService);
  return computed(() => {
    day();
    return localDay(daysAgo());
  });
}

/**
 * The day that a screen shows and asks for: the current one until the user has chosen another, which stays. Each
 * opening begins with the current one, with the day that it is opened `for`, or with a `first` one. What was the current
 * day as the screen was opened for it goes on as that.
 */
export function shownDay({
  ago,
  for: handed = () => undefined,
  first = () => undefined,
}: {
  ago?: () => number | undefined;
  for?: () => string | undefined;
  first?: () => string | undefined;
} = {}): WritableSignal<string> {
  const opening = chosenHere(() => ({}));
  const current = currentDay(ago);
  const then = openedOn();
  const wasCurrent = (day?: string) => !!then() && day === localDay(ago?.(), then());
  const given = () => (wasCurrent(handed()) ? undefined : (handed() ?? first()));
  return linkedSignal<{ opening: object; given?: string; current: string }, string>({
    source: () => ({ opening: opening(), given: given(), current: current() }),
    computation: ({ opening, given, current }, before) => {
      if (opening !== before?.source.opening || given !== before.source.given) return given ?? current;
      return before.value === before.source.current ? current : before.value;
    },
  });
}

/**
 * Has an open form move on as a new day begins. While `stays` holds, because something is entered, it keeps the day
 * that it was opened with.
 */
export function onNewDay(moveOn: () => unknown, stays: () => boolean = () => false) {
  const current = currentDay();
  let day = localDay();
  effect(() => {
    if (current() === day || stays()) return;
    day = current();
    untracked(moveOn);
  });
}

const MINUTE = 60_000;
const TRIES = 10;

/**
 * Has a list of days load again as a new one begins. The server's clock may be behind: until the list has today, it
 * loads again every minute and as the app comes back to the front, some times.
 */
export function onNewDayListed(load: () => unknown, has: (today: string) => boolean) {
  const current = currentDay();
  onNewDay(load);
  effect((onCleanup) => {
    const today = current();
    const again = merge(interval(MINUTE), fromEvent(document, 'visibilitychange')).pipe(
      filter(() => !document.hidden),
      takeWhile(() => localDay() === today && !has(today)),
      take(TRIES),
    );
    const loading = again.subscribe(load);
    onCleanup(() => loading.unsubscribe());
  });
}
