import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { Subject } from 'rxjs';
import { environment } from '@environment';
import { setForeground } from '@testing/foreground';
import { answer, requestOf, until } from '@testing/server';
import { Messages } from '../messages';
import { DeviceApp } from '../device/app';
import { DevicePosition, Fix, NoFix } from '../device/position';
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

  let first: Fix | NoFix;
  let readings: Subject<Fix | NoFix>;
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
      fix: async () => (fixRequests++, first),
      watch: () => readings,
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
      data: { followed: true },
      children: [],
    }));
    TestBed.inject(Router).resetConfig([...followed, { path: '**', children: [] }]);
    service = TestBed.inject(LocationFetchService);
  });

  it('takes the first fix at once, then one every 10 s', async () => {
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

  it('starts over when the watch has said nothing for 15 s', async () => {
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

  it('knows where a device is that stands still, and says nothing of fixes that are missing', async () => {
    const toast = vi.spyOn(TestBed.inject(Messages), 'toast');
    await open('/parks');
    await flushReply();
    for (let i = 0; i < 10; i++) {
      await wait(10_000);
      readings.next('missing');
      readings.next(first);
    }
    expect(service.here()?.latitude).toBe(16);
    expect(service.locationStatus$()).toEqual({ isLocationFetching: false, locationStatus: 'green' });
    expect(toast.mock.calls.filter(([text]) => text)).toEqual([]);
    await open('/userlogin');
    expect(service.here()).toBeUndefined();
  });

  it('takes no old position for that of now once a clock that was ahead is set right', async () => {
    await open('/parks');
    await flushReply();
    expect([service.here()?.latitude, service.stillAt()?.lat]).toEqual([16, 16]);
    vi.setSystemTime(Date.now() - 3_600_000);
    const run = performance.now();
    vi.spyOn(performance, 'now').mockReturnValue(run + 40_000);
    expect([service.here(), service.stillAt()]).toEqual([undefined, undefined]);
  });

  it('follows wherever a form needs it, and names the place of a record that was carried away', async () => {
    await open('/benches/add');
    expect(fixRequests).toBe(0);
    service.followHere();
    await flushReply();
    expect(service.lctndtas$()?.svm_nm).toBe('Lake View');
    expect(await service.sampleOf(at(16))).toMatchObject({ latitude: 16, svm_nm: 'Lake View' });
    const sample = service.sampleOf(at(17));
    await flushReply({ status: 200, data: [{ ulb_nm: 'Town', svm_nm: 'Mill Street' }] });
    expect(await sample).toMatchObject({ latitude: 17, svm_nm: 'Mill Street' });
    await open('/benches');
    expect(readings.observed).toBe(false);
  });

  it.each([
    ['says nothing', undefined],
    ['finds none', 'missing'],
  ] as const)('takes no old position for that of now while a phone %s', async (_, reading) => {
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
    expect([service.at(), service.stillAt()]).toEqual([undefined, undefined]);
    readings.next(at(18));
    expect(service.stillAt()?.lat).toBe(18);
  });

  it.each(['/userlogin', '/parks?page=2', '/parks/', '/Parks'])('stops at %s', async (url) => {
    await open('/parks');
    const lookup = requestOf('CmsnrVst/getlatlong', 'POST');
    await open(url);
    lookup.flush({ status: 200, data: [] });
    await wait(20_000);
    expect(readings.observed).toBe(false);
    expect(service.lctndtas$()).toBeUndefined();
    expect(service.locationStatus$()).toEqual({ isLocationFetching: false, locationStatus: 'red' });
  });

  it('pauses while another app is in front', async () => {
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

  it('goes on from one listed screen to the next, however many ask', async () => {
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

  it('asks the user one question after a refusal', async () => {
    first = 'denied';
    await open('/parks');
    expect(service.locationStatus$()).toEqual({ isLocationFetching: false, locationStatus: 'red' });
    expect(service.refusal()).toBe('denied');
    await answer('Cancel');
    await wait();
    await until(() => expect(document.querySelector('ion-alert')).toBeNull());
    expect(fixRequests).toBe(1);
  });

  it('tells where the device is before its first answer comes, and while no place is looked up', async () => {
    allowed = true;
    let answerNow!: (fix: Fix) => void;
    const slow = new Promise<Fix>((resolve) => (answerNow = resolve));
    vi.spyOn(TestBed.inject(DevicePosition), 'fix').mockReturnValue(slow);
    await open('/parks');
    readings.next(at(15));
    expect(service.at()?.lat).toBe(15);
    expect(service.stillAt()?.lat).toBe(15);
    answerNow(at(16));
    await flushReply();
    expect(service.lctndtas$()?.latitude).toBe(16);
    readings.next(at(17));
    expect(service.at()?.lat).toBe(17);
  });

  it('takes no position for that of now after the app has slept', async () => {
    await open('/parks');
    await flushReply();
    vi.setSystemTime(Date.now() + 3_600_000);
    expect(service.stillAt()).toBeUndefined();
    readings.next('missing');
    expect(service.at()).toBeUndefined();
  });

  it('asks again once the user is back from the settings', async () => {
    first = 'denied';
    await open('/parks');
    await answer('Open Settings');
    first = at(16);
    await until(() => resume!());
    await flushReply();
    expect(service.lctndtas$()?.latitude).toBe(16);
  });

  it('asks once after a refusal, until it is taken back', async () => {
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

  it('stays green through a failed lookup, as long as the device can still be there', async () => {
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
    expect(service.here()).toBeUndefined();
    await wait(10_000);
    readings.next(at(21));
    await flushReply();
    expect(service.here()?.latitude).toBe(21);
  });

  it('leaves it at that when location stays switched off', async () => {
    first = 'off';
    await open('/parks');
    await wait(20_000);
    expect(service.locationStatus$()).toEqual({ isLocationFetching: false, locationStatus: 'orange' });
    expect(fixRequests).toBe(1);
  });

  it('gives no sample of a place that the server refuses to name, says so once and goes on', async () => {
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
