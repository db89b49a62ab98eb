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
            isConnected: async () => online,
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

  it('shows no toast while the connection works', async () => {
    await vi.advanceTimersByTimeAsync(61_000);
    setForeground(false);
    setForeground(true);
    await vi.advanceTimersByTimeAsync(1000);
    expect([shown(), emitted]).toEqual([[], []]);
  });

  it('reports a lost connection within a second when the app starts offline', async () => {
    online = false;
    await after(900, [LOST], [false]);
  });

  it('reports only the last of several quick connection changes', async () => {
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

  it('ignores a lost connection while the app is in the background', async () => {
    await vi.advanceTimersByTimeAsync(1000);
    setForeground(false);
    report(false);
    await vi.advanceTimersByTimeAsync(61_000);
    online = true;
    setForeground(true);
    await after(400, [], []);
  });

  it('checks the connection when the app returns to the foreground', async () => {
    await vi.advanceTimersByTimeAsync(1000);
    setForeground(false);
    online = false;
    setForeground(true);
    await after(400, [LOST], [false]);
    online = true;
    await after(30_000, [BACK], [false, true]);
  });
});
