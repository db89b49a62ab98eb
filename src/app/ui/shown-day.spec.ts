import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { onNewDay, shownDay } from './shown-day';

/** Simulates a phone that wakes up on another day. */
function wakeOn(day: string) {
  vi.setSystemTime(`${day}T07:00`);
  window.dispatchEvent(new Event('focus'));
  TestBed.tick();
}

describe('the day on the screen', () => {
  beforeEach(() => {
    vi.useFakeTimers({ toFake: ['Date'] });
    vi.setSystemTime('2026-12-24T18:00');
  });
  afterEach(() => {
    vi.useRealTimers();
  });

  it.each<[string, Parameters<typeof shownDay>[0], chosen: string | undefined, next: string]>([
    ['moves from today to the new day', {}, undefined, '2026-12-25'],
    ['moves from yesterday to the new yesterday', { daysAgo: () => 1 }, undefined, '2026-12-24'],
    ['keeps a past day that the user has selected', {}, '2026-12-01', '2026-12-01'],
    ['moves to the new day when the user had selected today', {}, '2026-12-24', '2026-12-25'],
    ['stays empty when no day was selected', {}, '', ''],
    [
      'keeps a past day that the screen was opened for',
      { requestedDay: () => '2026-12-03' },
      undefined,
      '2026-12-03',
    ],
    [
      'moves to the new day when the screen was opened for today',
      { requestedDay: () => '2026-12-24' },
      undefined,
      '2026-12-25',
    ],
  ])('after midnight, shownDay() %s', (_, options, chosen, next) => {
    const day = TestBed.runInInjectionContext(() => shownDay(options));
    day();
    if (chosen !== undefined) day.set(chosen);
    wakeOn('2026-12-25');
    expect(day()).toBe(next);
  });

  it('onNewDay() waits until the form is no longer in use', () => {
    const entered = signal(false);
    const moveOn = vi.fn();
    TestBed.runInInjectionContext(() => onNewDay(moveOn, entered));
    TestBed.tick();
    entered.set(true);
    wakeOn('2026-12-25');
    expect(moveOn).not.toHaveBeenCalled();
    entered.set(false);
    TestBed.tick();
    expect(moveOn).toHaveBeenCalledOnce();
    wakeOn('2026-12-26');
    expect(moveOn).toHaveBeenCalledTimes(2);
  });
});
