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
import { DevicePosition, Fix, NoFixReason } from '../device/position';
import { LocationStatus, NamedLocation } from './location-fetch.records';
import { LocationService } from './location.service';
import { Point, distance } from './point';
import { Cancelled } from '../cancelled';
import { stopwatch } from '../stopwatch';

/** Milliseconds until the app asks the server again which town and secretariat the user is in. */
const PLACE_NAMES_INTERVAL_MS = 10_000;
/** If the device reports nothing for this many milliseconds, the app requests the location again. */
const MAX_SILENCE_MS = 15_000;
const MAX_AGE_MS = 30_000;

/** Locations less than this many metres apart get the same town and secretariat. */
const SAME_AREA_M = 100;
/** GPS readings of a resting phone differ by up to this many metres. */
const GPS_JITTER_M = 30;

const isRefusal = (reading: unknown): reading is 'denied' | 'off' =>
  reading === 'denied' || reading === 'off';

interface TimedLocation {
  location: NamedLocation;
  age: () => number;
}

const formatTime = (time = Date.now()) => formatDate(new Date(time), 'position');

function createNamedLocation(
  fix: Fix,
  { ulb_nm, svm_nm }: Partial<NamedLocation>,
  time: string,
  starttime = time,
): NamedLocation {
  const { lat: latitude, lng: longitude, accuracy } = fix;
  return { starttime, time, latitude, longitude, ulb_nm, svm_nm, accuracy };
}

const testFixes = timer(0, PLACE_NAMES_INTERVAL_MS).pipe(
  map((): Fix => {
    const step = () => (Math.random() - 0.5) / 1000;
    return { lat: 16.506 + step(), lng: 80.628 + step(), accuracy: 5, time: Date.now() };
  }),
);

/**
 * The user's current location, and the names of the town and secretariat there. Forms that save a location use
 * `FormLocation` instead.
 *
 * The device is tracked on screens whose route has `data: { tracksLocation: true }`, and on forms that call
 * `trackOnThisScreen()`. If the address has query parameters, such as `?page=2`, only `trackOnThisScreen()` works.
 *
 * - `latestLocation()`: the latest location
 * - `recentLocation()`: the latest location, or undefined if it is old
 * - `lctndtas$()`: the latest location with the names of its town and secretariat
 * - `recentNamedLocation()`: the same, or undefined if the user has probably moved on
 */
@Injectable({ providedIn: 'root' })
export class LocationFetchService {
  private readonly deviceApp = inject(DeviceApp);
  private readonly api = inject(Api);
  private readonly devicePosition = inject(DevicePosition);
  private readonly locationService = inject(LocationService);
  private readonly messages = inject(Messages);
  private readonly router = inject(Router);

  private readonly latestNamedLocation = signal<TimedLocation | undefined>(undefined);
  private readonly status = signal<LocationStatus>({ isLocationFetching: false, locationStatus: 'red' });
  private readonly retries = new Subject<void>();
  /** Undefined on screens that need no location. */
  private readonly reading = signal<Fix | NoFixReason | undefined>(undefined);
  private readingAge = () => Infinity;
  private readonly trackedUrls = new Set<string>();
  private readonly trackedScreenAdded = new Subject<void>();
  private readonly shownErrors = new Set<string>();

  /** The latest location with the names of its town and secretariat. It may be old: see `recentNamedLocation()`. */
  readonly lctndtas$ = computed(() => this.latestNamedLocation()?.location);
  readonly locationStatus$ = this.status.asReadonly();
  readonly latestLocation = computed(() => {
    const reading = this.reading();
    return typeof reading === 'object' ? reading : undefined;
  });
  readonly refusal = computed(() => {
    const reading = this.reading();
    return isRefusal(reading) ? reading : undefined;
  });

  constructor() {
    merge(this.router.events.pipe(filter((event) => event instanceof NavigationEnd)), this.trackedScreenAdded)
      .pipe(
        startWith(undefined),
        map(() => ({ url: this.router.url, isTracked: this.isTracked() })),
        distinctUntilChanged((a, b) => a.url === b.url && a.isTracked === b.isTracked),
        tap(({ isTracked }) => {
          if (!isTracked) this.reading.set(undefined);
          this.setStatus(false, 'red');
        }),
        switchMap(({ isTracked }) => (isTracked ? inForeground$ : of(false))),
        switchMap((isWanted) => (isWanted ? this.watchNamedLocation() : EMPTY)),
      )
      .subscribe((result) => {
        if (typeof result === 'object') {
          this.latestNamedLocation.set(result);
          this.shownErrors.clear();
        } else if (this.isFirstTime(result)) this.messages.toast(result, 3000, { outcome: 'failure' });
        this.setStatus(false, this.recentNamedLocation() ? 'green' : 'orange');
      });
  }

  /** Tracks the device on the current screen, even if its route lacks `tracksLocation: true`. */
  trackOnThisScreen() {
    this.trackedUrls.add(this.router.url);
    this.trackedScreenAdded.next();
  }

  /** Returns the user's location; undefined if they have probably moved on. */
  recentNamedLocation(): NamedLocation | undefined {
    const latestNamedLocation = this.latestNamedLocation();
    const isThere =
      latestNamedLocation &&
      (this.isNearLatest(GPS_JITTER_M, this.recentLocation()) || latestNamedLocation.age() <= MAX_AGE_MS);
    return isThere ? latestNamedLocation.location : undefined;
  }

