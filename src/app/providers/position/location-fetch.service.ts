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
import { Ask } from '../api-service/ask';
import { Messages } from '../messages';
import { writtenDay } from '../days';
import { DeviceApp } from '../device/app';
import { inFront$ } from '../device/in-front';
import { DevicePosition, Fix, NoFix } from '../device/position';
import { LocationStatus, PositionSample } from './location-fetch.records';
import { LocationService } from './location.service';
import { Point, distance } from './point';
import { Stopped } from '../stopped';
import { stopwatch } from '../stopwatch';

/** A fix is taken, and its place looked up, at most this often. */
const PAUSE_MS = 10_000;
/** A watch that says nothing for so long is started anew. */
const SILENCE_MS = 15_000;
/** Whoever walks is no longer where they were so long ago. */
const OLD_MS = 30_000;

/** Within so many metres a place has the same names. */
const NEAR_M = 100;
/** The fixes of a device that stands still lie so far apart. */
const STILL_M = 30;

/** The phone gives no position until the user changes that. */
const isRefusal = (reading: unknown): reading is 'denied' | 'off' =>
  reading === 'denied' || reading === 'off';

/** A sample and how long ago the device was there. */
interface Taken {
  sample: PositionSample;
  age: () => number;
}

const written = (time = Date.now()) => writtenDay(new Date(time), 'position');

function sampleAt(
  fix: Fix,
  { ulb_nm, svm_nm }: Partial<PositionSample>,
  time: string,
  starttime = time,
): PositionSample {
  const { lat: latitude, lng: longitude, accuracy } = fix;
  return { starttime, time, latitude, longitude, ulb_nm, svm_nm, accuracy };
}

/** Builds that aren't production need no device: they walk about one point. */
const testFixes = timer(0, PAUSE_MS).pipe(
  map((): Fix => {
    const step = () => (Math.random() - 0.5) / 1000;
    return { lat: 16.506 + step(), lng: 80.628 + step(), accuracy: 5, time: Date.now() };
  }),
);

/**
 * Follows the device while a screen is open whose route says `data: { followed: true }`, and names the town and the
 * secretariat where it is. The address of the screen may say nothing more, and the app has to be in front. A screen
 * injects this service and reads, and has nothing to start or stop.
 */
@Injectable({ providedIn: 'root' })
export class LocationFetchService {
  private readonly app = inject(DeviceApp);
  private readonly ask = inject(Ask);
  private readonly device = inject(DevicePosition);
  private readonly location = inject(LocationService);
  private readonly messages = inject(Messages);
  private readonly router = inject(Router);

  private readonly taken = signal<Taken | undefined>(undefined);
  private readonly status = signal<LocationStatus>({ isLocationFetching: false, locationStatus: 'red' });
  private readonly askedAgain = new Subject<void>();
  /** What the device said last while it is followed, and how long ago. */
  private readonly reading = signal<Fix | NoFix | undefined>(undefined);
  private sinceHeard = () => Infinity;
  /** The addresses of forms that need a position though their routes don't say so. */
  private readonly forms = new Set<string>();
  private readonly formOpened = new Subject<void>();
  /** Messages that the user has seen. They come again once the user has asked for a position, or a sample has come. */
  private readonly told = new Set<string>();

