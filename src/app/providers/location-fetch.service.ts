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
import { writtenDay } from './days';
import { DeviceApp } from './device/app';
import { inFront$ } from './device/in-front';
import { DevicePosition, Fix, NoFix } from './device/position';
import { LocationStatus, PositionSample } from './location-fetch.records';
import { LocationService } from './location.service';
import { distance } from './point';
import { Stopped } from './stopped';
import { stopwatch } from './stopwatch';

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

const written = (time = Date.now()) => writtenDay(new Date(time), 'position');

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
 * Follows the device on each screen whose route says `data: { followed: true }`, as long as its address says
 * nothing more and the app is in front. A screen injects this and reads, and has nothing to start or stop.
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
  private heard = () => Infinity;
  /** How old samples are. */
  private readonly ages = new WeakMap<PositionSample, () => number>();
  /** The addresses of forms that need it though their routes don't say so. */
  private readonly forms = new Set<string>();
  private readonly formOpened = new Subject<void>();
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
    merge(this.router.events.pipe(filter((event) => event instanceof NavigationEnd)), this.formOpened)
      .pipe(
        startWith(undefined),
        map(() => ({ url: this.router.url, isFollowed: this.isFollowed() })),
        distinctUntilChanged((a, b) => a.url === b.url && a.isFollowed === b.isFollowed),
        tap(({ isFollowed }) => {
          if (!isFollowed) this.reading.set(undefined);
          this.tell(false, 'red');
        }),
        switchMap(({ isFollowed }) => (isFollowed ? inFront$ : of(false))),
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

  /** A form that follows makes its screen one of those. */
  followHere() {
    this.forms.add(this.router.url);
    this.formOpened.next();
  }

  /** Where the device is now. Undefined when it has left the place of the latest sample, or may have. */
  here(): PositionSample | undefined {
    const sample = this.sample();
    if (!sample) return undefined;
    const { latitude: lat, longitude: lng } = sample;
    const still = this.stillAt();
    const isStill = still && distance(still, { lat, lng }) < STILL_M;
    return isStill || this.ages.get(sample)!() <= OLD_MS ? sample : undefined;
  }

  /** Where a device is that is followed, as far as it has told just now. */
  stillAt(): Fix | undefined {
    const at = this.at();
    return at && this.heard() < SILENCE_MS ? { ...at, time: Date.now() } : undefined;
  }

  /** A position as records carry it, with the names of its place as far as the server knows them. */
  async sampleOf(fix: Fix): Promise<PositionSample> {
    const { lat, lng, accuracy } = fix;
    const near = this.sample();
    const isThere = near && distance({ lat: near.latitude, lng: near.longitude }, fix) < NEAR_M;
    const named = isThere ? near : await this.lookUp(fix, written(fix.time));
    const { starttime, ulb_nm, svm_nm } =
      typeof named === 'object' ? named : { starttime: written(fix.time) };
    return { starttime, time: written(fix.time), latitude: lat, longitude: lng, ulb_nm, svm_nm, accuracy };
  }

  /** Asks the device again after a refusal. While the position is followed, nothing changes. */
  checkGPSPermission() {
    this.told.clear();
    this.asked.next();
  }

  private isFollowed(): boolean {
    let route = this.router.routerState.snapshot.root;
    while (route.firstChild) route = route.firstChild;
    const { url } = this.router;
    return this.forms.has(url) || (route.data['followed'] === true && !/[?#]|\/$/.test(url));
  }

  private samples(): Observable<PositionSample | string> {
    if (!environment.production) {
      return testSamples.pipe(
        tap((sample) => {
          const { latitude: lat, longitude: lng, accuracy } = sample;
          this.ages.set(sample, stopwatch());
          this.report({ lat, lng, accuracy, time: Date.now() });
        }),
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
    }).pipe(retry({ delay: (error) => (error instanceof Stopped ? EMPTY : of(error)) }));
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
    const age = stopwatch();
    const { lat: latitude, lng: longitude, accuracy } = fix;
    const reply = await this.ask.reply<Partial<PositionSample>[]>('CmsnrVst/getlatlong', {
      post: { latitude, longitude },
    });
    if (reply?.status !== 200) return reply?.message ?? '';
    const { ulb_nm, svm_nm } = reply.data?.[0] ?? {};
    const sample = { starttime, time, latitude, longitude, ulb_nm, svm_nm, accuracy };
    this.ages.set(sample, age);
    return sample;
  }

  private report(reading: Fix | NoFix) {
    if (reading === 'missing' && this.stillAt()) return;
    this.heard = stopwatch();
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
