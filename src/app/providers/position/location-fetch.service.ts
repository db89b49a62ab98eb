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
import { Api } from '../api-service/api';
import { Messages } from '../messages';
import { formatDate } from '../days';
import { DeviceApp } from '../device/app';
import { inForeground$ } from '../device/foreground';
import { DevicePosition, Fix, NoFix } from '../device/position';
import { LocationStatus, PositionSample } from './location-fetch.records';
import { LocationService } from './location.service';
import { Point, distance } from './point';
import { Cancelled } from '../cancelled';
import { stopwatch } from '../stopwatch';

/** Milliseconds until the app asks the server again which town and secretariat the user is in. */
const PAUSE_MS = 10_000;
/** If the device reports nothing for this many milliseconds, the app requests the location again. */
const SILENCE_MS = 15_000;
const OLD_MS = 30_000;

/** Locations less than this many metres apart get the same town and secretariat. */
const NEAR_M = 100;
/** GPS readings of a resting phone differ by up to this many metres. */
const STILL_M = 30;

const isRefusal = (reading: unknown): reading is 'denied' | 'off' =>
  reading === 'denied' || reading === 'off';

interface TimedSample {
  sample: PositionSample;
  age: () => number;
}

const timeText = (time = Date.now()) => formatDate(new Date(time), 'position');

function sampleAt(
  fix: Fix,
  { ulb_nm, svm_nm }: Partial<PositionSample>,
  time: string,
  starttime = time,
): PositionSample {
  const { lat: latitude, lng: longitude, accuracy } = fix;
  return { starttime, time, latitude, longitude, ulb_nm, svm_nm, accuracy };
}

const testFixes = timer(0, PAUSE_MS).pipe(
  map((): Fix => {
    const step = () => (Math.random() - 0.5) / 1000;
    return { lat: 16.506 + step(), lng: 80.628 + step(), accuracy: 5, time: Date.now() };
  }),
);

/**
 * The user's current location, and the names of the town and secretariat there. Forms that save a location use
 * `FormLocation` instead.
 *
 * The device is followed on screens whose route has `data: { followed: true }`, and on forms that call `followHere()`.
 * If the address has query parameters, such as `?page=2`, only `followHere()` works.
 *
 * - `at()`: the latest location
 * - `stillAt()`: the latest location, or undefined if it is old
 * - `lctndtas$()`: the latest location with the names of its town and secretariat
 * - `here()`: the same, or undefined if the user has probably moved on
 */
@Injectable({ providedIn: 'root' })
export class LocationFetchService {
  private readonly app = inject(DeviceApp);
  private readonly api = inject(Api);
  private readonly device = inject(DevicePosition);
  private readonly location = inject(LocationService);
  private readonly messages = inject(Messages);
  private readonly router = inject(Router);

  private readonly latest = signal<TimedSample | undefined>(undefined);
  private readonly status = signal<LocationStatus>({ isLocationFetching: false, locationStatus: 'red' });
  private readonly retries = new Subject<void>();
  /** Undefined on screens that need no location. */
  private readonly reading = signal<Fix | NoFix | undefined>(undefined);
  private readingAge = () => Infinity;
  private readonly followedUrls = new Set<string>();
  private readonly formOpened = new Subject<void>();
  private readonly shownErrors = new Set<string>();

  /** The latest location with the names of its town and secretariat. It may be old: see `here()`. */
  readonly lctndtas$ = computed(() => this.latest()?.sample);
  readonly locationStatus$ = this.status.asReadonly();
  readonly at = computed(() => {
    const reading = this.reading();
    return typeof reading === 'object' ? reading : undefined;
  });
  readonly refusal = computed(() => {
    const reading = this.reading();
    return isRefusal(reading) ? reading : undefined;
  });

  constructor() {
    merge(this.router.events.pipe(filter((event) => event instanceof NavigationEnd)), this.formOpened)
      .pipe(
        startWith(undefined),
        map(() => ({ url: this.router.url, isFollowed: this.isFollowed() })),
        distinctUntilChanged((a, b) => a.url === b.url && a.isFollowed === b.isFollowed),
        tap(({ isFollowed }) => {
          if (!isFollowed) this.reading.set(undefined);
          this.setStatus(false, 'red');
        }),
        switchMap(({ isFollowed }) => (isFollowed ? inForeground$ : of(false))),
        switchMap((isWanted) => (isWanted ? this.samples() : EMPTY)),
      )
      .subscribe((result) => {
        if (typeof result === 'object') {
          this.latest.set(result);
          this.shownErrors.clear();
        } else if (this.isFirstTime(result)) this.messages.toast(result, 3000, { outcome: 'failure' });
        this.setStatus(false, this.here() ? 'green' : 'orange');
      });
  }

  /** Follows the device on the current screen, even if its route lacks `followed: true`. */
  followHere() {
    this.followedUrls.add(this.router.url);
    this.formOpened.next();
  }

  /** Returns the user's location; undefined if they have probably moved on. */
  here(): PositionSample | undefined {
    const latest = this.latest();
    const isThere = latest && (this.isNearLatest(STILL_M, this.stillAt()) || latest.age() <= OLD_MS);
    return isThere ? latest.sample : undefined;
  }

