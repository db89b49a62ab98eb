import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { onNewDay, shownDay } from './shown-day';

/** Simulates a phone that wakes up on another day. */
function wakeOn(day: string) {
  vi.setSystemTime(`${day}T07:00`);
  window.dispatchEvent(new Event('focus'));
  TestBed.tick();
}

describe('the day that a screen shows', () => {
  beforeEach(() => {
    vi.useFakeTimers({ toFake: ['Date'] });
    vi.setSystemTime('2026-12-24T18:00');
  });
  afterEach(() => {
    vi.useRealTimers();
  });

  it.each<[string, Parameters<typeof shownDay>[0], chosen: string | undefined, next: string]>([
    ['today', {}, undefined, '2026-12-25'],
    ['the day before', { daysAgo: () => 1 }, undefined, '2026-12-24'],
    ['one that the user has chosen', {}, '2026-12-01', '2026-12-01'],
    ['today, chosen again', {}, '2026-12-24', '2026-12-25'],
    ['none', {}, '', ''],
    ['one that it was opened for', { openedFor: () => '2026-12-03' }, undefined, '2026-12-03'],
    ['today, which it was opened for', { openedFor: () => '2026-12-24' }, undefined, '2026-12-25'],
  ])('is, after a night with %s, as it should be', (_, options, chosen, next) => {
    const day = TestBed.runInInjectionContext(() => shownDay(options));
    day();
    if (chosen !== undefined) day.set(chosen);
    wakeOn('2026-12-25');
    expect(day()).toBe(next);
  });

  it('stays in a form as long as something is entered', () => {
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