  /** The latest sample, also one from an earlier screen. While the status is green, the device is there. */
  readonly lctndtas$ = computed(() => this.taken()?.sample);
  readonly locationStatus$ = this.status.asReadonly();
  /** The latest fix: a device that stands still may give no other one. */
  readonly at = computed(() => {
    const reading = this.reading();
    return typeof reading === 'object' ? reading : undefined;
  });
  /** Why there is none as long as the user doesn't change it. */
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
          this.tell(false, 'red');
        }),
        switchMap(({ isFollowed }) => (isFollowed ? inFront$ : of(false))),
        switchMap((isWanted) => (isWanted ? this.samples() : EMPTY)),
      )
      .subscribe((taken) => {
        if (typeof taken === 'object') {
          this.taken.set(taken);
          this.told.clear();
        } else if (this.isNews(taken)) this.messages.toast(taken, 3000, { outcome: 'failure' });
        this.tell(false, this.here() ? 'green' : 'orange');
      });
  }

  /** Follows the device on this screen, too: its form needs that. */
  followHere() {
    this.forms.add(this.router.url);
    this.formOpened.next();
  }

  /** The latest sample, unless the device has left that place, or may have. */
  here(): PositionSample | undefined {
    const taken = this.taken();
    const isThere = taken && (this.isWithin(STILL_M, this.stillAt()) || taken.age() <= OLD_MS);
    return isThere ? taken.sample : undefined;
  }

  /** Where the device is now, as far as it has told so just now. */
  stillAt(): Fix | undefined {
    const at = this.at();
    return at && this.sinceHeard() < SILENCE_MS ? { ...at, time: Date.now() } : undefined;
  }

  /** A position as records carry it, with the names of its place as far as the server knows them. */
  async sampleOf(fix: Fix): Promise<PositionSample> {
    const near = this.isWithin(NEAR_M, fix) ? this.lctndtas$() : undefined;
    const names = near ?? (await this.namesAt(fix));
    return sampleAt(fix, typeof names === 'object' ? names : {}, written(fix.time), near?.starttime);
  }

  /** Asks the device again after a refusal. While the position is followed, nothing changes. */
  checkGPSPermission() {
    this.told.clear();
    this.askedAgain.next();
  }

  private isFollowed(): boolean {
    let route = this.router.routerState.snapshot.root;
    while (route.firstChild) route = route.firstChild;
    const { url } = this.router;
    return this.forms.has(url) || (route.data['followed'] === true && !/[?#]|\/$/.test(url));
  }

  /** Whether a place is so near to that of the latest sample. */
  private isWithin(metres: number, place: Point | undefined): boolean {
    const { latitude: lat, longitude: lng } = this.lctndtas$() ?? {};
    return !!place && !!lat && !!lng && distance(place, { lat, lng }) < metres;
  }

  private samples(): Observable<Taken | string> {
    if (!environment.production) {
      const names = { ulb_nm: 'Test ULB', svm_nm: 'Test SVM' };
      return testFixes.pipe(
        tap((fix) => this.report(fix)),
        map((fix) => ({ sample: sampleAt(fix, names, written()), age: stopwatch() })),
      );
    }
    return this.askedAgain.pipe(
      startWith(undefined),
      exhaustMap(() => this.follow()),
    );
  }

  /**
   * A sample at once, then as the device moves; in place of one without names the server's reason. Ends with the
   * login.
   */
  private follow(): Observable<Taken | string> {
    return defer(() => {
      const starttime = written();
      this.tell(!this.here(), this.here() ? 'green' : 'orange');
      return from(this.device.isAllowed()).pipe(
        switchMap((isAllowed) => this.readings(isAllowed)),
        takeWhile((reading) => !isRefusal(reading)),
        filter((reading) => typeof reading === 'object'),
        throttleTime(PAUSE_MS),
        mergeMap(async (fix) => {
          const [time, age] = [written(), stopwatch()];
          const names = await this.namesAt(fix);
          return typeof names === 'string' ? names : { sample: sampleAt(fix, names, time, starttime), age };
        }),
      );
    }).pipe(retry({ delay: (error) => (error instanceof Stopped ? EMPTY : of(error)) }));
  }

  /** The device's answer to a question, then its fixes as it moves. Fixes before the answer are only reported. */
  private readings(isAllowed: boolean): Observable<Fix | NoFix> {
    // A refusal stands until it is taken back, here or in the phone's settings: the system would ask anew.
    const refusal = !isAllowed && (['denied', 'off'] as const).find((it) => this.told.has(it));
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

  /** The town and the secretariat of a place, or why the server doesn't name them. */
  private async namesAt({ lat: latitude, lng: longitude }: Point): Promise<Partial<PositionSample> | string> {
    const reply = await this.ask.reply<Partial<PositionSample>[]>('CmsnrVst/getlatlong', {
      post: { latitude, longitude },
    });
    return reply?.status === 200 ? (reply.data?.[0] ?? {}) : (reply?.message ?? '');
  }

  private report(reading: Fix | NoFix) {
    if (reading === 'missing' && this.stillAt()) return;
    this.sinceHeard = stopwatch();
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
