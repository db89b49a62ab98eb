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
export type NoFix = 'denied' | 'off' | 'missing';

const FIND_MS = 10_000;
/** Some location requests never get a reply. They are given up after this many milliseconds. */
const GIVE_UP_MS = 30_000;
const MAX_AGE_MS = 15_000;

const OPTIONS: PositionOptions = {
  enableHighAccuracy: true,
  timeout: FIND_MS,
  maximumAge: 0,
  // `LocationFetchService` takes a location every 10 s. At Android's default, `timeout`, it would miss some.
  interval: 5_000,
};

const REASONS: Record<string, NoFix> = {
  1: 'denied',
  'OS-PLUG-GLOC-0003': 'denied',
  // This code means that location is switched off. With `denied`, the app offers to open the settings.
  'OS-PLUG-GLOC-0007': 'denied',
  'OS-PLUG-GLOC-0008': 'denied',
  'OS-PLUG-GLOC-0009': 'off',
  'OS-PLUG-GLOC-0017': 'off',
};

/** The satellites' time can differ from the phone's by minutes. So use the phone's. */
function fixOf({ coords }: Position): Fix | NoFix {
  const at = pointOf({ lat: coords.latitude, lng: coords.longitude });
  return at ? { ...at, accuracy: coords.accuracy, time: Date.now() } : 'missing';
}

const reasonOf = (error: { code?: string | number } | undefined) => REASONS[error?.code ?? ''] ?? 'missing';

/** An iPhone may first report an old location. Once the timestamp changes, the location is current. */
function outdatedReadings(platform: string) {
  let previous: number | undefined;
  return ({ timestamp }: Position) => {
    const isNew = previous !== undefined && previous !== timestamp;
    previous = timestamp;
    return platform === 'ios' && !isNew && Date.now() - timestamp > MAX_AGE_MS;
  };
}

/** Even a pause of 0 ms lets a browser end its last location request. */
const pause = (ms = 0) => new Promise((resolve) => setTimeout(resolve, ms));

async function nextTap() {
  // Ignore the second tap of a double tap.
  await pause(1000);
  await firstValueFrom(fromEvent(document, 'pointerdown'));
}

/**
 * Reads the device's location, once (`fix()`) or continuously (`watch()`). Screens should use `FormLocation` or
 * `LocationFetchService` instead.
 */
@Injectable({ providedIn: 'root' })
export class DevicePosition {
  private readonly prompts = inject(PermissionPrompts);
  readonly platform = Capacitor.getPlatform() as 'android' | 'ios' | 'web';
  private pendingFix?: Promise<Fix | NoFix>;
  private readonly watchers = new Set<Subscriber<Fix | NoFix>>();
  private watchId?: Promise<string>;

  /** Requests the location, or joins the running request: the system would refuse a second one. */
  fix(): Promise<Fix | NoFix> {
    this.pendingFix ??= this.ask().finally(() => {
      this.pendingFix = undefined;
      this.startWatching();
    });
    return this.pendingFix;
  }

  /** Like `fix()`, but never returns the result of an earlier request. */
  async ownFix(): Promise<Fix | NoFix> {
    while (this.pendingFix) await this.pendingFix;
    return this.fix();
  }

  /** Whether the app can read the exact location without a permission prompt. */
  async isAllowed(): Promise<boolean> {
    try {
      return (await Geolocation.checkPermissions()).location === 'granted';
    } catch {
      return false; // `checkPermissions()` fails if location is switched off
    }
  }

  watch(): Observable<Fix | NoFix> {
    return new Observable((readings) => {
      this.watchers.add(readings);
      this.startWatching();
      return () => {
        this.watchers.delete(readings);
        if (!this.watchers.size) this.stopWatching();
      };
    });
  }

  /** Requests the location. In a browser, first pauses `watch()`, which could block the request. */
  private async ask(): Promise<Fix | NoFix> {
    if (this.platform !== 'web')
      return (await this.isAllowed())
        ? this.findInTime()
        : this.prompts.enqueue(() => this.findInTime(nextTap()));
    this.stopWatching();
    await pause();
    const answer = await this.findInTime();
    this.emit(answer);
    await pause();
    return answer;
  }

  private findInTime(start = Promise.resolve()): Promise<Fix | NoFix> {
    const timeout = start.then(() => pause(GIVE_UP_MS)).then(() => 'missing' as const);
    return Promise.race([this.find(), timeout]);
  }

  private async find(): Promise<Fix | NoFix> {
    const isOutdated = outdatedReadings(this.platform);
    const waited = stopwatch();
    try {
      for (;;) {
        const position = await Geolocation.getCurrentPosition(OPTIONS);
        if (!isOutdated(position)) return fixOf(position);
        if (waited() > FIND_MS) return 'missing';
        await pause(1000);
      }
    } catch (error) {
      return reasonOf(error as { code?: string });
    }
  }

  private startWatching() {
    if (!this.watchers.size || this.watchId || (this.pendingFix && this.platform === 'web')) return;
    this.watchId = this.openWatch();
  }

  private async openWatch(): Promise<string> {
    const isOutdated = outdatedReadings(this.platform);
    // With high accuracy, Android asks again if the user has only allowed the approximate location.
    const enableHighAccuracy = this.platform !== 'android' || (await this.isAllowed());
    return Geolocation.watchPosition({ ...OPTIONS, enableHighAccuracy }, (position, error) => {
      if (position && isOutdated(position)) return;
      const reading = position ? fixOf(position) : reasonOf(error);
      this.emit(reading);
      // Browsers may report no location while the device doesn't move. So ask for it once.
      if (reading === 'missing' && this.platform === 'web') this.fix();
    });
  }

  private async stopWatching() {
    const watchId = this.watchId;
    this.watchId = undefined;
    const id = await watchId;
    // Ending the watch would cancel open location requests on an iPhone.
    while (this.platform === 'ios' && this.pendingFix) await this.pendingFix;
    if (id) await Geolocation.clearWatch({ id });
  }

  private emit(reading: Fix | NoFix) {
    for (const it of this.watchers) it.next(reading);
  }

  /** Only works on Android. */
  async openSettings() {
    const { AndroidSettings, NativeSettings } = await import('capacitor-native-settings');
    return NativeSettings.openAndroid({ option: AndroidSettings.ApplicationDetails });
  }
}
