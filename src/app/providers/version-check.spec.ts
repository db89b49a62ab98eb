import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { environment } from '@environment';
import { expectNoRequests, requestOf, requestsOf, settle, tap, until } from '@testing/server';
import { encodeRecord } from './api-service/base64';
import { Session } from './api-service/session';
import { DeviceApp } from './device/app';
import { KeyValueStore } from './device/key-value-store';
import { Screens } from './screens/screens';
import { VersionCheck } from './version-check';

describe('VersionCheck', () => {
  const FORCED = 'admin/app/user/force/logout';
  const address = () => TestBed.inject(Router).url;

  beforeEach(() => {
    environment.production = true;
    TestBed.configureTestingModule({
      providers: [{ provide: DeviceApp, useValue: { os: 'ios', version: async () => '2.1' } }],
    });
    localStorage.setItem('UsrDtls', 'e30=');
  });

  afterEach(expectNoRequests);

  async function check(...data: object[]) {
    const done = TestBed.inject(VersionCheck).run();
    await settle();
    requestOf('open/app/version-detail/1000005/2.1/ios').flush({ status: 200, data });
    return done;
  }

  it('opens the update notice with its text, whatever else is asked', async () => {
    const notice = { shw_updt_in: '1', frc_lgt_in: 1, ntce_msg_tx: '<b>New</b>' };
    await check(notice);
    await until(() => expect(address()).toBe('/update'));
    expect(TestBed.inject(Screens).recordOf('/update')).toEqual(notice);
  });

  it.each([[[]], [[{ shw_updt_in: 0, frc_lgt_in: 0 }]]])('lets the user go on after %j', async (rows) => {
    await check(...rows);
    expect(address()).toBe('/');
  });

  it.each([
    ['comes back after the login, unless the user has skipped it', [{ shw_updt_in: 1 }], '/update', '/parks'],
    ['that there is none is not asked for again', [], '/parks', '/parks'],
  ])('a notice %s', async (_, rows, address1, address2) => {
    const login = async () => {
      const session = TestBed.inject(Session);
      session.openPosition({ user: { usr_id: 7 } });
      await TestBed.inject(Router).navigateByUrl('/parks');
      await settle();
      for (const asked of requestsOf(/version-detail/)) asked.flush({ status: 200, data: rows });
      await settle();
    };
    await check(...rows);
    await login();
    await until(() => expect(address()).toBe(address1));
    TestBed.inject(VersionCheck).isRead = true;
    await login();
    expect(address()).toBe(address2);
  });

  it('keeps the notice back while a login is half-way', async () => {
    localStorage.setItem('UsrDtls', encodeRecord({ user: { usr_id: 7 } }));
    await check({ shw_updt_in: 1 });
    expect(address()).toBe('/');
  });

  it('logs out when the server demands it, without a second message; what was entered waits', async () => {
    const store = TestBed.inject(KeyValueStore);
    await store.clear();
    await store.set('entry/7/501/ticket/typed', 'Half a text');
    const done = check({ frc_lgt_in: 1 });
    const forced = await until(() => requestOf(FORCED));
    forced.flush({ status: 200, data: [{ frce_lg_out_in: 1, frc_lgt_msg_tx: 'Moved' }] });
    await until(() => expect(document.querySelector('ion-alert')!.message).toBe('Moved'));
    await tap(() => document.querySelector<HTMLElement>('ion-alert .alert-button'));
    await done;
    expect([address(), localStorage.length]).toEqual(['/userlogin', 0]);
    expect(await store.keys()).toHaveLength(1);
    expect(document.querySelector('ion-toast')).toBeNull();
  });
});
