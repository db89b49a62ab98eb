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

  it('opens the update screen when the server demands an update', async () => {
    const notice = { shw_updt_in: '1', frc_lgt_in: 1, ntce_msg_tx: '<b>New</b>' };
    await check(notice);
    await until(() => expect(address()).toBe('/update'));
    expect(TestBed.inject(Screens).recordOf('/update')).toEqual(notice);
  });

  it.each([
    ['is empty', []],
    ['demands nothing', [{ shw_updt_in: 0, frc_lgt_in: 0 }]],
  ])('stays on the current screen when the reply %s', async (_, rows) => {
    await check(...rows);
    expect(address()).toBe('/');
  });

  it.each([
    ['opens again after a login', [{ shw_updt_in: 1 }], '/update', '/parks'],
    ['stays closed when the installed version is up to date', [], '/parks', '/parks'],
  ])('the update screen %s', async (_, rows, address1, address2) => {
    const login = async () => {
      const session = TestBed.inject(Session);
      session.storePosition({ user: { usr_id: 7 } });
      await TestBed.inject(Router).navigateByUrl('/parks');
      await settle();
      for (const asked of requestsOf(/version-detail/)) asked.flush({ status: 200, data: rows });
      await settle();
    };
    await check(...rows);
    await login();
    await until(() => expect(address()).toBe(address1));
    TestBed.inject(VersionCheck).isDone = true;
    await login();
    expect(address()).toBe(address2);
  });

  it('opens no update screen during a login', async () => {
    localStorage.setItem('UsrDtls', encodeRecord({ user: { usr_id: 7 } }));
    await check({ shw_updt_in: 1 });
    expect(address()).toBe('/');
  });

  it('logs the user out when the server demands it', async () => {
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
