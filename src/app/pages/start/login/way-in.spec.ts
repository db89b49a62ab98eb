import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { requestOf, requestsOf, settle, until } from '@testing/server';
import { encodeRecord } from '@app/providers/api-service/base64';
import { Session } from '@app/providers/api-service/session';
import { PushNotificationsService } from '@app/providers/push-notifications.service';
import { WayIn } from './way-in';

const LOGIN = 'auth2/admin/app/new/login';
const POSITION = 'auth2/admin/Position/login';
const positions = [{ pstn_id: 1, pstn_nm: 'వార్డు', extra: 'kept' }, { pstn_id: 2 }];
const user = { usr_id: 7, fst_nm: 'రవి' };

describe('WayIn', () => {
  let session: Session;
  let wayIn: WayIn;
  const address = () => TestBed.inject(Router).url;

  beforeEach(() => {
    TestBed.configureTestingModule({
      providers: [{ provide: PushNotificationsService, useValue: { getToken: async () => undefined } }],
    });
    session = TestBed.inject(Session);
    wayIn = TestBed.inject(WayIn);
    session.store('x-access-token', `a.${encodeRecord({ PstnsList: positions })}.c`);
    session.store('pstnLgn', '1');
    session.storeRecord('svmData', [{ svm_id: 99 }]);
  });

  async function login(reply: object | null) {
    const trouble = wayIn.login(LOGIN, { username: 'ravi' });
    const request = requestOf(LOGIN, 'POST');
    expect(request.body).toEqual({ data: { username: 'ravi', app: 'app' } });
    if (reply) request.flush(reply);
    else request.error();
    return trouble;
  }

  it.each([
    [
      'the password change',
      { user: { ...user, chnge_pwd_in: '1' }, PstnsList: positions },
      '/login/updatepassword',
    ],
    ['the choice of a position', { user, PstnsList: positions }, '/pstn'],
  ])('leads to %s, and not past it after a restart', async (_, data, screen) => {
    await login({ status: 200, data });
    expect(address()).toBe(screen);
    expect(session.record()).toEqual(data);
    expect([session.hasPosition(), session.svmData()]).toEqual([false, undefined]);
  });

  it('uses the token that the reply to the version report renews', async () => {
    await login({ status: 200, data: { user, PstnsList: positions } });
    requestOf('admin/app/user/update/loging', 'POST').flush({}, { token: 'new' });
    await until(() => expect(session.text('x-access-token')()).toBe('new'));
  });

  it('goes on if the server refuses the version report', async () => {
    await login({ status: 200, data: { user, PstnsList: positions } });
    requestOf('admin/app/user/update/loging', 'POST').flush({}, { status: 403 });
    await settle();
    expect([session.user()?.usr_id, address()]).toEqual([user.usr_id, '/pstn']);
  });

  it.each([[positions.slice(0, 1)], [[]]])('logs a single position in by itself: %j', async (PstnsList) => {
    login({ status: 200, data: { user, PstnsList } });
    await settle();
    const request = requestOf(POSITION, 'POST');
    expect(request.body).toEqual({ data: { position: positions[0], user: 7 } });
    expect(session.hasPosition()).toBe(false);

    const record = { user: { ...user, roles: { rle_id: 1000013 }, lctn: { svmData: [{ svm_id: 5 }] } } };
    request.flush({ data: record });
    await until(() => expect(address()).toBe('/wastemanagment/state-home'));
    expect([session.hasPosition(), session.record(), session.svmData()]).toEqual([
      true,
      record,
      [{ svm_id: 5 }],
    ]);
  });

  it("shows nobody's notices on a phone that has somebody else by the time it is registered", async () => {
    let register!: (token: string) => void;
    const token = new Promise<string>((done) => (register = done));
    const asked = vi.spyOn(TestBed.inject(PushNotificationsService), 'getToken').mockReturnValue(token);
    await login({ status: 200, data: { user, PstnsList: positions } });
    session.clear();
    await login({ status: 200, data: { user: { ...user, usr_id: 8 }, PstnsList: positions } });
    await until(() => expect(asked).toHaveBeenCalledTimes(2));
    register('abc');
    const users: number[] = [];
    await until(() => {
      const reports = requestsOf('alerts/update-app-last-refresh');
      users.push(...reports.map(({ data }) => data.app_lgn_usr_id));
      expect(users).toContain(8);
    });
    expect(users).toEqual([8]);
  });

  it('stays and says so when the token tells no position', async () => {
    session.store('x-access-token', 'unreadable');
    await login({ status: 200, data: { user } });
    await until(() =>
      expect(document.querySelector('ion-toast')?.message).toBe(
        'Failed to login. Please contact the administrator.',
      ),
    );
    expect(session.hasPosition()).toBe(false);
  });

  it.each([
    ['refused', { status: 500, message: 'Position closed' }, 'Position closed'],
    ['without a user', { status: 200, data: {} }, 'Failed to login. Please contact the administrator.'],
    ['lost', null, 'Failed to login. Please contact the administrator.'],
  ])('stays and stores nothing when the position login is %s', async (_, reply, text) => {
    session.remove('pstnLgn', 'svmData');
    const before = { ...localStorage };
    const from = address();
    const done = wayIn.positionLogin(positions[0], 7);
    const request = requestOf(POSITION, 'POST');
    if (reply) request.flush(reply);
    else request.error();
    await done;
    const texts = () => [...document.querySelectorAll('ion-toast')].map(({ message }) => message);
    await until(() => expect(texts()).toEqual([text]));
    expect({ ...localStorage }).toEqual(before);
    expect(address()).toBe(from);
  });

  it.each([
    ['refused', { status: 411, message: 'Wrong password' }, { status: 411, text: 'Wrong password' }],
    ['empty', { status: 200 }, { status: 200, text: 'Incorrect username or password.' }],
    ['lost', null, { text: 'Failed to login. Please contact the administrator.' }],
  ])('tells the form when the login is %s', async (_, reply, trouble) => {
    expect(await login(reply)).toEqual(trouble);
    expect(session.record()).toBeUndefined();
  });
});