  /** Returns the latest location; undefined if it is older than 15 s. */
  recentLocation(): Fix | undefined {
    const latestLocation = this.latestLocation();
    return latestLocation && this.readingAge() < MAX_SILENCE_MS
      ? { ...latestLocation, time: Date.now() }
      : undefined;
  }

  /** Adds the names of the town and secretariat to a location. */
  async lookUpPlaceNames(fix: Fix): Promise<NamedLocation> {
    const near = this.isNearLatest(SAME_AREA_M, fix) ? this.lctndtas$() : undefined;
    const names = near ?? (await this.fetchPlaceNames(fix));
    return createNamedLocation(
      fix,
      typeof names === 'object' ? names : {},
      formatTime(fix.time),
      near?.starttime,
    );
  }

  /** After a refusal, requests the location again, for example once the user has allowed it. */
  checkGPSPermission() {
    this.shownErrors.clear();
    this.retries.next();
  }

  private isTracked(): boolean {
    let route = this.router.routerState.snapshot.root;
    while (route.firstChild) route = route.firstChild;
    const { url } = this.router;
    return this.trackedUrls.has(url) || (route.data['tracksLocation'] === true && !/[?#]|\/$/.test(url));
  }

  private isNearLatest(metres: number, point: Point | undefined): boolean {
    const { latitude: lat, longitude: lng } = this.lctndtas$() ?? {};
    return !!point && !!lat && !!lng && distance(point, { lat, lng }) < metres;
  }

  private watchNamedLocation(): Observable<TimedLocation | string> {
    if (!environment.production) {
      const names = { ulb_nm: 'Test ULB', svm_nm: 'Test SVM' };
      return testFixes.pipe(
        tap((fix) => this.setReading(fix)),
        map((fix) => ({ location: createNamedLocation(fix, names, formatTime()), age: stopwatch() })),
      );
    }
    return this.retries.pipe(
      startWith(undefined),
      exhaustMap(() => this.watchDevice()),
    );
  }

  private watchDevice(): Observable<TimedLocation | string> {
    return defer(() => {
      const starttime = formatTime();
      this.setStatus(!this.recentNamedLocation(), this.recentNamedLocation() ? 'green' : 'orange');
      return from(this.devicePosition.isAllowed()).pipe(
        switchMap((isAllowed) => this.watchReadings(isAllowed)),
        takeWhile((reading) => !isRefusal(reading)),
        filter((reading) => typeof reading === 'object'),
        throttleTime(PLACE_NAMES_INTERVAL_MS),
        mergeMap(async (fix) => {
          const [time, age] = [formatTime(), stopwatch()];
          const names = await this.fetchPlaceNames(fix);
          return typeof names === 'string'
            ? names
            : { location: createNamedLocation(fix, names, time, starttime), age };
        }),
      );
    }).pipe(retry({ delay: (error) => (error instanceof Cancelled ? EMPTY : of(error)) }));
  }

  /** Emits at once, and whenever the device moves. */
  private watchReadings(isAllowed: boolean): Observable<Fix | NoFixReason> {
    // After a refusal, don't ask the user again on each screen.
    const refusal = !isAllowed && (['denied', 'off'] as const).find((it) => this.shownErrors.has(it));
    const answer = from(refusal ? [refusal] : this.devicePosition.getLocation()).pipe(
      tap((reading) => this.setReading(reading)),
      shareReplay(1),
    );
    // Wait for the user's answer: the phone shows only one permission prompt at a time.
    const canWatch: Observable<unknown> = isAllowed ? of(true) : answer;
    const moves = canWatch.pipe(
      switchMap(() => this.devicePosition.watchLocation().pipe(timeout({ each: MAX_SILENCE_MS }))),
      tap((reading) => this.setReading(reading)),
    );
    return merge(answer, moves.pipe(skipUntil(answer)));
  }

  /** Returns the names of the town and secretariat at a location, or the server's error message. */
  private async fetchPlaceNames({
    lat: latitude,
    lng: longitude,
  }: Point): Promise<Partial<NamedLocation> | string> {
    const reply = await this.api.getReply<Partial<NamedLocation>[]>('CmsnrVst/getlatlong', {
      post: { latitude, longitude },
    });
    return reply?.status === 200 ? (reply.data?.[0] ?? {}) : (reply?.message ?? '');
  }

  private setReading(reading: Fix | NoFixReason) {
    if (reading === 'missing' && this.recentLocation()) return;
    this.readingAge = stopwatch();
    this.reading.set(reading);
    if (typeof reading === 'object') return;
    this.setStatus(false, reading === 'denied' ? 'red' : 'orange');
    if (!this.isFirstTime(reading)) return;
    if (reading === 'denied') this.offerSettings();
    if (reading === 'missing')
      this.messages.toast('Location Alert! Error Fetching Location', 3000, { outcome: 'failure' });
  }

  private isFirstTime(text: string) {
    const isFirstTime = !this.shownErrors.has(text);
    this.shownErrors.add(text);
    return isFirstTime;
  }

  private async offerSettings() {
    const opensSettings = await this.locationService.showSettingsAlert();
    if (opensSettings) this.deviceApp.onNextResume(() => this.checkGPSPermission());
  }

  private setStatus(isLocationFetching: boolean, locationStatus: LocationStatus['locationStatus']) {
    this.status.set({ isLocationFetching, locationStatus });
  }
}
