import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { requestOf, requestsOf, settle, until } from '@testing/server';
import { encodeRecord } from '@app/providers/api-service/base64';
import { Session } from '@app/providers/api-service/session';
import { PushNotificationsService } from '@app/providers/push-notifications.service';
import { LoginFlow } from './login-flow';

const LOGIN = 'auth2/admin/app/new/login';
const POSITION = 'auth2/admin/Position/login';
const positions = [{ pstn_id: 1, pstn_nm: 'వార్డు', extra: 'kept' }, { pstn_id: 2 }];
const user = { usr_id: 7, fst_nm: 'రవి' };

describe('LoginFlow', () => {
  let session: Session;
  let loginFlow: LoginFlow;
  const address = () => TestBed.inject(Router).url;

  beforeEach(() => {
    TestBed.configureTestingModule({
      providers: [{ provide: PushNotificationsService, useValue: { getToken: async () => undefined } }],
    });
    session = TestBed.inject(Session);
    loginFlow = TestBed.inject(LoginFlow);
    session.store('x-access-token', `a.${encodeRecord({ PstnsList: positions })}.c`);
    session.store('pstnLgn', '1');
    session.storeRecord('svmData', [{ svm_id: 99 }]);
  });

  async function login(reply: object | null) {
    const failure = loginFlow.login(LOGIN, { username: 'ravi' });
    const request = requestOf(LOGIN, 'POST');
    expect(request.body).toEqual({ data: { username: 'ravi', app: 'app' } });
    if (reply) request.flush(reply);
    else request.error();
    return failure;
  }

  it.each([
    [
      'the password change when the server demands one',
      { user: { ...user, chnge_pwd_in: '1' }, PstnsList: positions },
      '/login/updatepassword',
    ],
    ['the list of positions when there are several', { user, PstnsList: positions }, '/pstn'],
  ])('login() opens %s', async (_, data, screen) => {
    await login({ status: 200, data });
    expect(address()).toBe(screen);
    expect(session.account()).toEqual(data);
    expect([session.hasPosition(), session.svmData()]).toEqual([false, undefined]);
  });

  it('stores the new token that the server returns when the app reports its version', async () => {
    await login({ status: 200, data: { user, PstnsList: positions } });
    requestOf('admin/app/user/update/loging', 'POST').flush({}, { token: 'new' });
    await until(() => expect(session.storedText('x-access-token')()).toBe('new'));
  });

  it('opens the next screen after login when reporting the app version fails', async () => {
    await login({ status: 200, data: { user, PstnsList: positions } });
    requestOf('admin/app/user/update/loging', 'POST').flush({}, { status: 403 });
    await settle();
    expect([session.user()?.usr_id, address()]).toEqual([user.usr_id, '/pstn']);
  });

  it.each([
    ['one position', positions.slice(0, 1)],
    ['no position', []],
  ])('selects the first position in the token when the login reply lists %s', async (_, PstnsList) => {
    login({ status: 200, data: { user, PstnsList } });
    await settle();
    const request = requestOf(POSITION, 'POST');
    expect(request.body).toEqual({ data: { position: positions[0], user: 7 } });
    expect(session.hasPosition()).toBe(false);

    const record = { user: { ...user, roles: { rle_id: 1000013 }, lctn: { svmData: [{ svm_id: 5 }] } } };
    request.flush({ data: record });
    await until(() => expect(address()).toBe('/wastemanagment/state-home'));
    expect([session.hasPosition(), session.account(), session.svmData()]).toEqual([
      true,
      record,
      [{ svm_id: 5 }],
    ]);
  });

  it('does not register the phone for a user who has already logged out', async () => {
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

  it('shows an error when the token contains no position', async () => {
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
    ['is refused', { status: 500, message: 'Position closed' }, 'Position closed'],
    [
      'has a reply without a user',
      { status: 200, data: {} },
      'Failed to login. Please contact the administrator.',
    ],
    ['gets no reply', null, 'Failed to login. Please contact the administrator.'],
  ])('stores nothing when the login to a position %s', async (_, reply, text) => {
    session.remove('pstnLgn', 'svmData');
    const before = { ...localStorage };
    const from = address();
    const done = loginFlow.loginToPosition(positions[0], 7);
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
    ['is refused', { status: 411, message: 'Wrong password' }, { status: 411, text: 'Wrong password' }],
    ['has an empty reply', { status: 200 }, { status: 200, text: 'Incorrect username or password.' }],
    ['gets no reply', null, { text: 'Failed to login. Please contact the administrator.' }],
  ])('returns the error text when the login %s', async (_, reply, failure) => {
    expect(await login(reply)).toEqual(failure);
    expect(session.account()).toBeUndefined();
  });
});
