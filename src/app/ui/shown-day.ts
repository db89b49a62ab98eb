import { Signal, WritableSignal, computed, effect, inject, linkedSignal, untracked } from '@angular/core';
import { rememberedChoice, openingDay } from '@app/providers/screens/screens';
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
 * The date whose data a screen shows. It starts with the first of these that is given:
 * - `for`: the day that the screen was opened for, such as that of a report
 * - `first`: a default, such as the date of a filter
 * - today, or the day `ago` days ago
 *
 * At midnight, today's date moves on to the next day. Any other date stays.
 */
export function shownDay({
  daysAgo,
  openedFor = () => undefined,
  initialDay = () => undefined,
}: {
  daysAgo?: () => number | undefined;
  openedFor?: () => string | undefined;
  initialDay?: () => string | undefined;
} = {}): WritableSignal<string> {
  const opening = rememberedChoice(() => ({}));
  const current = currentDay(daysAgo);
  const dateOfOpening = openingDay();
  const wasCurrent = (day?: string) => !!dateOfOpening() && day === localDay(daysAgo?.(), dateOfOpening());
  const given = () => (wasCurrent(openedFor()) ? undefined : (openedFor() ?? initialDay()));
  return linkedSignal<{ opening: object; given?: string; current: string }, string>({
    source: () => ({ opening: opening(), given: given(), current: current() }),
    computation: ({ opening, given, current }, previous) => {
      if (opening !== previous?.source.opening || given !== previous.source.given) return given ?? current;
      return previous.value === previous.source.current ? current : previous.value;
    },
  });
}

/** Calls `moveOn` when a new day begins, for example to reset a form. Waits while the form `isInUse`. */
export function onNewDay(moveOn: () => unknown, isInUse: () => boolean = () => false) {
  const current = currentDay();
  let day = localDay();
  effect(() => {
    if (current() === day || isInUse()) return;
    day = current();
    untracked(moveOn);
  });
}
