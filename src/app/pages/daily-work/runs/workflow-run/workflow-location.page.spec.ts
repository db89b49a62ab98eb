import { TestBed } from '@angular/core/testing';
import { expectNoRequests, requestOf, settle, tap, until } from '@testing/server';
import { DevicePosition } from '@app/providers/device/position';
import { Modals } from '@app/ui/page/modals';
import { WorkflowLocationPage } from './workflow-location.page';

it('WorkflowLocationPage closes only after the new location is saved', async () => {
  const at = { lat: 17.5, lng: 81.25, accuracy: 5, time: 0 };
  vi.spyOn(TestBed.inject(DevicePosition), 'getLocation').mockResolvedValue(at);
  const closed = vi.spyOn(TestBed.inject(Modals), 'close').mockResolvedValue(true);
  const screen = TestBed.createComponent(WorkflowLocationPage);
  screen.componentRef.setInput('wf', { wflw_id: 3 });
  screen.autoDetectChanges();
  const add = () => tap(() => screen.nativeElement.querySelector('.app-form ion-button'));
  const sent = () => until(() => requestOf('wf/add/new-location/', 'POST'));

  await add();
  await settle();
  expectNoRequests();
  screen.componentInstance['locationNm'].set('Tank');
  add();
  add();
  const first = await sent();
  expect(first.data).toEqual({
    lat: 17.5,
    lng: 81.25,
    location_pt: 'POINT(81.25,17.5)',
    loc: 'Tank',
    stgid: 3,
  });
  await settle();
  expect(closed).not.toHaveBeenCalled();
  first.flush({ status: 500, message: 'Too near to another one' });
  await settle();
  expect(closed).not.toHaveBeenCalled();

  await add();
  (await sent()).flush({ status: 200 });
  await until(() => expect(closed).toHaveBeenCalledOnce());
});

it("WorkflowLocationPage adds nothing when the user's location cannot be found", async () => {
  vi.spyOn(TestBed.inject(DevicePosition), 'getLocation').mockResolvedValue('missing');
  const closed = vi.spyOn(TestBed.inject(Modals), 'close').mockResolvedValue(true);
  const screen = TestBed.createComponent(WorkflowLocationPage);
  screen.autoDetectChanges();
  screen.componentInstance['locationNm'].set('Tank');
  await tap(() => screen.nativeElement.querySelector('.app-form ion-button'));
  await until(() => expect(closed).toHaveBeenCalledOnce());
  expectNoRequests();
  await until(() => expect(document.querySelector('ion-toast')?.message).toMatch(/^Not added: /));
});
