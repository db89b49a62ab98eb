import { Signal, WritableSignal, computed, effect, inject, linkedSignal, untracked } from '@angular/core';
import { filter, fromEvent, interval, merge, take, takeWhile } from 'rxjs';
import { chosenHere, openedOn } from '@app/providers/screens/screens';
import { TimerService } from '@app/providers/timer.service';
import { localDay } from '@app/providers/days';

/** Today's date, or the date `daysAgo` days ago. The signal changes at midnight. */
export function currentDay(daysAgo: () => number | undefined = () => 0): Signal<string> {
  const { day } = inject(TimerService);
  return computed(() => {
    day();
    return localDay(daysAgo());
  });
}

/**
 * The date whose data a screen shows. Default: today, or `ago` days ago. It changes at midnight, until the user chooses
 * another date. When the screen is opened again, that choice is forgotten.
 *
 * A screen can start with another date instead: the one it was opened `for`, or else `first`. That date doesn't change
 * at midnight, unless it was the current day when the screen was opened.
 */
export function shownDay({
  ago,
  for: openedFor = () => undefined,
  first = () => undefined,
}: {
  ago?: () => number | undefined;
  for?: () => string | undefined;
  first?: () => string | undefined;
} = {}): WritableSignal<string> {
  const opening = chosenHere(() => ({}));
  const current = currentDay(ago);
  const dateOfOpening = openedOn();
  const wasCurrent = (day?: string) => !!dateOfOpening() && day === localDay(ago?.(), dateOfOpening());
  const given = () => (wasCurrent(openedFor()) ? undefined : (openedFor() ?? first()));
  return linkedSignal<{ opening: object; given?: string; current: string }, string>({
    source: () => ({ opening: opening(), given: given(), current: current() }),
    computation: ({ opening, given, current }, previous) => {
      if (opening !== previous?.source.opening || given !== previous.source.given) return given ?? current;
      return previous.value === previous.source.current ? current : previous.value;
    },
  });
}

/**
 * Calls `moveOn` when a new day begins, for example to reset an open form. While `isInUse` returns true, because the
 * user has entered something, the call is postponed.
 */
export function onNewDay(moveOn: () => unknown, isInUse: () => boolean = () => false) {
  const current = currentDay();
  let day = localDay();
  effect(() => {
    if (current() === day || isInUse()) return;
    day = current();
    untracked(moveOn);
  });
}

/** Milliseconds between two reloads of a list that lacks the new day. */
const RETRY_INTERVAL = 60_000;
/** Maximum number of reloads per day for a list that lacks the new day. */
const MAX_RETRIES = 10;

/**
 * Reloads a list of days when a new day begins. The server's clock may be slow. So as long as the list lacks the new
 * day, it is reloaded every minute, and when the user returns to the app, up to `MAX_RETRIES` times.
 */
export function onNewDayListed(load: () => unknown, hasDay: (today: string) => boolean) {
  const current = currentDay();
  onNewDay(load);
  effect((onCleanup) => {
    const today = current();
    const retries = merge(interval(RETRY_INTERVAL), fromEvent(document, 'visibilitychange')).pipe(
      filter(() => !document.hidden),
      takeWhile(() => localDay() === today && !hasDay(today)),
      take(MAX_RETRIES),
    );
    const subscription = retries.subscribe(load);
    onCleanup(() => subscription.unsubscribe());
  });
}
