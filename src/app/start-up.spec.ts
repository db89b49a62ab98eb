import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { provideServiceWorker } from '@angular/service-worker';
import { expectNoRequests, requestOf, settle, until } from '@testing/server';
import { Session } from './providers/api-service/session';
import { DeviceApp } from './providers/device/app';
import { DevicePush } from './providers/device/push';
import { NetworkCheckService } from './providers/network-check.service';
import { startUp } from './start-up';

describe('startUp', () => {
  const VERSION = 'admin/app/user/update/loging';
  const USAGE = 'cityapp/admin/appusage';
  let session: Session;
  let pause: (() => void) | undefined;
  let follows: boolean;

  beforeEach(() => {
    pause = undefined;
    follows = false;
    const device = {
      version: async () => '2.1',
      onPause: (act: () => void) => (pause = act),
      onResume: () => undefined,
    };
    TestBed.configureTestingModule({
      providers: [{ provide: DeviceApp, useValue: device }, provideServiceWorker('', { enabled: false })],
    });
    vi.spyOn(TestBed.inject(NetworkCheckService), 'startMonitoring').mockImplementation(() => {
      follows = true;
    });
    session = TestBed.inject(Session);
    session.storeRecord('UsrDtls', { user: { usr_id: 7 } });
  });

  afterEach(expectNoRequests);

  /** Starts the app, and waits until `startBackgroundServices()` has run. */
  const start = async () => {
    TestBed.runInInjectionContext(startUp);
    expect(follows).toBe(false);
    await TestBed.inject(Router).navigateByUrl('/');
    await until(() => expect(follows).toBe(true));
    await settle();
  };

  it('reports the use of the app while a user is logged in', async () => {
    session.store('pstnLgn', '1');
    await start();
    expect(session.user()?.usr_id).toBe(7);
    expect(requestOf(VERSION, 'POST').body).toEqual({ data: '2.1' });
    pause!();
    expect(requestOf(USAGE, 'POST').body).toEqual({ data: { action: 'close' } });
    session.clear();
    pause!();
  });

  it('sends nothing when nobody is logged in', async () => {
    const asks = vi.spyOn(TestBed.inject(DevicePush), 'requestPermission');
    session.clear();
    await start();
    expect(pause).toBeUndefined();
    expect(asks).not.toHaveBeenCalled();
  });
});
