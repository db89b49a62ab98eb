import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { Session } from '@app/providers/api-service/session';
import type { SvmItem, User } from '@app/providers/api-service/session.records';
import { NetworkCheckService } from '@app/providers/network-check.service';
import { enterScreen } from '@testing/screen';
import { requestsOf, settle } from '@testing/server';
import { TicketsDashboardTwoComponent } from './tickets-dashboard-two.component';

describe('TicketsDashboardTwoComponent', () => {
  const svms = [1, 2, 3].map((i): SvmItem => ({ svm_id: i, svm_nm: `S${i}`, pstn_id: `80${i}` as never }));
  const network = new Subject<boolean>();

  async function open(user: Partial<User>, svmData: SvmItem[]) {
    TestBed.configureTestingModule({
      providers: [{ provide: NetworkCheckService, useValue: { networkStatus: network } }],
    });
    const session = TestBed.inject(Session);
    session.storeRecord('UsrDtls', { user: { usr_id: 1, pstn_id: 5, lctn: { svm_id: 9 }, ...user } });
    session.storeRecord('svmData', svmData);
    const fixture = TestBed.createComponent(TicketsDashboardTwoComponent);
    enterScreen(fixture);
    await fixture.whenStable();
    return { fixture, session };
  }

  /** Replies to all pending requests, and returns their routes. */
  function reply(data: Record<string, unknown> = {}) {
    return requestsOf(/./).map((request) => {
      const rte = request.url.split('/apiv1/')[1];
      request.flush({ status: 200, data: data[rte] ?? [] });
      return rte;
    });
  }

  const secretary = { roles: { rle_id: 31, hrchy_id: 1 } };
  const commissioner = { roles: { rle_id: 23, hrchy_id: 2 } };

  it('selects the first secretariat when the user has several', async () => {
    const { session } = await open(secretary, svms);
    expect(session.selectedSvm()).toEqual(svms[0]);
    expect(session.user()?.pstn_id).toBe(801);
  });

  it("keeps the user's own secretariat when there is no list of secretariats", async () => {
    const { session } = await open(secretary, []);
    expect(session.selectedSvm()).toBeNull();
    expect(session.user()?.pstn_id).toBe(5);
    expect(reply().sort()).toEqual(['support/grievances/cardData', 'wf/workMontoring/categories/list/0']);
  });

  it('keeps the selected secretariat when the screen is opened again', async () => {
    const { fixture, session } = await open(commissioner, svms);
    session.selectSvm(svms[1]);
    session.selectDepartment({ id: 5, name: 'Roads' });
    fixture.destroy();
    enterScreen(TestBed.createComponent(TicketsDashboardTwoComponent));
    expect([session.selectedSvm(), session.selectedDepartment()?.id]).toEqual([svms[1], 5]);
  });

  it.each([
    ['the current secretariat', { svm_id: 7, svm_nm: 'Lake View', svm_qdrn_cd: '21007' }, '7/21007'],
    ['a secretariat without a code', { svm_id: 7, svm_nm: 'Lake View' }, '7/'],
    ['all secretariats when the user has none', {}, '0/0'],
  ])('loads the figures of %s', async (_, lctn, address) => {
    await open({ ...secretary, lctn }, []);
    reply({
      'wf/workMontoring/categories/list/0': [{ wrk_grp_nm: 'Dogs', options: [{ optn_nm: 'Dogs' }] }],
    });
    await settle();
    expect(reply()).toEqual([`wf/workMontoring/fechdata/${address}`]);
  });

  it.each([
    ['the only department', [{ dprt_id: 4, app_dprt_nm: 'Roads' }], { id: 4, name: 'Roads' }],
    ['all departments when there are several', [{ dprt_id: 4 }, { dprt_id: 5 }], { id: 0, name: 'All' }],
    ['all departments when the list is empty', [], { id: 0, name: 'All' }],
  ])('once the departments have loaded, selects %s', async (_, departments, chosen) => {
    const { session } = await open(commissioner, svms);
    expect(reply({ 'admin/app/dprtmntLst': departments }).sort()).toEqual([
      'CmsnrVst/allcmsnrs',
      'admin/app/dprtmntLst',
      'support/grievances/cardData',
      'wf/workMontoring/categories/list/0',
    ]);
    await settle();
    expect(session.selectedDepartment()).toEqual(chosen);
    const again = ['support/grievances/cardData', `wf/workMontoring/categories/list/${chosen.id}`];
    expect(reply().sort()).toEqual(chosen.id ? again : []);
  });

  it.each([
    ['the same department if it still exists', [{ dprt_id: 4 }, { dprt_id: 5 }], 5],
    ['all departments if the selected one no longer exists', [{ dprt_id: 4 }, { dprt_id: 6 }], 0],
  ])('after a reconnect, selects %s', async (_, departments, chosen) => {
    const { session } = await open(commissioner, svms);
    const list = 'admin/app/dprtmntLst';
    reply({ [list]: [{ dprt_id: 4 }, { dprt_id: 5, app_dprt_nm: 'Roads' }] });
    await settle();
    reply();
    session.selectDepartment({ id: 5, name: 'Roads' });
    network.next(true);
    const requestedRoutes = reply({ [list]: departments });
    await settle();
    expect(session.selectedDepartment()?.id).toBe(chosen);
    expect([...requestedRoutes, ...reply()]).toContain(`wf/workMontoring/categories/list/${chosen}`);
  });

  it('selects no department when the list of departments arrives after a logout', async () => {
    const { fixture, session } = await open(commissioner, svms);
    session.clear();
    fixture.destroy();
    reply({ 'admin/app/dprtmntLst': [{ dprt_id: 4 }] });
    await settle();
    expect(session.selectedDepartment()).toBeNull();
    expect(reply()).toEqual([]);
  });

  it('reloads the figures once after a reconnect', async () => {
    const { fixture } = await open(secretary, []);
    reply();
    enterScreen(fixture);
    await settle();
    reply();
    network.next(false);
    expect(reply()).toEqual([]);
    network.next(true);
    expect(reply().length).toBe(2);
    fixture.destroy();
    network.next(true);
    expect(reply()).toEqual([]);
  });
});
