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
 * The date whose data a screen shows. Whenever the screen is opened, the date starts anew:
 * - with `for`, if the screen was opened for a certain day, for example by a tap on the report of that day
 * - otherwise with `first`, for example the date of the filter in use
 * - otherwise with today, or the day `ago` days ago
 *
 * At midnight, today's date (or that of `ago`) moves on to the next day. Any other date stays.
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

/** Milliseconds after which a list of days is reloaded if it doesn't contain today yet. */
const RETRY_INTERVAL = 60_000;
/** How often a list of days is reloaded at most, if it doesn't contain today yet. */
const MAX_RETRIES = 10;

/**
 * Reloads a list with a row for each day when a new day begins. If the server's clock is slow, its reply doesn't
 * contain the new day yet. Then the list is reloaded every minute, and whenever the user returns to the app, up to
 * `MAX_RETRIES` times.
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
