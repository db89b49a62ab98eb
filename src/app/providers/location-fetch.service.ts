import { Injectable, computed, inject, signal } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import {
  EMPTY,
  Observable,
  Subject,
  defer,
  distinctUntilChanged,
  exhaustMap,
  filter,
  from,
  map,
  merge,
  mergeMap,
  of,
  retry,
  shareReplay,
  skipUntil,
  startWith,
  switchMap,
  takeWhile,
  tap,
  throttleTime,
  timeout,
  timer,
} from 'rxjs';
import { environment } from '@environment';
import { Ask } from './api-service/ask';
import { Messages } from './api-service/messages';
import { DeviceApp } from './device/app';
import { inFront$ } from './device/in-front';
import { DevicePosition, Fix, NoFix } from './device/position';
import { LocationStatus, PositionSample } from './location-fetch.records';
import { LocationService } from './location.service';
import { distance } from './point';
import { Stopped } from './stopped';

/** The screens on which the position is followed. An address with anything more isn't one of them. */
const ALLOWED_ROUTES = [
  '/app/tabs/tickets',
  '/app/tabs/commisioners/field/visit',
  '/BlackSpotMonitoring',
  '/BlackSpotMonitoring/add',
  '/dog-birth-control/add-dogs',
  '/dog-birth-control',
  '/strom-water-drains/add-strom-water',
  '/dustbin/add',
  '/bulkwaste/add-bwg',
  '/dog-birth-control/dbc-smry',
  '/map/current-location-fetching',
  '/BlackSpotMonitoring/bsms-map',
  '/green-coverage',
  '/green-coverage/add',
  '/green-coverage/details',
  '/water-bodies',
  '/public-wells',
  '/parks',
];

/** A fix is taken, and its place looked up, at most this often. */
const PAUSE_MS = 10_000;
/** A watch that says nothing for so long is started anew. */
const SILENCE_MS = 15_000;
/** Whoever walks is no longer where they were so long ago. */
const OLD_MS = 30_000;

const REFUSALS = ['denied', 'off'] as const;

/** Within so many metres a place has the same names. */
const NEAR_M = 100;
/** A device that stands still reports as much about it. */
const STILL_M = 30;

/** `24-12-2026 09:05:00` */
function written(time = Date.now()): string {
  const at = new Date(time);
  return `${at.toLocaleDateString('en-GB').replaceAll('/', '-')} ${at.toTimeString().slice(0, 8)}`;
}

/** In ms, as `Date.now()` has them. */
function takenAt({ time }: PositionSample): number {
  const [day, hour] = time.split(' ');
  return Date.parse(`${day.split('-').reverse().join('-')}T${hour}`);
}

/** Builds that aren't production need no device: they walk about one point. */
const testSamples = timer(0, PAUSE_MS).pipe(
  map((): PositionSample => {
    const step = () => (Math.random() - 0.5) / 1000;
    const time = written();
    return {
      starttime: time,
      time,
      latitude: 16.506 + step(),
      longitude: 80.628 + step(),
      ulb_nm: 'Test ULB',
      svm_nm: 'Test SVM',
      accuracy: 5,
    };
  }),
);

/**
 * Follows the device while one of the listed screens is open and the app in front. The address alone decides: a screen injects
 * this and reads, and has nothing to start or stop.
 */
@Injectable({ providedIn: 'root' })
export class LocationFetchService {
  private readonly app = inject(DeviceApp);
  private readonly ask = inject(Ask);
  private readonly device = inject(DevicePosition);
  private readonly location = inject(LocationService);
  private readonly messages = inject(Messages);
  private readonly router = inject(Router);

  private readonly sample = signal<PositionSample | undefined>(undefined);
  private readonly status = signal<LocationStatus>({ isLocationFetching: false, locationStatus: 'red' });
  private readonly asked = new Subject<void>();
  /** What the device said last while it is followed. */
  private readonly reading = signal<Fix | NoFix | undefined>(undefined);
  private heardAt = 0;
  /** What the user has been told. They aren't told again until they act on it or a sample comes. */
  private readonly told = new Set<string>();

  /** The latest sample, also one from an earlier screen. While the status is green, the device is there. */
  readonly lctndtas$ = this.sample.asReadonly();
  readonly locationStatus$ = this.status.asReadonly();
  /** Where the device is as it goes, as quickly as it tells: until it moves there may be no other fix. */
  readonly at = computed(() => {
    const reading = this.reading();
    return typeof reading === 'object' ? reading : undefined;
  });
  /** Whether it doesn't tell at all. */
  readonly isRefused = computed(() => REFUSALS.some((it) => it === this.reading()));

  constructor() {
    this.router.events
      .pipe(
        filter((event) => event instanceof NavigationEnd),
        map(() => this.router.url),
        startWith(this.router.url),
        distinctUntilChanged(),
        tap((url) => {
          if (!ALLOWED_ROUTES.includes(url)) this.reading.set(undefined);
          this.tell(false, 'red');
        }),
        switchMap((url) => (ALLOWED_ROUTES.includes(url) ? inFront$ : of(false))),
        switchMap((isWanted) => (isWanted ? this.samples() : EMPTY)),
      )
      .subscribe((sample) => {
        if (typeof sample === 'object') {
          this.sample.set(sample);
          this.told.clear();
        } else if (this.isNews(sample)) this.messages.toast(sample, 3000, { outcome: 'failure' });
        this.tell(false, this.here() ? 'green' : 'orange');
      });
  }

