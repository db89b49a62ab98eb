import { TestBed } from '@angular/core/testing';
import { enter } from '@testing/screen';
import { requestOf, tap, until } from '@testing/server';
import { Session } from '@app/providers/api-service/session';
import VehicleDetailsPage from './vehicle-details.page';

it('escalates one of two vehicles of the same name', async () => {
  TestBed.inject(Session).storeRecord('UsrDtls', { user: { usr_id: 11, lctn: { svm_qdrn_cd: '2100501' } } });
  const screen = TestBed.createComponent(VehicleDetailsPage);
  screen.autoDetectChanges();
  const cards = () => [...screen.nativeElement.querySelectorAll('ion-card')] as HTMLElement[];
  const load = async () => {
    enter(screen);
    const asked = await until(() => requestOf('vts/svmVehiclesDetails/2100501'));
    asked.flush({ status: 200, data: { vehDtls: [{ asrt_nm: 'Tipper' }, { asrt_nm: 'Tipper' }] } });
  };
  await load();
  await tap(() => cards()[1]?.querySelector('ion-button'));
  await load();
  await until(() => requestOf('support/employee', 'POST'));
  expect(cards().map((it) => it.querySelectorAll('app-escalate-vehicle').length)).toEqual([0, 1]);
});

it("shows a town's user the vehicles of the secretariat that they chose", async () => {
  const session = TestBed.inject(Session);
  session.storeRecord('UsrDtls', { user: { usr_id: 13, lctn: { ulb_id: 21, svm_qdrn_cd: '' } } });
  session.chooseSvm({ svm_id: 501, svm_nm: 'Gandhi Nagar-1', svm_qdrn_cd: '2100501' });
  enter(TestBed.createComponent(VehicleDetailsPage));
  await until(() => requestOf('vts/svmVehiclesDetails/2100501'));
});
