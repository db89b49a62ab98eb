import { TestBed } from '@angular/core/testing';
import { until } from '@testing/server';
import { DevicePosition, Fix, NoFixReason } from './position';
import { PermissionPrompts } from './permission-prompts';

/** Mocks a browser on a device that doesn't move: of two location requests at a time, the second times out. */
class StillBrowser {
  private openRequests = 0;
  private id = 0;
  private readonly timeouts = new Map<number, ReturnType<typeof setTimeout>>();

  private request(found: PositionCallback, failed: PositionErrorCallback, end: () => void): number {
    const isFirst = !this.openRequests++;
    const id = ++this.id;
    const coords = { latitude: 16, longitude: 80, accuracy: 5 } as GeolocationCoordinates;
    const reply = () => {
      if (isFirst) found({ coords } as GeolocationPosition);
      else failed({ code: 3 } as GeolocationPositionError);
      setTimeout(end);
    };
    this.timeouts.set(id, setTimeout(reply, isFirst ? 1 : 300));
    return id;
  }

  getCurrentPosition = (found: PositionCallback, failed: PositionErrorCallback) => {
    this.request(found, failed, () => this.openRequests--);
  };
  watchPosition = (found: PositionCallback, failed: PositionErrorCallback) =>
    this.request(found, failed, () => undefined);
  clearWatch = (id: number) => {
    clearTimeout(this.timeouts.get(id));
    this.openRequests--;
  };
}

it("DevicePosition.getLocation() returns a location during watchLocation() on a device that doesn't move", async () => {
  const browser = new StillBrowser();
  for (const name of ['getCurrentPosition', 'watchPosition', 'clearWatch'] as const)
    vi.spyOn(navigator.geolocation, name).mockImplementation(browser[name] as never);
  const device = TestBed.inject(DevicePosition);
  const heard: (Fix | NoFixReason)[] = [];
  const following = device.watchLocation().subscribe((reading) => heard.push(reading));
  for (let i = 0; i < 3; i++) expect(await device.getLocation()).toMatchObject({ lat: 16 });
  const both = await Promise.all([device.getLocation(), device.getNewLocation()]);
  expect(both).toMatchObject([{ lat: 16 }, { lat: 16 }]);
  await until(() => expect(heard.length).toBeGreaterThan(5));
  expect(heard).not.toContain('missing');
  following.unsubscribe();
});

it('DevicePosition.getLocation() returns a location on an iPhone when watchLocation() ends during the request', async () => {
  vi.useFakeTimers();
  let open: PositionCallback[] = [];
  const { geolocation } = navigator;
  vi.spyOn(geolocation, 'getCurrentPosition').mockImplementation((found) => void open.push(found));
  vi.spyOn(geolocation, 'watchPosition').mockReturnValue(1);
  const cleared = vi.spyOn(geolocation, 'clearWatch').mockImplementation(() => (open = []));
  const isAllowed = async () => true;
  const device = Object.assign(TestBed.inject(DevicePosition), { platform: 'ios', isAllowed });
  const following = device.watchLocation().subscribe();
  const answer = device.getLocation();
  await vi.advanceTimersByTimeAsync(500);
  following.unsubscribe();
  await vi.advanceTimersByTimeAsync(3000);
  const coords = { latitude: 16, longitude: 80, accuracy: 5 };
  for (const found of open) found({ coords, timestamp: Date.now() } as never);
  await vi.advanceTimersByTimeAsync(30_000);
  expect(await answer).toMatchObject({ lat: 16 });
  expect(cleared).toHaveBeenCalledOnce();
});

it("DevicePosition.getLocation() returns 'missing' when the device reports 0° north and 0° east", async () => {
  const coords = { latitude: 0, longitude: 0, accuracy: 9 };
  vi.spyOn(navigator.geolocation, 'getCurrentPosition').mockImplementation((found) =>
    found({ coords } as never),
  );
  expect(await TestBed.inject(DevicePosition).getLocation()).toBe('missing');
});

const MINUTE = 60_000;

