import { TestBed } from '@angular/core/testing';
import { expectNoRequests, requestOf, settle, tap, until } from '@testing/server';
import { localDay } from '@app/providers/days';
import { Messages } from '@app/providers/messages';
import { AbsenceComponent } from './absence.component';

it('asks before it marks more than a month', async () => {
  const confirm = vi.spyOn(TestBed.inject(Messages), 'confirm').mockResolvedValue(false);
  const screen = TestBed.createComponent(AbsenceComponent);
  screen.autoDetectChanges();
  requestOf('CmsnrVst/get-unavble-vst').flush({ status: 200, data: [] });
  const submit = (lastIn: number) => {
    screen.componentInstance['toDate'].set(localDay(-lastIn));
    return tap(() => screen.nativeElement.querySelector('ion-button'));
  };
  await submit(31);
  await settle();
  expect(confirm).toHaveBeenCalledWith(
    expect.anything(),
    expect.stringMatching(/^32 days, from /),
    'Mark them',
  );
  expectNoRequests();

  await submit(30);
  await until(() => requestOf('CmsnrVst/unavblesbmt', 'POST'));
  expect(confirm).toHaveBeenCalledTimes(1);
});
