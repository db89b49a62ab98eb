import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { blockStorage } from '@testing/block-storage';
import { until } from '@testing/server';
import { Session } from './api-service/session';
import { DevicePush } from './device/push';
import { KeyValueStore } from './device/key-value-store';
import { Messages } from './messages';
import { SignOut } from './sign-out';

describe('SignOut', () => {
  let session: Session;

  beforeEach(async () => {
    session = TestBed.inject(Session);
    session.store('x-access-token', 'a.b.c');
    session.store('pstnLgn', '1');
    session.store('lng', 'dGU=');
    session.storeRecord('UsrDtls', { user: { usr_id: 7, lctn: { svm_nm: 'పాత బస్తీ' } } });
    session.storeRecord('mnuDtls', [{ mnu_itm_id: 1 }]);
    session.storeRecord('svmData', [{ svm_id: 5 }]);
    session.selectSvm({ svm_id: 5, svm_nm: 'Lake View' });
    session.selectDepartment({ id: 3, name: 'Water' });
    localStorage.setItem('loggedin', 'eWVz');
    const store = TestBed.inject(KeyValueStore);
    await store.clear();
    await store.set('water-records', [1]);
  });

  it('logOut() deletes all data of the user', async () => {
    expect(session.hasPosition()).toBe(true);
    const silences = vi.spyOn(TestBed.inject(DevicePush), 'unregister');
    await TestBed.inject(SignOut).logOut();
    expect(silences).toHaveBeenCalled();
    expect(localStorage.length).toBe(0);
    expect(await TestBed.inject(KeyValueStore).keys()).toEqual([]);
    expect([session.account(), session.menu(), session.svmData()]).toEqual([undefined, undefined, undefined]);
    expect([session.selectedSvm(), session.selectedDepartment(), session.hasPosition()]).toEqual([
      null,
      null,
      false,
    ]);
  });

  it.each<[what: string, keys: (usr_id: number) => string[]]>([
    ['unconfirmed payments', (usr_id) => [`payment/${usr_id}/31`, `unpaid/payment/${usr_id}/31`]],
    ['drafts', (usr_id) => [`entry/${usr_id}/501/bench/ about`, 'svm/501']],
  ])("logOut() asks before it deletes the user's %s", async (_, keysOf) => {
    const store = TestBed.inject(KeyValueStore);
    const confirm = vi.spyOn(TestBed.inject(Messages), 'confirm').mockResolvedValue(true);
    const logOut = async (usr_id: number) => {
      await Promise.all([...keysOf(usr_id), 'payment/8/30'].map((key) => store.set(key, {})));
      await TestBed.inject(SignOut).logOut('userlogin', true);
      return store.keys();
    };
    expect(await logOut(8)).toEqual(keysOf(8));
    expect(confirm).not.toHaveBeenCalled();
    session.storePosition({ user: { usr_id: 8 } });
    expect(await logOut(8)).toEqual([]);
    expect(confirm).toHaveBeenCalledOnce();
  });

  it.each([
    ['lists the unsent forms of the user first', 7, '/not-sent/userlogin'],
    ['does not list unsent forms of other users', 8, '/userlogin'],
  ])('logOut() %s', async (_, usr_id, address) => {
    await TestBed.inject(KeyValueStore).set(`entry/${usr_id}/501/bench/ about`, {});
    await TestBed.inject(SignOut).logOut();
    await until(() => expect(TestBed.inject(Router).url).toBe(address));
  });

  it("logOut() ends the session after 30 s when the phone's storage doesn't respond", async () => {
    const end = await blockStorage();
    vi.useFakeTimers();
    const leaves = TestBed.inject(SignOut).logOut();
    await vi.advanceTimersByTimeAsync(29_900);
    expect(session.hasPosition()).toBe(true);
    await vi.advanceTimersByTimeAsync(200);
    expect(session.hasPosition()).toBe(false);
    await vi.advanceTimersByTimeAsync(200);
    await leaves;
    end();
    const store = TestBed.inject(KeyValueStore);
    await until(async () => expect(await store.keys()).toEqual([]));
  });
});
