import { Injectable, inject } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Geolocation, Position, PositionOptions } from '@capacitor/geolocation';
import { Observable, Subscriber, firstValueFrom, fromEvent } from 'rxjs';
import { Point, pointOf } from '../position/point';
import { stopwatch } from '../stopwatch';
import { SystemQuestions } from './system-questions';

/** A location of the device at a certain time. */
export interface Fix extends Point {
  /** radius in metres around the point: the device is somewhere within */
  accuracy: number;
  /** when the device was there, in milliseconds like `Date.now()` */
  time: number;
}

/**
 * Why there is no location. `denied`: the app has no permission. `off`: location is switched off, and the user hasn't
 * switched it on. `missing`: the device hasn't found its location.
 */
export type NoFix = 'denied' | 'off' | 'missing';

const FIND_MS = 10_000;
/**
 * Milliseconds after which a location request is given up. Without this it might never end: some browsers hide the
 * permission prompt from the user, and a phone might drop a request.
 */
const GIVE_UP_MS = 30_000;
/**
 * An iPhone's first reading is outdated if it is older than this many milliseconds: it was made for an earlier request.
 */
const MAX_AGE_MS = 15_000;

const OPTIONS: PositionOptions = {
  enableHighAccuracy: true,
  timeout: FIND_MS,
  maximumAge: 0,
  // Milliseconds between Android's readings. With the default of 10 s, `LocationFetchService` would skip some.
  interval: 5_000,
};

/** Reasons by the error codes of browsers and of the phones' plugin. All other codes mean `missing`. */
const REASONS: Record<string, NoFix> = {
  1: 'denied',
  'OS-PLUG-GLOC-0003': 'denied',
  // Location is off. An iPhone can't offer to switch it on: the user has to open the settings, as for `denied`.
  'OS-PLUG-GLOC-0007': 'denied',
  'OS-PLUG-GLOC-0008': 'denied',
  'OS-PLUG-GLOC-0009': 'off',
  'OS-PLUG-GLOC-0017': 'off',
};

/**
 * Converts a reading of the device to a `Fix`. Its `time` comes from the phone's clock: the reading's own time comes
 * from the satellites, and the two can differ by minutes.
 */
function fixOf({ coords }: Position): Fix | NoFix {
  const at = pointOf({ lat: coords.latitude, lng: coords.longitude });
  return at ? { ...at, accuracy: coords.accuracy, time: Date.now() } : 'missing';
}

const reasonOf = (error: { code?: string | number } | undefined) => REASONS[error?.code ?? ''] ?? 'missing';

/**
 * An iPhone might first repeat an old location. Returns a function that recognises such readings by their age. A
 * reading whose timestamp differs from the previous one is always new: if it looks old, the phone's clock is wrong.
 */
function outdatedReadings(platform: string) {
  let previous: number | undefined;
  return ({ timestamp }: Position) => {
    const isNew = previous !== undefined && previous !== timestamp;
    previous = timestamp;
    return platform === 'ios' && !isNew && Date.now() - timestamp > MAX_AGE_MS;
  };
}

/**
 * Waits `ms` milliseconds. Default: just long enough for a browser to close the previous location request.
 */
const pause = (ms = 0) => new Promise((resolve) => setTimeout(resolve, ms));

/** Resolves when the user taps in the app. That shows that no permission prompt covers it any more. */
async function nextTap() {
  // The user may have just double-tapped a button. Wait, so that the second of these taps doesn't count.
  await pause(1000);
  await firstValueFrom(fromEvent(document, 'pointerdown'));
}

/**
 * Reads the device's location, once (`fix()`) or continuously (`watch()`). If the permission is missing or location is
 * switched off, the phone's system asks the user. Screens should use `Whereabouts` or `LocationFetchService` instead.
 */
@Injectable({ providedIn: 'root' })
export class DevicePosition {
  private readonly questions = inject(SystemQuestions);
  readonly platform = Capacitor.getPlatform() as 'android' | 'ios' | 'web';
  private pendingFix?: Promise<Fix | NoFix>;
  private readonly watchers = new Set<Subscriber<Fix | NoFix>>();
  private watchId?: Promise<string>;

  /**
   * Requests the location. If a request is already running, returns its result: the system would refuse another one.
   */
  fix(): Promise<Fix | NoFix> {
    this.pendingFix ??= this.ask().finally(() => {
      this.pendingFix = undefined;
      this.startWatching();
    });
    return this.pendingFix;
  }

  /** Requests the location of this moment, such as for a photo. Never shares the result of an earlier request. */
  async ownFix(): Promise<Fix | NoFix> {
    while (this.pendingFix) await this.pendingFix;
    return this.fix();
  }

  /**
   * Whether the app can read the location without a permission prompt. False if only the approximate location is
   * allowed, because the system would ask for the exact one.
   */
  async isAllowed(): Promise<boolean> {
    try {
      return (await Geolocation.checkPermissions()).location === 'granted';
    } catch {
      return false; // `checkPermissions()` fails if location is switched off
    }
  }

  /** Emits the location whenever the device reports it, and the reason whenever it can't be found. */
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

  /**
   * Requests the location once. While a browser watches a device that doesn't move, it doesn't respond to such
   * requests. So in a browser the watch is closed during the request, and the watchers get its result.
   */
  private async ask(): Promise<Fix | NoFix> {
    if (this.platform !== 'web')
      return (await this.isAllowed())
        ? this.findInTime()
        : this.questions.inTurn(() => this.findInTime(nextTap()));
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
    // If only the approximate location is allowed, high accuracy would make Android show the permission prompt again.
    const enableHighAccuracy = this.platform !== 'android' || (await this.isAllowed());
    return Geolocation.watchPosition({ ...OPTIONS, enableHighAccuracy }, (position, error) => {
      if (position && isOutdated(position)) return;
      const reading = position ? fixOf(position) : reasonOf(error);
      this.emit(reading);
      // While a device doesn't move, a browser's watch finds no location. So request it: `watch()` emits the result.
      if (reading === 'missing' && this.platform === 'web') this.fix();
    });
  }

  private async stopWatching() {
    const watchId = this.watchId;
    this.watchId = undefined;
    const id = await watchId;
    // An iPhone cancels open location requests when the app stops following the location. So let them finish first.
    while (this.platform === 'ios' && this.pendingFix) await this.pendingFix;
    if (id) await Geolocation.clearWatch({ id });
  }

  private emit(reading: Fix | NoFix) {
    for (const it of this.watchers) it.next(reading);
  }

  /** Opens this app's page in the phone's settings. Only works on Android. */
  async openSettings() {
    const { AndroidSettings, NativeSettings } = await import('capacitor-native-settings');
    return NativeSettings.openAndroid({ option: AndroidSettings.ApplicationDetails });
  }
}
