import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { Session } from '@app/providers/api-service/session';
import type { SvmItem, User } from '@app/providers/api-service/session.records';
import { NetworkCheckService } from '@app/providers/network-check.service';
import { enter } from '@testing/screen';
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
    enter(fixture);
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

  it('starts with the first secretariat, whose position the user then has', async () => {
    const { session } = await open(secretary, svms);
    expect(session.svm()).toEqual(svms[0]);
    expect(session.user()?.pstn_id).toBe(801);
  });

  it("starts with the user's own secretariat where there is no choice", async () => {
    const { session } = await open(secretary, []);
    expect(session.svm()).toBeNull();
    expect(session.user()?.pstn_id).toBe(5);
    expect(reply().sort()).toEqual(['support/grievances/cardData', 'wf/workMontoring/categories/list/0']);
  });

  it('keeps the secretariat and the department that were chosen before it was opened again', async () => {
    const { fixture, session } = await open(commissioner, svms);
    session.chooseSvm(svms[1]);
    session.chooseDepartment({ id: 5, name: 'Roads' });
    fixture.destroy();
    enter(TestBed.createComponent(TicketsDashboardTwoComponent));
    expect([session.svm(), session.department()?.id]).toEqual([svms[1], 5]);
  });

  it.each([
    ['the secretariat in use', { svm_id: 7, svm_nm: 'Lake View', svm_qdrn_cd: '21007' }, '7/21007'],
    ['one without a code', { svm_id: 7, svm_nm: 'Lake View' }, '7/'],
    ['all where there is none', {}, '0/0'],
  ])('asks for the figures of %s', async (_, lctn, address) => {
    await open({ ...secretary, lctn }, []);
    reply({
      'wf/workMontoring/categories/list/0': [{ wrk_grp_nm: 'Dogs', options: [{ optn_nm: 'Dogs' }] }],
    });
    await settle();
    expect(reply()).toEqual([`wf/workMontoring/fechdata/${address}`]);
  });

  it.each([
    ['the only department', [{ dprt_id: 4, app_dprt_nm: 'Roads' }], { id: 4, name: 'Roads' }],
    ['all of several', [{ dprt_id: 4 }, { dprt_id: 5 }], { id: 0, name: 'All' }],
    ['all where there is none', [], { id: 0, name: 'All' }],
  ])('loads all without waiting for the departments, then chooses %s', async (_, departments, chosen) => {
    const { session } = await open(commissioner, svms);
    expect(reply({ 'admin/app/dprtmntLst': departments }).sort()).toEqual([
      'CmsnrVst/allcmsnrs',
      'admin/app/dprtmntLst',
      'support/grievances/cardData',
      'wf/workMontoring/categories/list/0',
    ]);
    await settle();
    expect(session.department()).toEqual(chosen);
    const again = ['support/grievances/cardData', `wf/workMontoring/categories/list/${chosen.id}`];
    expect(reply().sort()).toEqual(chosen.id ? again : []);
  });

  it.each([
    ['keeps the chosen department', [{ dprt_id: 4 }, { dprt_id: 5 }], 5],
    ['goes back to all when the chosen department is gone', [{ dprt_id: 4 }, { dprt_id: 6 }], 0],
  ])('%s when the connection is back', async (_, departments, chosen) => {
    const { session } = await open(commissioner, svms);
    const list = 'admin/app/dprtmntLst';
    reply({ [list]: [{ dprt_id: 4 }, { dprt_id: 5, app_dprt_nm: 'Roads' }] });
    await settle();
    reply();
    session.chooseDepartment({ id: 5, name: 'Roads' });
    network.next(true);
    const requestedRoutes = reply({ [list]: departments });
    await settle();
    expect(session.department()?.id).toBe(chosen);
    expect([...requestedRoutes, ...reply()]).toContain(`wf/workMontoring/categories/list/${chosen}`);
  });

  it('chooses nothing after a logout', async () => {
    const { fixture, session } = await open(commissioner, svms);
    session.clear();
    fixture.destroy();
    reply({ 'admin/app/dprtmntLst': [{ dprt_id: 4 }] });
    await settle();
    expect(session.department()).toBeNull();
    expect(reply()).toEqual([]);
  });

  it('loads once when the connection is back, and no more once it is closed', async () => {
    const { fixture } = await open(secretary, []);
    reply();
    enter(fixture);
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
