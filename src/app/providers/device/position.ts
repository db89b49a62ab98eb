import { Injectable, inject } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Geolocation, Position, PositionOptions } from '@capacitor/geolocation';
import { Observable, Subscriber, firstValueFrom, fromEvent } from 'rxjs';
import { Point, pointOf } from '../position/point';
import { stopwatch } from '../stopwatch';
import { SystemQuestions } from './system-questions';

/** Where the device is, or was. */
export interface Fix extends Point {
  /** the radius in metres that it is sure of */
  accuracy: number;
  /** when it was there, in ms as `Date.now()` has them */
  time: number;
}

/** Why there is no fix: the app may not know, location is switched off and stays so, or none was found. */
export type NoFix = 'denied' | 'off' | 'missing';

const FIND_MS = 10_000;
/** A browser may hide its question to the user, who then never answers it. A phone may drop a question. */
const ANSWER_MS = 30_000;
/** A reading that is older was made for an earlier question. */
const NEW_MS = 15_000;

const OPTIONS: PositionOptions = {
  enableHighAccuracy: true,
  timeout: FIND_MS,
  maximumAge: 0,
  // Android's own choice is once a time-out, which comes now just before, now just after 10 s.
  interval: 5_000,
};

/** By the codes of browsers and of the phones' plugin. Anything else is a position that wasn't found. */
const REASONS: Record<string, NoFix> = {
  1: 'denied',
  'OS-PLUG-GLOC-0003': 'denied',
  // iPhones offer no way to switch location on: as after a refusal, only the settings help.
  'OS-PLUG-GLOC-0007': 'denied',
  'OS-PLUG-GLOC-0008': 'denied',
  'OS-PLUG-GLOC-0009': 'off',
  'OS-PLUG-GLOC-0017': 'off',
};

/** The time is that of the phone's own clock: satellites have another one, and a phone may be minutes off. */
function fixOf({ coords }: Position): Fix | NoFix {
  const at = pointOf({ lat: coords.latitude, lng: coords.longitude });
  return at ? { ...at, accuracy: coords.accuracy, time: Date.now() } : 'missing';
}

const reasonOf = (error: { code?: string | number } | undefined) => REASONS[error?.code ?? ''] ?? 'missing';

/**
 * Tells which of the readings in answer to a question are left over from an earlier one: an iPhone may begin with such
 * a one, and repeat it. The next one is new however old it looks, for the phone's clock may be wrong.
 */
function leftovers(platform: string) {
  let before: number | undefined;
  return ({ timestamp }: Position) => {
    const isNext = before !== undefined && before !== timestamp;
    before = timestamp;
    return platform === 'ios' && !isNext && Date.now() - timestamp > NEW_MS;
  };
}

/** Lets a browser end what it has just answered. */
const pause = (ms = 0) => new Promise((go) => setTimeout(go, ms));

/** Settles once the user goes on in the app, which a question of the system would cover. */
async function inUse() {
  await pause(1000); // the second of two quick taps
  await firstValueFrom(fromEvent(document, 'pointerdown'));
}

/**
 * Asks the phone where it is, once or as it moves. The system itself then asks the user for a missing permission,
 * and to switch location on.
 */
@Injectable({ providedIn: 'root' })
export class DevicePosition {
  private readonly questions = inject(SystemQuestions);
  readonly platform = Capacitor.getPlatform() as 'android' | 'ios' | 'web';
  private running?: Promise<Fix | NoFix>;
  private readonly followers = new Set<Subscriber<Fix | NoFix>>();
  private watching?: Promise<string>;

  /** One fix. Who asks meanwhile gets the same answer: the system refuses a second question beside the first. */
  fix(): Promise<Fix | NoFix> {
    this.running ??= this.ask().finally(() => {
      this.running = undefined;
      this.follow();
    });
    return this.running;
  }

  /** The position for what happens at this moment, such as a photo: it shares no answer with anything else. */
  async ownFix(): Promise<Fix | NoFix> {
    while (this.running) await this.running;
    return this.fix();
  }

  /**
   * Whether the system would give a fix without a question to the user. Where only a rough place is allowed, it would ask
   * for the exact one: that counts as no.
   */
  async isAllowed(): Promise<boolean> {
    try {
      return (await Geolocation.checkPermissions()).location === 'granted';
    } catch {
      return false; // location is switched off
    }
  }

  /** Fixes as they come, and failures between them. */
  watch(): Observable<Fix | NoFix> {
    return new Observable((readings) => {
      this.followers.add(readings);
      this.follow();
      return () => {
        this.followers.delete(readings);
        if (!this.followers.size) this.rest();
      };
    });
  }

  /**
   * While a browser follows a device that stands still, it leaves every question open. So following rests during a
   * question, and the followers hear the answer.
   */
  private async ask(): Promise<Fix | NoFix> {
    if (this.platform !== 'web')
      return (await this.isAllowed())
        ? this.findInTime()
        : this.questions.inTurn(() => this.findInTime(inUse()));
    this.rest();
    await pause();
    const answer = await this.findInTime();
    this.tell(answer);
    await pause();
    return answer;
  }

  private findInTime(since = Promise.resolve()): Promise<Fix | NoFix> {
    const isLate = since.then(() => pause(ANSWER_MS)).then(() => 'missing' as const);
    return Promise.race([this.find(), isLate]);
  }

  private async find(): Promise<Fix | NoFix> {
    const isLeftover = leftovers(this.platform);
    const waited = stopwatch();
    try {
      for (;;) {
        const position = await Geolocation.getCurrentPosition(OPTIONS);
        if (!isLeftover(position)) return fixOf(position);
        if (waited() > FIND_MS) return 'missing';
        await pause(1000);
      }
    } catch (error) {
      return reasonOf(error as { code?: string });
    }
  }

  private follow() {
    if (!this.followers.size || this.watching || (this.running && this.platform === 'web')) return;
    this.watching = this.begin();
  }

  private async begin(): Promise<string> {
    const isLeftover = leftovers(this.platform);
    // Android would ask the user once more for the exact place where it may tell only roughly.
    const enableHighAccuracy = this.platform !== 'android' || (await this.isAllowed());
    return Geolocation.watchPosition({ ...OPTIONS, enableHighAccuracy }, (position, error) => {
      if (position && isLeftover(position)) return;
      const reading = position ? fixOf(position) : reasonOf(error);
      this.tell(reading);
      // A device that doesn't move tells only when it is asked.
      if (reading === 'missing' && this.platform === 'web') this.fix();
    });
  }

  private async rest() {
    const watching = this.watching;
    this.watching = undefined;
    const id = await watching;
    // With its last watch an iPhone drops every open question.
    while (this.platform === 'ios' && this.running) await this.running;
    if (id) await Geolocation.clearWatch({ id });
  }

  private tell(reading: Fix | NoFix) {
    for (const it of this.followers) it.next(reading);
  }

  /** The system's page of this app. Android only. */
  async openSettings() {
    const { AndroidSettings, NativeSettings } = await import('capacitor-native-settings');
    return NativeSettings.openAndroid({ option: AndroidSettings.ApplicationDetails });
  }
}
