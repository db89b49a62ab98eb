import { Signal, WritableSignal, computed, effect, inject, linkedSignal, untracked } from '@angular/core';
import { chosenHere } from '@app/providers/screens';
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
 * opening begins with the current one, or with the day that it is opened `for`.
 */
export function shownDay({
  ago,
  for: given = () => undefined,
}: { ago?: () => number | undefined; for?: () => string | undefined } = {}): WritableSignal<string> {
  const opening = chosenHere(() => ({}));
  const current = currentDay(ago);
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
