import { TestBed } from '@angular/core/testing';
import { environment } from '@environment';
import { expectNoRequests, requestOf, settle } from '@testing/server';
import { Session } from './api-service/session';
import { DeviceApp } from './device/app';
import { DevicePush } from './device/push';
import { ORGANISATION_NAMES } from './names';
import { PushNotificationsService } from './push-notifications.service';

describe('PushNotificationsService', () => {
  const ROUTE = 'alerts/update-app-last-refresh';
  let allowed: boolean;
  let registered: (token: string) => void;
  let refused: () => void;
  let register: () => Promise<void>;
  let push: PushNotificationsService;

  beforeEach(() => {
    environment.production = true;
    allowed = true;
    register = async () => void setTimeout(() => registered('token-1'));
    TestBed.configureTestingModule({
      providers: [
        { provide: DeviceApp, useValue: { version: async () => '2.1' } },
        {
          provide: DevicePush,
          useValue: {
            requestPermission: async () => allowed,
            register: () => register(),
            onRegistered: (act: typeof registered) => (registered = act),
            onRegistrationError: (act: typeof refused) => (refused = act),
          },
        },
      ],
    });
    push = TestBed.inject(PushNotificationsService);
  });

  afterEach(expectNoRequests);

  const login = (record: object) => TestBed.inject(Session).storeRecord('UsrDtls', record);

  it.each([
    ['a user', { user: { usr_id: 7 } }, 7],
    ['a user with two ids', { usr_id: 8, user: { usr_id: 7 } }, 8],
    ['a citizen', { user: { ctzn_id: 9 } }, 9],
  ])('getToken() sends the token of %s to the server', async (_, record, app_lgn_usr_id) => {
    login(record);
    expect(await push.getToken()).toBe('token-1');
    await settle();
    const sent = requestOf(ROUTE, 'POST');
    expect(sent.data).toEqual({
      app_lgn_usr_id,
      app_id: 13,
      app_title: ORGANISATION_NAMES.citizensApp,
      app_vrsn: '2.1',
      app_psh_ntfy_tkn: 'token-1',
      ctzn_in: 1,
    });
  });

  it('getToken() sends nothing to the server when nobody is logged in', async () => {
    expect(await push.getToken()).toBe('token-1');
    await settle();
  });

  it('getToken() returns undefined when push notifications are denied', async () => {
    login({ user: { usr_id: 7 } });
    allowed = false;
    register = () => expect.fail('registered without permission');
    expect(await push.getToken()).toBeUndefined();
  });

  it('getToken() returns null when the registration fails', async () => {
    login({ user: { usr_id: 7 } });
    register = async () => refused();
    expect(await push.getToken()).toBeNull();
    await settle();
  });
});
