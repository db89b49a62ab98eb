import { TestBed } from '@angular/core/testing';
import { Session } from '../api-service/session';
import { firstScreenAddress } from './first-screen';

describe('firstScreenAddress()', () => {
  const user = (roles?: object) => ({ user: { usr_id: 1, roles: roles as never } });
  const mustChangePassword = { user: { usr_id: 1, chnge_pwd_in: '1' } };
  const byCode = (session: Session) => session.storeRecord('mnuDtls', []);

  it.each<[string, string, (session: Session) => void]>([
    ['a user who is not logged in', '/userlogin', () => undefined],
    ['a user who has to select a position', '/pstn', (it) => it.storeAccount(user())],
    [
      'a user who has to change the password',
      '/login/updatepassword',
      (it) => it.storeAccount(mustChangePassword),
    ],
    [
      'a user who has to change the password after a login by code',
      '/login/updatepassword',
      (it) => {
        it.storeAccount(mustChangePassword);
        byCode(it);
      },
    ],
    [
      'a user without a position after a login by code',
      '/app/tabs/grievances',
      (it) => {
        it.storeAccount(user({ rle_id: 1000013 }));
        byCode(it);
      },
    ],
  ])('for %s, returns %s', (_, address, prepare) => {
    const session = TestBed.inject(Session);
    prepare(session);
    expect(firstScreenAddress(session)).toBe(address);
  });

  it.each([
    ['a role without a special screen', { rle_id: 31 }, '/app/tabs/tickets'],
    ['a position without a role', undefined, '/app/tabs/tickets'],
    ['a plant operator', { rle_id: 1000012 }, '/wastemanagment/selectplant'],
    ['a plant operator whose role id is a text', { rle_id: '1000012' }, '/wastemanagment/selectplant'],
    ['a state waste officer', { rle_id: 1000013 }, '/wastemanagment/state-home'],
    ['a role with a configured screen', { rle_id: 1000013, app_mnu_home_pg: 'parks' }, 'parks'],
    ['a role whose configured screen is empty', { rle_id: 31, app_mnu_home_pg: '' }, '/app/tabs/tickets'],
  ])('returns the address of the start screen for %s', (_, roles, address) => {
    const session = TestBed.inject(Session);
    session.storePosition(user(roles));
    expect(firstScreenAddress(session)).toBe(address);
  });
});