describe.each([
  [
    'skips an outdated location when a current one follows',
    'ios',
    [
      [15, 30],
      [15, 30],
      [16, 0],
    ],
    16,
  ],
  [
    'returns the newer of two locations when both seem outdated',
    'ios',
    [
      [15, 30],
      [16, 29],
    ],
    16,
  ],
  ['returns no location when the phone only reports an outdated one', 'ios', [[15, 30]], 'missing'],
  [
    'returns the first location when it is current',
    'ios',
    [
      [15, 0],
      [16, 0],
    ],
    15,
  ],
  [
    'returns the first location even when its time is wrong',
    'android',
    [
      [15, 30],
      [16, 0],
    ],
    15,
  ],
] as const)('DevicePosition %s (%s)', (_, platform, places, expected) => {
  let device: DevicePosition;
  let readings: GeolocationPosition[];
  const next = () => (readings.length > 1 ? readings.shift()! : readings[0]);

  beforeEach(() => {
    vi.useFakeTimers();
    device = Object.assign(TestBed.inject(DevicePosition), { platform, isAllowed: async () => true });
    readings = places.map(([latitude, minutes]) => {
      const coords = { latitude, longitude: 80, accuracy: 5 };
      return { coords, timestamp: Date.now() - minutes * MINUTE } as GeolocationPosition;
    });
  });

  it('in getLocation()', async () => {
    vi.spyOn(navigator.geolocation, 'getCurrentPosition').mockImplementation((found) => found(next()));
    const answer = device.getLocation();
    await vi.advanceTimersByTimeAsync(20_000);
    const found = await answer;
    expect(typeof found === 'object' ? found.lat : found).toBe(expected);
  });

  it('in watchLocation()', async () => {
    vi.spyOn(navigator.geolocation, 'watchPosition').mockImplementation((found) =>
      Number(setInterval(() => found(next()), 1000)),
    );
    const heard: (Fix | NoFixReason)[] = [];
    const following = device.watchLocation().subscribe((reading) => heard.push(reading));
    await vi.advanceTimersByTimeAsync(20_000);
    following.unsubscribe();
    expect((heard[0] as Fix | undefined)?.lat ?? 'missing').toBe(expected);
  });
});

describe('DevicePosition.getLocation()', () => {
  const coords = { latitude: 16, longitude: 80, accuracy: 5 };
  let isOpen: boolean;

  /** Mocks a permission prompt that the user answers after 5 s. */
  const askUser = () => {
    if (isOpen) return Promise.reject({ code: 1 });
    isOpen = true;
    return new Promise((resolve) => setTimeout(resolve, 5000)).finally(() => (isOpen = false));
  };

  beforeEach(() => {
    vi.useFakeTimers();
    isOpen = false;
  });

  it('opens its permission prompt only after the previous prompt is answered', async () => {
    vi.spyOn(navigator.geolocation, 'getCurrentPosition').mockImplementation((found, failed) => {
      askUser().then(() => found({ coords } as never), failed);
    });
    const isAllowed = async () => false;
    const device = Object.assign(TestBed.inject(DevicePosition), { platform: 'android', isAllowed });
    TestBed.inject(PermissionPrompts).enqueue(askUser);
    const answer = device.getLocation();
    await vi.advanceTimersByTimeAsync(10_000);
    expect(await answer).toMatchObject({ lat: 16 });
  });

  it('does not time out when the user needs 40 s to answer the permission prompt', async () => {
    vi.spyOn(navigator.geolocation, 'getCurrentPosition').mockImplementation((found) => {
      setTimeout(() => found({ coords } as never), 40_000);
    });
    const isAllowed = async () => false;
    const answer = Object.assign(TestBed.inject(DevicePosition), {
      platform: 'ios',
      isAllowed,
    }).getLocation();
    await vi.advanceTimersByTimeAsync(41_000);
    expect(await answer).toMatchObject({ lat: 16 });
  });

  it('times out 30 s after the next tap when the permission prompt never appears', async () => {
    vi.spyOn(navigator.geolocation, 'getCurrentPosition').mockImplementation(() => undefined);
    const isAllowed = async () => false;
    const answer = Object.assign(TestBed.inject(DevicePosition), {
      platform: 'ios',
      isAllowed,
    }).getLocation();
    const ended = vi.fn();
    answer.then(ended);
    await vi.advanceTimersByTimeAsync(60_000);
    expect(ended).not.toHaveBeenCalled();
    document.body.dispatchEvent(new Event('pointerdown', { bubbles: true }));
    await vi.advanceTimersByTimeAsync(31_000);
    expect(ended).toHaveBeenCalledWith('missing');
  });

  it.each([
    ['in a browser', 'web'],
    ['on a phone', 'ios'],
  ] as const)('returns "missing" %s that does not respond within 30 s', async (_, platform) => {
    const asked = vi.spyOn(navigator.geolocation, 'getCurrentPosition').mockImplementation(() => undefined);
    const isAllowed = async () => true;
    const device = Object.assign(TestBed.inject(DevicePosition), { platform, isAllowed });
    const answer = device.getLocation();
    await vi.advanceTimersByTimeAsync(31_000);
    expect(await answer).toBe('missing');
    asked.mockImplementation((found) => found({ coords } as never));
    const next = device.getLocation();
    await vi.advanceTimersByTimeAsync(100);
    expect(await next).toMatchObject({ lat: 16 });
  });
});
