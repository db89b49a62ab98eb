import { TestBed } from '@angular/core/testing';
import { requestOf, requestsOf, tap, until } from '@testing/server';
import { Session } from '@app/providers/api-service/session';
import PotholesDetailsComponent from './potholes-details.component';

const texts = () =>
  [...document.querySelectorAll<HTMLIonToastElement>('ion-toast, ion-alert')].map(({ message }) => message);

it.each([
  ['shows a success message when no pothole is left to certify', [], /^Potholes Successfully Certified$/],
  ['asks for confirmation again when a new pothole was reported', [3], / 1 number of potholes/],
  ['asks for confirmation again when no pothole is certified yet', [1, 2], / 2 number of potholes/],
])('certifying potholes a second time after a lost reply %s', async (_, waiting, text) => {
  TestBed.inject(Session).storeRecord('UsrDtls', { user: { usr_id: 1, lctn: { svm_id: 5 } } });
  const screen = TestBed.createComponent(PotholesDetailsComponent);
  screen.autoDetectChanges();
  const rereads = () => requestsOf('admin/app/nocrtfy/pthlslist', 'POST');
  const certify = async (ids: number[], said: RegExp) => {
    await tap(() => screen.nativeElement.querySelector('ion-button.app-next'));
    await until(() => {
      for (const it of rereads()) it.flush({ status: 200, data: ids.map((pthle_id) => ({ pthle_id })) });
      expect(texts()).toContainEqual(expect.stringMatching(said));
    });
  };
  await certify([1, 2], / 2 number of potholes/);
  await tap(() => document.querySelector<HTMLElement>('ion-alert button:last-child'));
  (await until(() => requestOf('admin/app/crtfypthle', 'POST'))).error();
  await until(() => {
    for (const it of rereads()) it.error();
    expect(texts()).toEqual([expect.stringMatching(/may be done already/)]);
  });
  await certify(waiting, text);
});
