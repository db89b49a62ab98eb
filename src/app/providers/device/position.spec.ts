import { TestBed } from '@angular/core/testing';
import { until } from '@testing/server';
import { DevicePosition, Fix, NoFix } from './position';

/** A browser on a device that doesn't move: it answers what it is asked first, and nothing while that goes on. */
class StillBrowser {
  private open = 0;
  private id = 0;
  private readonly timeouts = new Map<number, ReturnType<typeof setTimeout>>();

  private ask(found: PositionCallback, failed: PositionErrorCallback, end: () => void): number {
    const isFirst = !this.open++;
    const id = ++this.id;
    const coords = { latitude: 16, longitude: 80, accuracy: 5 } as GeolocationCoordinates;
    const tell = () => {
      if (isFirst) found({ coords } as GeolocationPosition);
      else failed({ code: 3 } as GeolocationPositionError);
      // it is over with it only after that
      setTimeout(end);
    };
    this.timeouts.set(id, setTimeout(tell, isFirst ? 1 : 300));
    return id;
  }

  getCurrentPosition = (found: PositionCallback, failed: PositionErrorCallback) => {
    this.ask(found, failed, () => this.open--);
  };
  watchPosition = (found: PositionCallback, failed: PositionErrorCallback) =>
    this.ask(found, failed, () => undefined);
  clearWatch = (id: number) => {
    clearTimeout(this.timeouts.get(id));
    this.open--;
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

it('takes 0° north and 0° east for a position that was not found', async () => {
  const coords = { latitude: 0, longitude: 0, accuracy: 9 };
  vi.spyOn(navigator.geolocation, 'getCurrentPosition').mockImplementation((found) =>
    found({ coords } as never),
  );
  expect(await TestBed.inject(DevicePosition).fix()).toBe('missing');
});
