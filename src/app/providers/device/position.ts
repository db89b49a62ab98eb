import { Injectable, inject } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Geolocation, Position, PositionOptions } from '@capacitor/geolocation';
import { Observable, Subscriber, firstValueFrom, fromEvent } from 'rxjs';
import { Point, pointOf } from '../position/point';
import { stopwatch } from '../stopwatch';
import { PermissionPrompts } from './permission-prompts';

/** A location of the device at a certain time. */
export interface Fix extends Point {
  /** the device is at most this many metres away from the point */
  accuracy: number;
  /** when the device was there, in milliseconds like `Date.now()` */
  time: number;
}

/** Why there is no location. `denied`: no permission. `off`: switched off on the device. `missing`: not found. */
export type NoFixReason = 'denied' | 'off' | 'missing';

const REQUEST_TIMEOUT_MS = 10_000;
/** Some location requests never get a reply. They are given up after this many milliseconds. */
const GIVE_UP_MS = 30_000;
const MAX_AGE_MS = 15_000;

const POSITION_OPTIONS: PositionOptions = {
  enableHighAccuracy: true,
  timeout: REQUEST_TIMEOUT_MS,
  maximumAge: 0,
  // `LocationFetchService` takes a location every 10 s. At Android's default, `timeout`, it would miss some.
  interval: 5_000,
};

const REASONS_BY_CODE: Record<string, NoFixReason> = {
  1: 'denied',
  'OS-PLUG-GLOC-0003': 'denied',
  // This code means that location is switched off. With `denied`, the app offers to open the settings.
  'OS-PLUG-GLOC-0007': 'denied',
  'OS-PLUG-GLOC-0008': 'denied',
  'OS-PLUG-GLOC-0009': 'off',
  'OS-PLUG-GLOC-0017': 'off',
};

/** The satellites' time can differ from the phone's by minutes. So use the phone's. */
function toFix({ coords }: Position): Fix | NoFixReason {
  const point = pointOf({ lat: coords.latitude, lng: coords.longitude });
  return point ? { ...point, accuracy: coords.accuracy, time: Date.now() } : 'missing';
}

const toReason = (error: { code?: string | number } | undefined) =>
  REASONS_BY_CODE[error?.code ?? ''] ?? 'missing';

/** An iPhone may first report an old location. Once the timestamp changes, the location is current. */
function createOutdatedCheck(platform: string) {
  let previous: number | undefined;
  return ({ timestamp }: Position) => {
    const isNew = previous !== undefined && previous !== timestamp;
    previous = timestamp;
    return platform === 'ios' && !isNew && Date.now() - timestamp > MAX_AGE_MS;
  };
}

/** Even a pause of 0 ms lets a browser end its last location request. */
const pause = (ms = 0) => new Promise((resolve) => setTimeout(resolve, ms));

async function waitForNextTap() {
  // Ignore the second tap of a double tap.
  await pause(1000);
  await firstValueFrom(fromEvent(document, 'pointerdown'));
}

/**
 * Reads the device's location, once (`getLocation()`) or continuously (`watchLocation()`). Screens should use
 * `FormLocation` or `LocationFetchService` instead.
 */
@Injectable({ providedIn: 'root' })
export class DevicePosition {
  private readonly prompts = inject(PermissionPrompts);
  readonly platform = Capacitor.getPlatform() as 'android' | 'ios' | 'web';
  private pendingRequest?: Promise<Fix | NoFixReason>;
  private readonly watchers = new Set<Subscriber<Fix | NoFixReason>>();
  private watchId?: Promise<string>;

  /** Requests the location, or joins the running request: the system would refuse a second one. */
  getLocation(): Promise<Fix | NoFixReason> {
    this.pendingRequest ??= this.requestLocation().finally(() => {
      this.pendingRequest = undefined;
      this.startWatching();
    });
    return this.pendingRequest;
  }

  /** Like `getLocation()`, but never returns the result of an earlier request. */
  async getNewLocation(): Promise<Fix | NoFixReason> {
    while (this.pendingRequest) await this.pendingRequest;
    return this.getLocation();
  }

  /** Whether the app can read the exact location without a permission prompt. */
  async isAllowed(): Promise<boolean> {
    try {
      return (await Geolocation.checkPermissions()).location === 'granted';
    } catch {
      return false; // `checkPermissions()` fails if location is switched off
    }
  }

  watchLocation(): Observable<Fix | NoFixReason> {
    return new Observable((readings) => {
      this.watchers.add(readings);
      this.startWatching();
      return () => {
        this.watchers.delete(readings);
        if (!this.watchers.size) this.stopWatching();
      };
    });
  }

  /** Requests the location. In a browser, first pauses `watchLocation()`, which could block the request. */
  private async requestLocation(): Promise<Fix | NoFixReason> {
    if (this.platform !== 'web')
      return (await this.isAllowed())
        ? this.readWithTimeout()
        : this.prompts.enqueue(() => this.readWithTimeout(waitForNextTap()));
    this.stopWatching();
    await pause();
    const answer = await this.readWithTimeout();
    this.emit(answer);
    await pause();
    return answer;
  }

  private readWithTimeout(start = Promise.resolve()): Promise<Fix | NoFixReason> {
    const timeout = start.then(() => pause(GIVE_UP_MS)).then(() => 'missing' as const);
    return Promise.race([this.readLocation(), timeout]);
  }

  private async readLocation(): Promise<Fix | NoFixReason> {
    const isOutdated = createOutdatedCheck(this.platform);
    const elapsedMs = stopwatch();
    try {
      for (;;) {
        const position = await Geolocation.getCurrentPosition(POSITION_OPTIONS);
        if (!isOutdated(position)) return toFix(position);
        if (elapsedMs() > REQUEST_TIMEOUT_MS) return 'missing';
        await pause(1000);
      }
    } catch (error) {
      return toReason(error as { code?: string });
    }
  }

  private startWatching() {
    if (!this.watchers.size || this.watchId || (this.pendingRequest && this.platform === 'web')) return;
    this.watchId = this.createWatch();
  }

  private async createWatch(): Promise<string> {
    const isOutdated = createOutdatedCheck(this.platform);
    // With high accuracy, Android asks again if the user has only allowed the approximate location.
    const enableHighAccuracy = this.platform !== 'android' || (await this.isAllowed());
    return Geolocation.watchPosition({ ...POSITION_OPTIONS, enableHighAccuracy }, (position, error) => {
      if (position && isOutdated(position)) return;
      const reading = position ? toFix(position) : toReason(error);
      this.emit(reading);
      // Browsers may report no location while the device doesn't move. So ask for it once.
      if (reading === 'missing' && this.platform === 'web') this.getLocation();
    });
  }

  private async stopWatching() {
    const watchId = this.watchId;
    this.watchId = undefined;
    const id = await watchId;
    // Ending the watch would cancel open location requests on an iPhone.
    while (this.platform === 'ios' && this.pendingRequest) await this.pendingRequest;
    if (id) await Geolocation.clearWatch({ id });
  }

  private emit(reading: Fix | NoFixReason) {
    for (const it of this.watchers) it.next(reading);
  }

  /** Only works on Android. */
  async openSettings() {
    const { AndroidSettings, NativeSettings } = await import('capacitor-native-settings');
    return NativeSettings.openAndroid({ option: AndroidSettings.ApplicationDetails });
  }
}