  /** Where the device is now. Undefined when it has left the place of the latest sample, or may have. */
  here(): PositionSample | undefined {
    const sample = this.sample();
    if (!sample) return undefined;
    const { latitude: lat, longitude: lng } = sample;
    const still = this.stillAt();
    const isStill = still && distance(still, { lat, lng }) < STILL_M;
    return isStill || Date.now() - takenAt(sample) <= OLD_MS ? sample : undefined;
  }

  /** Where a device is that is followed and hasn't moved since: it has nothing new to say. */
  stillAt(): Fix | undefined {
    const at = this.at();
    const isHeard = Date.now() - this.heardAt <= (this.device.isSilentWhenStill ? OLD_MS : SILENCE_MS);
    return at && isHeard ? { ...at, time: Date.now() } : undefined;
  }

  /** What a question to the device has brought; one that stands still may have left it open. */
  orStill(found: Fix | NoFix): Fix | NoFix {
    return found === 'missing' ? (this.stillAt() ?? found) : found;
  }

  /** A position as records carry it, with the names of its place when the latest sample is from there. */
  sampleOf({ lat, lng, accuracy, time }: Fix): PositionSample {
    const near = this.sample();
    const isThere = near && distance({ lat: near.latitude, lng: near.longitude }, { lat, lng }) < NEAR_M;
    const { ulb_nm, svm_nm } = (isThere && near) || {};
    const taken = written(time);
    return { starttime: taken, time: taken, latitude: lat, longitude: lng, ulb_nm, svm_nm, accuracy };
  }

  /** Asks the device again after a refusal. While the position is followed, nothing changes. */
  checkGPSPermission() {
    this.told.clear();
    this.asked.next();
  }

  private samples(): Observable<PositionSample | string> {
    if (!environment.production) {
      return testSamples.pipe(
        tap(({ latitude: lat, longitude: lng, accuracy }) =>
          this.report({ lat, lng, accuracy, time: Date.now() }),
        ),
      );
    }
    return this.asked.pipe(
      startWith(undefined),
      exhaustMap(() => this.follow()),
    );
  }

  /**
   * A sample at once, then as the device moves; the reason for one whose place can't be looked up. Over with the
   * login that asked for it.
   */
  private follow(): Observable<PositionSample | string> {
    return defer(() => {
      const starttime = written();
      this.tell(!this.here(), this.here() ? 'green' : 'orange');
      return from(this.device.isAllowed()).pipe(
        switchMap((isAllowed) => this.readings(isAllowed)),
        takeWhile((reading) => reading !== 'denied' && reading !== 'off'),
        filter((reading) => reading !== 'missing'),
        throttleTime(PAUSE_MS),
        mergeMap((fix) => this.lookUp(fix, starttime)),
      );
    }).pipe(
      tap({ error: () => this.doubt() }),
      retry({ delay: (error) => (error instanceof Stopped ? EMPTY : of(error)) }),
    );
  }

  /** The device's answer to a question, then its fixes as it moves. What it says earlier is reported already. */
  private readings(isAllowed: boolean): Observable<Fix | NoFix> {
    // A refusal stands until it is taken back, here or in the phone's settings: the system would ask anew.
    const refusal = !isAllowed && REFUSALS.find((it) => this.told.has(it));
    const answer = from(refusal ? [refusal] : this.device.fix()).pipe(
      tap((reading) => this.report(reading)),
      shareReplay(1),
    );
    // The system asks the user one question at a time.
    const isReady: Observable<unknown> = isAllowed ? of(true) : answer;
    const moves = isReady.pipe(
      switchMap(() => this.device.watch().pipe(timeout({ each: SILENCE_MS }))),
      tap((reading) => this.report(reading)),
    );
    return merge(answer, moves.pipe(skipUntil(answer)));
  }

  private async lookUp(fix: Fix, starttime: string): Promise<PositionSample | string> {
    const time = written();
    const { lat: latitude, lng: longitude, accuracy } = fix;
    const reply = await this.ask.reply<Partial<PositionSample>[]>('CmsnrVst/getlatlong', {
      post: { latitude, longitude },
    });
    if (reply?.status !== 200) return reply?.message ?? '';
    const { ulb_nm, svm_nm } = reply.data?.[0] ?? {};
    return { starttime, time, latitude, longitude, ulb_nm, svm_nm, accuracy };
  }

  /** A phone that has fallen silent doesn't know any more where it is. */
  private doubt() {
    if (!this.device.isSilentWhenStill) this.reading.set(undefined);
  }

  private report(reading: Fix | NoFix) {
    const isStill = reading === 'missing' && this.stillAt();
    if (!isStill || this.device.isSilentWhenStill) this.heardAt = Date.now();
    if (isStill) return;
    this.reading.set(reading);
    if (typeof reading === 'object') return;
    this.tell(false, reading === 'denied' ? 'red' : 'orange');
    if (!this.isNews(reading)) return;
    if (reading === 'denied') this.askForPermission();
    if (reading === 'missing')
      this.messages.toast('Location Alert! Error Fetching Location', 3000, { outcome: 'failure' });
  }

  private isNews(text: string) {
    const isNews = !this.told.has(text);
    this.told.add(text);
    return isNews;
  }

  private async askForPermission() {
    const opens = await this.location.showSettingsAlert();
    if (opens) this.app.onNextResume(() => this.checkGPSPermission());
  }

  private tell(isLocationFetching: boolean, locationStatus: LocationStatus['locationStatus']) {
    this.status.set({ isLocationFetching, locationStatus });
  }
}
