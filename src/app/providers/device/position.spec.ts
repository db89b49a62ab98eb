import { TestBed } from '@angular/core/testing';
import { until } from '@testing/server';
import { DevicePosition, Fix, NoFix } from './position';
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

it('a device that stands still answers each question at once, and its followers hear it too', async () => {
  const browser = new StillBrowser();
  for (const name of ['getCurrentPosition', 'watchPosition', 'clearWatch'] as const)
    vi.spyOn(navigator.geolocation, name).mockImplementation(browser[name] as never);
  const device = TestBed.inject(DevicePosition);
  const heard: (Fix | NoFix)[] = [];
  const following = device.watch().subscribe((reading) => heard.push(reading));
  for (let i = 0; i < 3; i++) expect(await device.fix()).toMatchObject({ lat: 16 });
  const both = await Promise.all([device.fix(), device.ownFix()]);
  expect(both).toMatchObject([{ lat: 16 }, { lat: 16 }]);
  await until(() => expect(heard.length).toBeGreaterThan(5));
  expect(heard).not.toContain('missing');
  following.unsubscribe();
});

it('an iPhone answers though whoever followed it leaves: with its last watch it drops what is open', async () => {
  vi.useFakeTimers();
  let open: PositionCallback[] = [];
  const { geolocation } = navigator;
  vi.spyOn(geolocation, 'getCurrentPosition').mockImplementation((found) => void open.push(found));
  vi.spyOn(geolocation, 'watchPosition').mockReturnValue(1);
  const cleared = vi.spyOn(geolocation, 'clearWatch').mockImplementation(() => (open = []));
  const isAllowed = async () => true;
  const device = Object.assign(TestBed.inject(DevicePosition), { platform: 'ios', isAllowed });
  const following = device.watch().subscribe();
  const answer = device.fix();
  await vi.advanceTimersByTimeAsync(500);
  following.unsubscribe();
  await vi.advanceTimersByTimeAsync(3000);
  const coords = { latitude: 16, longitude: 80, accuracy: 5 };
  for (const found of open) found({ coords, timestamp: Date.now() } as never);
  await vi.advanceTimersByTimeAsync(30_000);
  expect(await answer).toMatchObject({ lat: 16 });
  expect(cleared).toHaveBeenCalledOnce();
});

it('takes 0° north and 0° east for a position that was not found', async () => {
  const coords = { latitude: 0, longitude: 0, accuracy: 9 };
  vi.spyOn(navigator.geolocation, 'getCurrentPosition').mockImplementation((found) =>
    found({ coords } as never),
  );
  expect(await TestBed.inject(DevicePosition).fix()).toBe('missing');
});

const MINUTE = 60_000;

describe.each([
  [
    'takes the new place after one of long ago',
    'ios',
    [
      [15, 30],
      [15, 30],
      [16, 0],
    ],
    16,
  ],
  [
    'takes the next place by a clock that is wrong',
    'ios',
    [
      [15, 30],
      [16, 29],
    ],
    16,
  ],
  ['finds nothing where only one of long ago comes', 'ios', [[15, 30]], 'missing'],
  [
    'takes the first place that is new',
    'ios',
    [
      [15, 0],
      [16, 0],
    ],
    15,
  ],
  [
    'takes the first place anyway',
    'android',
    [
      [15, 30],
      [16, 0],
    ],
    15,
  ],
] as const)('%s (%s)', (_, platform, places, expected) => {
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

  it('when asked', async () => {
    vi.spyOn(navigator.geolocation, 'getCurrentPosition').mockImplementation((found) => found(next()));
    const answer = device.fix();
    await vi.advanceTimersByTimeAsync(20_000);
    const found = await answer;
    expect(typeof found === 'object' ? found.lat : found).toBe(expected);
  });

  it('when followed', async () => {
    vi.spyOn(navigator.geolocation, 'watchPosition').mockImplementation((found) =>
      Number(setInterval(() => found(next()), 1000)),
    );
    const heard: (Fix | NoFix)[] = [];
    const following = device.watch().subscribe((reading) => heard.push(reading));
    await vi.advanceTimersByTimeAsync(20_000);
    following.unsubscribe();
    expect((heard[0] as Fix | undefined)?.lat ?? 'missing').toBe(expected);
  });
});

describe('a question of the system', () => {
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

  it('about something else is answered before the phone asks for the location', async () => {
    vi.spyOn(navigator.geolocation, 'getCurrentPosition').mockImplementation((found, failed) => {
      askUser().then(() => found({ coords } as never), failed);
    });
    const isAllowed = async () => false;
    const device = Object.assign(TestBed.inject(DevicePosition), { platform: 'android', isAllowed });
    TestBed.inject(PermissionPrompts).enqueue(askUser);
    const answer = device.fix();
    await vi.advanceTimersByTimeAsync(10_000);
    expect(await answer).toMatchObject({ lat: 16 });
  });

  it('waits for a user who takes 40 s', async () => {
    vi.spyOn(navigator.geolocation, 'getCurrentPosition').mockImplementation((found) => {
      setTimeout(() => found({ coords } as never), 40_000);
    });
    const isAllowed = async () => false;
    const answer = Object.assign(TestBed.inject(DevicePosition), { platform: 'ios', isAllowed }).fix();
    await vi.advanceTimersByTimeAsync(41_000);
    expect(await answer).toMatchObject({ lat: 16 });
  });

  it('that never came up ends after a while, once the user goes on in the app', async () => {
    vi.spyOn(navigator.geolocation, 'getCurrentPosition').mockImplementation(() => undefined);
    const isAllowed = async () => false;
    const answer = Object.assign(TestBed.inject(DevicePosition), { platform: 'ios', isAllowed }).fix();
    const ended = vi.fn();
    answer.then(ended);
    await vi.advanceTimersByTimeAsync(60_000);
    expect(ended).not.toHaveBeenCalled();
    document.body.dispatchEvent(new Event('pointerdown', { bubbles: true }));
    await vi.advanceTimersByTimeAsync(31_000);
    expect(ended).toHaveBeenCalledWith('missing');
  });

  it.each([
    ['a browser hides from the user', 'web'],
    ['a phone drops', 'ios'],
  ] as const)('that %s ends, and the next one is asked', async (_, platform) => {
    const asked = vi.spyOn(navigator.geolocation, 'getCurrentPosition').mockImplementation(() => undefined);
    const isAllowed = async () => true;
    const device = Object.assign(TestBed.inject(DevicePosition), { platform, isAllowed });
    const answer = device.fix();
    await vi.advanceTimersByTimeAsync(31_000);
    expect(await answer).toBe('missing');
    asked.mockImplementation((found) => found({ coords } as never));
    const next = device.fix();
    await vi.advanceTimersByTimeAsync(100);
    expect(await next).toMatchObject({ lat: 16 });
  });
});
