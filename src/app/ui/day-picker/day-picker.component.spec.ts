import { Component, signal } from '@angular/core';
import { ComponentFixture, TestBed } from '@angular/core/testing';
import { tap, until } from '@testing/server';
import { formatDate, localDay } from '@app/providers/days';
import { DayPickerComponent } from './day-picker.component';

@Component({
  selector: 'app-of-a-day',
  imports: [DayPickerComponent],
  template: `<app-day-picker
    [asFilter]="!usual()"
    [defaultDay]="usual()"
    [defaultDaysAgo]="1"
    [min]="min()"
    [(value)]="day"
    (confirmed)="loaded.push(day())"
  />`,
})
class OfADayComponent {
  readonly day = signal('2026-12-05');
  readonly min = signal<string | undefined>(undefined);
  readonly usual = signal<string | undefined>(undefined);
  readonly loaded: string[] = [];
}

describe('DayPickerComponent', () => {
  let fixture: ComponentFixture<OfADayComponent>;
  const line = () => fixture.nativeElement.querySelector('button') as HTMLElement;
  const button = (text: string) => () =>
    [...document.querySelectorAll<HTMLElement>('ion-modal ion-button')].find(
      (it) => it.textContent.trim() === text,
    );
  const pick = async (day: string) => {
    line().click();
    const calendar = await until(() => {
      const found = document.querySelector('ion-datetime')!;
      expect(found).toBeTruthy();
      return found;
    });
    calendar.dispatchEvent(new CustomEvent('ionChange', { detail: { value: `${day}T00:00:00` } }));
  };
  const shows = (day: string) => until(() => expect(line().textContent).toContain(formatDate(day)));

  beforeEach(async () => {
    fixture = TestBed.createComponent(OfADayComponent);
    await fixture.whenStable();
  });

  // A retry would always pass, because the calendar's code is loaded by then.
  it('sets the date of the calendar before the calendar is first rendered', { retry: 0 }, async () => {
    const first = new Promise((resolve) => {
      const observer = new MutationObserver(() => {
        const calendar = document.querySelector('ion-datetime');
        if (!calendar) return;
        observer.disconnect();
        resolve([calendar.firstDayOfWeek, calendar.value]);
      });
      observer.observe(document.body, { childList: true, subtree: true });
    });
    line().click();
    expect(await first).toEqual([1, '2026-12-05']);
  });

  it('restores the previous day when the calendar is closed without "OK"', async () => {
    await pick('2026-12-08');
    await shows('2026-12-08');
    await tap(() => document.querySelector<HTMLElement>('ion-modal header ion-button'));
    await shows('2026-12-05');
    expect(fixture.componentInstance.loaded).toEqual([]);

    await until(() => expect(button('OK')()).toBeUndefined());
    await pick('2026-12-08');
    await tap(button('OK'));
    await shows('2026-12-08');
    expect(fixture.componentInstance.loaded).toEqual(['2026-12-08']);
  });

  it('selects the default day after a tap on "Reset"', async () => {
    fixture.componentInstance.usual.set('2026-12-10');
    await pick('2026-12-08');
    await tap(() => document.querySelector<HTMLElement>('ion-modal header ion-button'));
    await shows('2026-12-05');
    await until(() => expect(button('OK')()).toBeUndefined());
    line().click();
    await tap(button('Reset'));
    await shows('2026-12-10');
  });

  it('selects the earliest allowed day after a tap on "OK" when the current day is before `min`', async () => {
    fixture.componentInstance.min.set('2026-12-07');
    await shows('2026-12-05');
    line().click();
    await tap(button('OK'));
    expect(fixture.componentInstance.loaded).toEqual(['2026-12-07']);
  });

  it('confirms the default day only after a tap on "OK"', async () => {
    line().click();
    await tap(button('Reset'));
    await shows(localDay(1));
    expect(fixture.componentInstance.loaded).toEqual([]);
    await tap(button('OK'));
    expect(fixture.componentInstance.loaded).toEqual([localDay(1)]);
  });
});
