import { TestBed } from '@angular/core/testing';
import { Session } from '../api-service/session';
import { firstScreen } from './first-screen';

describe('firstScreen', () => {
  const user = (roles?: object) => ({ user: { usr_id: 1, roles: roles as never } });
  const mustChangePassword = { user: { usr_id: 1, chnge_pwd_in: '1' } };
  const byCode = (session: Session) => session.storeRecord('mnuDtls', []);

  it.each<[string, string, (session: Session) => void]>([
    ['nobody', '/userlogin', () => undefined],
    ['who has to choose a position', '/pstn', (it) => it.openAccount(user())],
    ['who has to change the password', '/login/updatepassword', (it) => it.openAccount(mustChangePassword)],
    [
      'the same after a login by code',
      '/login/updatepassword',
      (it) => {
        it.openAccount(mustChangePassword);
        byCode(it);
      },
    ],
    [
      'a login by code',
      '/app/tabs/grievances',
      (it) => {
        it.openAccount(user({ rle_id: 1000013 }));
        byCode(it);
      },
    ],
  ])('leads %s to %s', (_, address, prepare) => {
    const session = TestBed.inject(Session);
    prepare(session);
    expect(firstScreen(session)).toBe(address);
  });

  it.each([
    ['any role', { rle_id: 31 }, '/app/tabs/tickets'],
    ['no role', undefined, '/app/tabs/tickets'],
    ['a plant operator', { rle_id: 1000012 }, '/wastemanagment/selectplant'],
    ['a plant operator, as text', { rle_id: '1000012' }, '/wastemanagment/selectplant'],
    ['a state waste officer', { rle_id: 1000013 }, '/wastemanagment/state-home'],
    ['a role with a page of its own', { rle_id: 1000013, app_mnu_home_pg: 'parks' }, 'parks'],
    ['a role with an empty page', { rle_id: 31, app_mnu_home_pg: '' }, '/app/tabs/tickets'],
  ])('leads a position of %s to its work', (_, roles, address) => {
    const session = TestBed.inject(Session);
    session.openPosition(user(roles));
    expect(firstScreen(session)).toBe(address);
  });
});
