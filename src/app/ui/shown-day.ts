import { Signal, WritableSignal, computed, effect, inject, linkedSignal, untracked } from '@angular/core';
import { rememberedChoice, screenOpeningDay } from '@app/providers/screens/screens';
import { TimerService } from '@app/providers/timer.service';
import { localDay } from '@app/providers/days';

/** Today's date, or the date `daysAgo` days ago. The signal changes at midnight. */
export function currentDay(daysAgo: () => number | undefined = () => 0): Signal<string> {
  const { today } = inject(TimerService);
  return computed(() => {
    today();
    return localDay(daysAgo());
  });
}

/**
 * The date whose data a screen shows. It starts with the first of these that is given:
 * - `requestedDay`: the day that the screen was opened for, such as that of a report
 * - `initialDay`: a default, such as the date of a filter
 * - today, or the day `daysAgo` days ago
 *
 * At midnight, today's date moves on to the next day. Any other date stays.
 */
export function shownDay({
  daysAgo,
  requestedDay = () => undefined,
  initialDay = () => undefined,
}: {
  daysAgo?: () => number | undefined;
  requestedDay?: () => string | undefined;
  initialDay?: () => string | undefined;
} = {}): WritableSignal<string> {
  const visitId = rememberedChoice(() => ({}));
  const current = currentDay(daysAgo);
  const dayOfOpening = screenOpeningDay();
  const wasCurrent = (day?: string) => !!dayOfOpening() && day === localDay(daysAgo?.(), dayOfOpening());
  const startDay = () => (wasCurrent(requestedDay()) ? undefined : (requestedDay() ?? initialDay()));
  return linkedSignal<{ visitId: object; startDay?: string; current: string }, string>({
    source: () => ({ visitId: visitId(), startDay: startDay(), current: current() }),
    computation: ({ visitId, startDay, current }, previous) => {
      if (visitId !== previous?.source.visitId || startDay !== previous.source.startDay)
        return startDay ?? current;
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
