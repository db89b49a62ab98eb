import { TestBed } from '@angular/core/testing';
import { requestOf, until } from '@testing/server';
import { Session } from '@app/providers/api-service/session';
import { LoadingOverlay } from '@app/providers/loading-overlay';
import { DraftForm } from '@app/providers/forms/draft-form';
import { WardSvm } from './ward-svm';
import { WardSvmComponent } from './ward-svm.component';

const OWN = { svm_id: 501, svm_nm: 'Gandhi Nagar-1' };
const NEXT = { svm_id: 502, svm_nm: 'Gandhi Nagar-2' };
const LAKE = { svm_id: 503, svm_nm: 'Lake View-3' };
const WARDS = [
  { wrd_id: 11, wrd_nm: 'Ward 1' },
  { wrd_id: 13, wrd_nm: 'Ward 3' },
];

type List = object[] | 'fails' | 'refused';

describe('WardSvm', () => {
  let wardSvm: WardSvm;
  const choice = () => [wardSvm.ward()?.wrd_id, wardSvm.svm()?.svm_id];

  const open = (lctn: object, hrchy_id = 1) => {
    TestBed.inject(Session).storeRecord('UsrDtls', { user: { usr_id: 1, roles: { hrchy_id }, lctn } });
    wardSvm = TestBed.runInInjectionContext(() => new WardSvm());
    TestBed.tick();
  };
  const answer = async (rte: string, list: List, method = 'POST') => {
    const request = await until(() => {
      TestBed.tick();
      return requestOf(rte, method);
    });
    if (list === 'fails') request.error();
    else if (list === 'refused') request.flush({}, { status: 500 });
    else request.flush({ status: 200, data: list });
    await until(() => expect([wardSvm.wards.state(), wardSvm.svms.state()]).not.toContain(undefined));
    await new Promise((done) => setTimeout(done));
  };

  it.each<[what: string, lctn: object, wards: List, svms: List, chosen: (number | undefined)[]]>([
    ["the user's own secretariat", { ...OWN, wrd_id: 11 }, WARDS, [NEXT, OWN], [11, 501]],
    ['the only secretariat of the ward', { wrd_id: 11 }, WARDS, [NEXT], [11, 502]],
    ['no secretariat when the ward has several', { wrd_id: 11 }, WARDS, [NEXT, LAKE], [11, undefined]],
    ["the user's own secretariat when loading fails", { ...OWN, wrd_id: 11 }, 'fails', 'fails', [11, 501]],
  ])('initially selects %s', async (_, lctn, wards, svms, chosen) => {
    open(lctn);
    await answer('open/wards', wards, 'GET');
    await answer('open/ward/sachivalayams/11', svms);
    expect(choice()).toEqual(chosen);
  });

  it('clears the secretariat when the user selects another ward', async () => {
    open({ ...OWN, wrd_id: 11 });
    await answer('open/wards', WARDS, 'GET');
    await answer('open/ward/sachivalayams/11', [OWN, NEXT]);
    wardSvm.selectSvm(NEXT);
    wardSvm.selectWard(WARDS[1]);
    expect(choice()).toEqual([13, undefined]);
    await answer('open/ward/sachivalayams/13', 'fails');
    expect(choice()).toEqual([13, undefined]);
    wardSvm.svms.reload!();
    await answer('open/ward/sachivalayams/13', [LAKE]);
    expect(choice()).toEqual([13, undefined]);
  });

  it('restore() selects no ward when the draft has none', async () => {
    open({ ...OWN, wrd_id: 11 });
    await answer('open/wards', WARDS, 'GET');
    await answer('open/ward/sachivalayams/11', [OWN, NEXT]);
    wardSvm.restore({ ward: null, svm: null });
    expect(choice()).toEqual([undefined, undefined]);
  });

  it('requires no ward from a user who works for a district', async () => {
    open({ svm_id: '502,503' }, 3);
    await answer('open/wards', WARDS, 'GET');
    await answer('open/svmLst', [NEXT, LAKE]);
    const form = TestBed.createComponent(WardSvmComponent);
    form.componentRef.setInput('selection', wardSvm);
    form.autoDetectChanges();
    expect(form.componentInstance.complete()).toBe(false);
    wardSvm.selectSvm(LAKE);
    expect(form.componentInstance.complete()).toBe(true);
    form.componentRef.setInput('alwaysNeedsWard', true);
    expect(form.componentInstance.complete()).toBe(false);

    wardSvm.selectWard(WARDS[0]);
    await answer('open/ward/sachivalayams/11', [NEXT]);
    expect(choice()).toEqual([11, 503]);
    wardSvm.selectSvm(NEXT);
    wardSvm.selectWard(WARDS[1]);
    await answer('open/ward/sachivalayams/13', [LAKE, OWN]);
    expect(choice()).toEqual([13, undefined]);
  });

  it.each<[outcome: string, lctn: object, wards: List, goesOn: boolean]>([
    ['true when the wards have arrived', OWN, WARDS, true],
    ['true when the server refuses the wards', OWN, 'refused', true],
    ['false when the wards cannot be loaded', OWN, 'fails', false],
    ['true without the wards when the user has a ward', { ...OWN, wrd_id: 11 }, 'fails', true],
  ])('prepareToSend() returns %s', async (_, lctn, wards, goesOn) => {
    open(lctn);
    const draftForm = TestBed.runInInjectionContext(() => new DraftForm(() => 'ticket', { place: wardSvm }));
    const isReady = wardSvm.prepareToSend(draftForm);
    expect(TestBed.inject(LoadingOverlay).isShown()).toBe(true);
    await answer('open/wards', wards, 'GET');
    expect(await isReady).toBe(goesOn);
  });

  it('requires a ward after "Try Again" has loaded the wards', async () => {
    open(OWN);
    const form = TestBed.createComponent(WardSvmComponent);
    form.componentRef.setInput('selection', wardSvm);
    form.autoDetectChanges();
    const text = () => form.nativeElement.textContent;
    await answer('open/wards', 'fails', 'GET');
    await until(() => expect(text()).toContain('Not all wards'));
    expect(form.componentInstance.complete()).toBe(true);

    form.nativeElement.querySelector('ion-button').click();
    await answer('open/wards', WARDS, 'GET');
    await until(() => expect(text()).not.toContain('Not all wards'));
    expect(form.componentInstance.complete()).toBe(false);
    await until(() => expect(text()).toContain('Please select the Ward'));
  });
});
