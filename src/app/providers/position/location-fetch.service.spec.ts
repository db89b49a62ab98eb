import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { Subject } from 'rxjs';
import { environment } from '@environment';
import { setForeground } from '@testing/foreground';
import { tapAlertButton, requestOf, until } from '@testing/server';
import { Messages } from '../messages';
import { DeviceApp } from '../device/app';
import { DevicePosition, Fix, NoFixReason } from '../device/position';
import { LocationFetchService } from './location-fetch.service';

const at = (lat: number): Fix => ({ lat, lng: 80, accuracy: 7, time: 0 });

describe('LocationFetchService', () => {
  const wait = (ms = 100) => vi.advanceTimersByTimeAsync(ms);
  const open = async (url: string) => {
    await TestBed.inject(Router).navigateByUrl(url);
    await wait();
  };
  const flushReply = async (
    reply: object = { status: 200, data: [{ ulb_nm: 'Town', svm_nm: 'Lake View' }] },
  ) => {
    (await until(() => requestOf('CmsnrVst/getlatlong', 'POST'))).flush(reply);
    await wait();
  };

  let first: Fix | NoFixReason;
  let readings: Subject<Fix | NoFixReason>;
  let fixRequests: number;
  let allowed: boolean;
  let resume: (() => void) | undefined;
  let service: LocationFetchService;

  beforeEach(() => {
    vi.useFakeTimers();
    environment.production = true;
    first = at(16);
    readings = new Subject();
    fixRequests = 0;
    allowed = false;
    const device = {
      platform: 'android',
      getLocation: async () => (fixRequests++, first),
      watchLocation: () => readings,
      isAllowed: async () => allowed,
      openSettings: () => undefined,
    };
    const app = { onNextResume: (act: () => void) => (resume = act) };
    TestBed.configureTestingModule({
      providers: [
        { provide: DevicePosition, useValue: device },
        { provide: DeviceApp, useValue: app },
      ],
    });
    const followed = ['parks', 'public-wells'].map((path) => ({
      path,
      data: { tracksLocation: true },
      children: [],
    }));
    TestBed.inject(Router).resetConfig([...followed, { path: '**', children: [] }]);
    service = TestBed.inject(LocationFetchService);
  });

  it('lctndtas$ is updated at most every 10 s', async () => {
    vi.setSystemTime(new Date(2025, 0, 5, 9, 30));
    await open('/parks');
    await flushReply();
    expect(service.lctndtas$()).toEqual({
      starttime: '05-01-2025 09:30:00',
      time: '05-01-2025 09:30:00',
      latitude: 16,
      longitude: 80,
      ulb_nm: 'Town',
      svm_nm: 'Lake View',
      accuracy: 7,
    });
    expect(service.locationStatus$()).toEqual({ isLocationFetching: false, locationStatus: 'green' });

    await wait(9000);
    readings.next(at(17));
    await wait(1000);
    readings.next(at(18));
    await flushReply();
    expect(service.lctndtas$()).toMatchObject({ latitude: 18, time: '05-01-2025 09:30:10' });
  });

  it('requests the location again when the device reports none for 15 s', async () => {
    await open('/parks');
    await flushReply();
    await wait(14_000);
    readings.next('missing');
    await wait(14_000);
    expect(fixRequests).toBe(1);
    await wait(1000);
    expect(fixRequests).toBe(2);
    await flushReply();
  });

  it("keeps the location while the device doesn't move", async () => {
    const toast = vi.spyOn(TestBed.inject(Messages), 'toast');
    await open('/parks');
    await flushReply();
    for (let i = 0; i < 10; i++) {
      await wait(10_000);
      readings.next('missing');
      readings.next(first);
    }
    expect(service.recentNamedLocation()?.latitude).toBe(16);
    expect(service.locationStatus$()).toEqual({ isLocationFetching: false, locationStatus: 'green' });
    expect(toast.mock.calls.filter(([text]) => text)).toEqual([]);
    await open('/userlogin');
    expect(service.recentNamedLocation()).toBeUndefined();
  });

  it('recentLocation() returns undefined for an old location after the clock is set back', async () => {
    await open('/parks');
    await flushReply();
    expect([service.recentNamedLocation()?.latitude, service.recentLocation()?.lat]).toEqual([16, 16]);
    vi.setSystemTime(Date.now() - 3_600_000);
    const run = performance.now();
    vi.spyOn(performance, 'now').mockReturnValue(run + 40_000);
    expect([service.recentNamedLocation(), service.recentLocation()]).toEqual([undefined, undefined]);
  });

  it('trackOnThisScreen() tracks the location on a screen without tracksLocation', async () => {
    await open('/benches/add');
    expect(fixRequests).toBe(0);
    service.trackOnThisScreen();
    await flushReply();
    expect(service.lctndtas$()?.svm_nm).toBe('Lake View');
    expect(await service.lookUpPlaceNames(at(16))).toMatchObject({ latitude: 16, svm_nm: 'Lake View' });
    const sample = service.lookUpPlaceNames(at(17));
    await flushReply({ status: 200, data: [{ ulb_nm: 'Town', svm_nm: 'Mill Street' }] });
    expect(await sample).toMatchObject({ latitude: 17, svm_nm: 'Mill Street' });
    await open('/benches');
    expect(readings.observed).toBe(false);
  });

  it.each([
    ['reports nothing', undefined],
    ['finds no location', 'missing'],
  ] as const)('latestLocation() returns undefined when the phone %s for 15 s', async (_, reading) => {
    await open('/parks');
    await flushReply();
    await wait(10_000);
    readings.next(at(17));
    await flushReply();
    first = 'missing';
    for (let i = 0; i < 2; i++) {
      await wait(8000);
      if (reading) readings.next(reading);
    }
    expect([service.latestLocation(), service.recentLocation()]).toEqual([undefined, undefined]);
    readings.next(at(18));
    expect(service.recentLocation()?.lat).toBe(18);
  });

  it.each(['/userlogin', '/parks?page=2', '/parks/', '/Parks'])(
    'stops tracking when the address changes from /parks to %s',
    async (url) => {
      await open('/parks');
      const lookup = requestOf('CmsnrVst/getlatlong', 'POST');
      await open(url);
      lookup.flush({ status: 200, data: [] });
      await wait(20_000);
      expect(readings.observed).toBe(false);
      expect(service.lctndtas$()).toBeUndefined();
      expect(service.locationStatus$()).toEqual({ isLocationFetching: false, locationStatus: 'red' });
    },
  );

  it('stops tracking while the app is in the background', async () => {
    await open('/parks');
    await flushReply();
    setForeground(false);
    await wait(60_000);
    expect([fixRequests, readings.observed]).toEqual([1, false]);
    first = at(17);
    setForeground(true);
    await flushReply();
    expect(service.lctndtas$()?.latitude).toBe(17);
  });

  it('keeps tracking when the next screen needs the location, too', async () => {
    await open('/parks');
    await flushReply();
    await open('/public-wells');
    service.checkGPSPermission();
    service.checkGPSPermission();
    await flushReply();
    expect(fixRequests).toBe(2);
    expect(readings.observed).toBe(true);
    expect(service.locationStatus$().locationStatus).toBe('green');
  });

  it('shows one alert when the location is denied', async () => {
    first = 'denied';
    await open('/parks');
    expect(service.locationStatus$()).toEqual({ isLocationFetching: false, locationStatus: 'red' });
    expect(service.refusal()).toBe('denied');
    await tapAlertButton('Cancel');
    await wait();
    await until(() => expect(document.querySelector('ion-alert')).toBeNull());
    expect(fixRequests).toBe(1);
  });

  it('latestLocation() returns a location from watchLocation() while getLocation() is still running', async () => {
    allowed = true;
    let answerNow!: (fix: Fix) => void;
    const slow = new Promise<Fix>((resolve) => (answerNow = resolve));
    vi.spyOn(TestBed.inject(DevicePosition), 'getLocation').mockReturnValue(slow);
    await open('/parks');
    readings.next(at(15));
    expect(service.latestLocation()?.lat).toBe(15);
    expect(service.recentLocation()?.lat).toBe(15);
    answerNow(at(16));
    await flushReply();
    expect(service.lctndtas$()?.latitude).toBe(16);
    readings.next(at(17));
    expect(service.latestLocation()?.lat).toBe(17);
  });

  it('recentLocation() returns undefined after the phone has slept for an hour', async () => {
    await open('/parks');
    await flushReply();
    vi.setSystemTime(Date.now() + 3_600_000);
    expect(service.recentLocation()).toBeUndefined();
    readings.next('missing');
    expect(service.latestLocation()).toBeUndefined();
  });

  it('requests the location again when the user returns from the settings', async () => {
    first = 'denied';
    await open('/parks');
    await tapAlertButton('Open Settings');
    first = at(16);
    await until(() => resume!());
    await flushReply();
    expect(service.lctndtas$()?.latitude).toBe(16);
  });

  it('shows no second alert on the next screen when the location is denied', async () => {
    const question = vi.spyOn(TestBed.inject(Messages), 'confirm').mockResolvedValue(undefined);
    first = 'denied';
    await open('/parks');
    await open('/public-wells');
    expect(service.locationStatus$()).toEqual({ isLocationFetching: false, locationStatus: 'red' });
    expect([question.mock.calls.length, fixRequests]).toEqual([1, 1]);
    service.checkGPSPermission();
    await wait();
    expect([question.mock.calls.length, fixRequests]).toEqual([2, 2]);

    allowed = true;
    first = at(16);
    await open('/parks');
    await flushReply();
    expect(service.lctndtas$()?.latitude).toBe(16);
  });

  it("locationStatus$ turns orange when the place names can't be loaded for 30 s", async () => {
    await open('/parks');
    await flushReply();
    const colours: string[] = [];
    for (const lat of [17, 18, 19, 20]) {
      await wait(10_000);
      readings.next(at(lat));
      (await until(() => requestOf('CmsnrVst/getlatlong', 'POST'))).error();
      await wait();
      colours.push(service.locationStatus$().locationStatus);
    }
    expect(colours).toEqual(['green', 'green', 'orange', 'orange']);
    expect(service.lctndtas$()?.latitude).toBe(16);
    expect(service.recentNamedLocation()).toBeUndefined();
    await wait(10_000);
    readings.next(at(21));
    await flushReply();
    expect(service.recentNamedLocation()?.latitude).toBe(21);
  });

  it("requests the location only once while the phone's location is switched off", async () => {
    first = 'off';
    await open('/parks');
    await wait(20_000);
    expect(service.locationStatus$()).toEqual({ isLocationFetching: false, locationStatus: 'orange' });
    expect(fixRequests).toBe(1);
  });

  it('shows one toast when the server refuses the place names twice', async () => {
    const toast = vi.spyOn(TestBed.inject(Messages), 'toast');
    await open('/parks');
    await flushReply({ status: 500, message: 'Outside the state' });
    await wait(10_000);
    readings.next(at(17));
    await flushReply({ status: 500, message: 'Outside the state' });
    expect(toast.mock.calls.map(([text]) => text)).toEqual(['Outside the state']);
    expect(service.lctndtas$()).toBeUndefined();
    await wait(10_000);
    readings.next(at(18));
    await flushReply();
    expect(service.lctndtas$()?.latitude).toBe(18);
  });
});
