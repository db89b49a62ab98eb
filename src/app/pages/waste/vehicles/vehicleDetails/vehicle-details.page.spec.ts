import { TestBed } from '@angular/core/testing';
import { enterScreen } from '@testing/screen';
import { requestOf, tap, until } from '@testing/server';
import { Session } from '@app/providers/api-service/session';
import VehicleDetailsPage from './vehicle-details.page';

it('VehicleDetailsPage opens a single escalation form when two vehicles have the same name', async () => {
  TestBed.inject(Session).storeRecord('UsrDtls', { user: { usr_id: 11, lctn: { svm_qdrn_cd: '2100501' } } });
  const screen = TestBed.createComponent(VehicleDetailsPage);
  screen.autoDetectChanges();
  const cards = () => [...screen.nativeElement.querySelectorAll('ion-card')] as HTMLElement[];
  const load = async () => {
    enterScreen(screen);
    const asked = await until(() => requestOf('vts/svmVehiclesDetails/2100501'));
    asked.flush({ status: 200, data: { vehDtls: [{ asrt_nm: 'Tipper' }, { asrt_nm: 'Tipper' }] } });
  };
  await load();
  await tap(() => cards()[1]?.querySelector('ion-button'));
  await load();
  await until(() => requestOf('support/employee', 'POST'));
  expect(cards().map((it) => it.querySelectorAll('app-escalate-vehicle').length)).toEqual([0, 1]);
});

it("VehicleDetailsPage loads the selected secretariat's vehicles for a town's user", async () => {
  const session = TestBed.inject(Session);
  session.storeRecord('UsrDtls', { user: { usr_id: 13, lctn: { ulb_id: 21, svm_qdrn_cd: '' } } });
  session.selectSvm({ svm_id: 501, svm_nm: 'Gandhi Nagar-1', svm_qdrn_cd: '2100501' });
  enterScreen(TestBed.createComponent(VehicleDetailsPage));
  await until(() => requestOf('vts/svmVehiclesDetails/2100501'));
});
