import { TestBed } from '@angular/core/testing';
import { setForeground } from '@testing/foreground';
import { until } from '@testing/server';
import { DeviceNetwork } from './device/network';
import { NetworkCheckService } from './network-check.service';

describe('NetworkCheckService', () => {
  const LOST = 'No Internet Connection';
  const BACK = 'Internet connection is back!';
  let online: boolean;
  let change: (connected: boolean) => void;
  let emitted: boolean[];

  const shown = () =>
    [...document.querySelectorAll('ion-toast')].map(({ header, message }) => header ?? message);

  beforeEach(() => {
    vi.useFakeTimers();
    online = true;
    emitted = [];
    TestBed.configureTestingModule({
      providers: [
        {
          provide: DeviceNetwork,
          useValue: {
            connected: async () => online,
            onChange: (act: (connected: boolean) => void) => (change = act),
          },
        },
      ],
    });
    const service = TestBed.inject(NetworkCheckService);
    service.networkStatus.subscribe((connected) => emitted.push(connected));
    service.startMonitoring();
  });

  const after = async (ms: number, text: string[], events: boolean[]) => {
    await vi.advanceTimersByTimeAsync(ms);
    await until(() => expect([shown(), emitted]).toEqual([text, events]));
  };

  const report = (connected: boolean) => change((online = connected));

  it('is silent while the connection stands', async () => {
    await vi.advanceTimersByTimeAsync(61_000);
    setForeground(false);
    setForeground(true);
    await vi.advanceTimersByTimeAsync(1000);
    expect([shown(), emitted]).toEqual([[], []]);
  });

  it('finds out soon after a start without a connection', async () => {
    online = false;
    await after(900, [LOST], [false]);
  });

  it('handles a burst once, by its last word', async () => {
    for (const connected of [false, true, false]) {
      report(connected);
      await vi.advanceTimersByTimeAsync(100);
    }
    expect(emitted).toEqual([]);
    await after(1000, [LOST], [false]);
    report(true);
    report(false);
    report(true);
    await after(400, [BACK], [false, true]);
  });

  it('hears nothing behind another app, where a phone may have no network', async () => {
    await vi.advanceTimersByTimeAsync(1000);
    setForeground(false);
    report(false);
    await vi.advanceTimersByTimeAsync(61_000);
    online = true;
    setForeground(true);
    await after(400, [], []);
  });

  it('notices a change on return to the app, and by asking now and then', async () => {
    await vi.advanceTimersByTimeAsync(1000);
    setForeground(false);
    online = false;
    setForeground(true);
    await after(400, [LOST], [false]);
    online = true;
    await after(30_000, [BACK], [false, true]);
  });
});
