import { TestBed } from '@angular/core/testing';
import { Session } from './api-service/session';
import { KeyValueStore } from './device/key-value-store';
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
    session.chooseSvm({ svm_id: 5, svm_nm: 'Lake View' });
    session.chooseDepartment({ id: 3, name: 'Water' });
    localStorage.setItem('loggedin', 'eWVz');
    await TestBed.inject(KeyValueStore).set('water-records', [1]);
  });

  it('leaves nothing of the user after logout', async () => {
    expect(session.open()).toBe(true);
    await TestBed.inject(SignOut).logout();
    expect(localStorage.length).toBe(0);
    expect(await TestBed.inject(KeyValueStore).get('water-records')).toBeUndefined();
    expect([session.record(), session.menu(), session.svmData()]).toEqual([undefined, undefined, undefined]);
    expect([session.svm(), session.department(), session.open()]).toEqual([null, null, false]);
  });
});