  /** Returns the latest location; undefined if it is older than 15 s. */
  stillAt(): Fix | undefined {
    const at = this.at();
    return at && this.readingAge() < SILENCE_MS ? { ...at, time: Date.now() } : undefined;
  }

  /** Adds the names of the town and secretariat to a location. */
  async sampleOf(fix: Fix): Promise<PositionSample> {
    const near = this.isNearLatest(NEAR_M, fix) ? this.lctndtas$() : undefined;
    const names = near ?? (await this.namesAt(fix));
    return sampleAt(fix, typeof names === 'object' ? names : {}, timeText(fix.time), near?.starttime);
  }

  /** After a refusal, requests the location again, for example once the user has allowed it. */
  checkGPSPermission() {
    this.shownErrors.clear();
    this.retries.next();
  }

  private isFollowed(): boolean {
    let route = this.router.routerState.snapshot.root;
    while (route.firstChild) route = route.firstChild;
    const { url } = this.router;
    return this.followedUrls.has(url) || (route.data['followed'] === true && !/[?#]|\/$/.test(url));
  }

  private isNearLatest(metres: number, point: Point | undefined): boolean {
    const { latitude: lat, longitude: lng } = this.lctndtas$() ?? {};
    return !!point && !!lat && !!lng && distance(point, { lat, lng }) < metres;
  }

  private samples(): Observable<TimedSample | string> {
    if (!environment.production) {
      const names = { ulb_nm: 'Test ULB', svm_nm: 'Test SVM' };
      return testFixes.pipe(
        tap((fix) => this.report(fix)),
        map((fix) => ({ sample: sampleAt(fix, names, timeText()), age: stopwatch() })),
      );
    }
    return this.retries.pipe(
      startWith(undefined),
      exhaustMap(() => this.follow()),
    );
  }

  private follow(): Observable<TimedSample | string> {
    return defer(() => {
      const starttime = timeText();
      this.setStatus(!this.here(), this.here() ? 'green' : 'orange');
      return from(this.device.isAllowed()).pipe(
        switchMap((isAllowed) => this.readings(isAllowed)),
        takeWhile((reading) => !isRefusal(reading)),
        filter((reading) => typeof reading === 'object'),
        throttleTime(PAUSE_MS),
        mergeMap(async (fix) => {
          const [time, age] = [timeText(), stopwatch()];
          const names = await this.namesAt(fix);
          return typeof names === 'string' ? names : { sample: sampleAt(fix, names, time, starttime), age };
        }),
      );
    }).pipe(retry({ delay: (error) => (error instanceof Cancelled ? EMPTY : of(error)) }));
  }

  /** Emits at once, and whenever the device moves. */
  private readings(isAllowed: boolean): Observable<Fix | NoFix> {
    // After a refusal, don't ask the user again on each screen.
    const refusal = !isAllowed && (['denied', 'off'] as const).find((it) => this.shownErrors.has(it));
    const answer = from(refusal ? [refusal] : this.device.fix()).pipe(
      tap((reading) => this.report(reading)),
      shareReplay(1),
    );
    // Wait for the user's answer: the phone shows only one permission prompt at a time.
    const canWatch: Observable<unknown> = isAllowed ? of(true) : answer;
    const moves = canWatch.pipe(
      switchMap(() => this.device.watch().pipe(timeout({ each: SILENCE_MS }))),
      tap((reading) => this.report(reading)),
    );
    return merge(answer, moves.pipe(skipUntil(answer)));
  }

  /** Returns the names of the town and secretariat at a location, or the server's error message. */
  private async namesAt({ lat: latitude, lng: longitude }: Point): Promise<Partial<PositionSample> | string> {
    const reply = await this.api.reply<Partial<PositionSample>[]>('CmsnrVst/getlatlong', {
      post: { latitude, longitude },
    });
    return reply?.status === 200 ? (reply.data?.[0] ?? {}) : (reply?.message ?? '');
  }

  private report(reading: Fix | NoFix) {
    if (reading === 'missing' && this.stillAt()) return;
    this.readingAge = stopwatch();
    this.reading.set(reading);
    if (typeof reading === 'object') return;
    this.setStatus(false, reading === 'denied' ? 'red' : 'orange');
    if (!this.isFirstTime(reading)) return;
    if (reading === 'denied') this.askForPermission();
    if (reading === 'missing')
      this.messages.toast('Location Alert! Error Fetching Location', 3000, { outcome: 'failure' });
  }

  private isFirstTime(text: string) {
    const isFirstTime = !this.shownErrors.has(text);
    this.shownErrors.add(text);
    return isFirstTime;
  }

  private async askForPermission() {
    const opensSettings = await this.location.showSettingsAlert();
    if (opensSettings) this.app.onNextResume(() => this.checkGPSPermission());
  }

  private setStatus(isLocationFetching: boolean, locationStatus: LocationStatus['locationStatus']) {
    this.status.set({ isLocationFetching, locationStatus });
  }
}
