import { TestBed } from '@angular/core/testing';
import { Session } from '@app/providers/api-service/session';
import { enterScreen } from '@testing/screen';
import { requestOf, requestsOf, settle } from '@testing/server';
import TicketsDashbordComponent from './tickets-dashbord.component';

describe('TicketsDashbordComponent', () => {
  it('shows the cards of the sanitation department', async () => {
    TestBed.inject(Session).storeRecord('UsrDtls', {
      user: {
        fst_nm: 'Lakshmi',
        roles: { rle_id: 23 },
        lctn: { ulb_id: 51, ulb_nm: 'Nandipura', svm_id: 7 },
      },
    });
    const fixture = TestBed.createComponent(TicketsDashbordComponent);
    enterScreen(fixture);
    const departments = [{ dprt_id: 1000003, dprt_nm: 'Sanitation' }];
    requestOf('admin/app/dprtmntLst').flush({ status: 200, data: departments });
    const counts = requestOf('support/grievances/grvncCrd', 'POST');
    expect(counts.data).toEqual({ ulb_id: 51, svm_id: 7, dprt_id: 1000003 });
    counts.flush({ status: 200, data: [{ rcvd: 9, inprgrs: 2, clsd: 7 }] });

    const option = (optn_nm: string, hndlr_tx: string) => ({ optn_nm, hndlr_tx });
    requestOf('wf/workMontoring/categories/list/1000003').flush({
      status: 200,
      data: [
        { wrk_grp_nm: 'Kavelo Canteen', options: [option('Lake', 'kavelo_canteen'), option('Gate', 'abc')] },
        { wrk_grp_nm: 'Secretaries', options: [option('Presence', 'svm_attdnc')] },
        { wrk_grp_nm: 'Vehicles', options: [option('Carts', 'vehicle_tracking')] },
      ],
    });
    await settle();
    const figures = requestsOf(/fechdata$/);
    for (const { data, flush } of figures)
      flush({ status: 200, data: data.optn_nm === 'Carts' ? null : [{ vlntr_ttl: 40 }] });
    await settle();
    await fixture.whenStable();

    const text = fixture.nativeElement.textContent;
    for (const shown of [
      'Nandipura',
      'Sanitation',
      'Lake',
      'Gate',
      'Presence',
      'Volunteers attendance',
      '40',
      '9',
    ]) {
      expect(text).toContain(shown);
    }
    expect(text).not.toContain('Stray Dogs');
    expect(text).toContain('Carts');
    expect(text).not.toContain('Total vehicles');
  });
});
