import { DestroyRef, Signal, computed, effect, inject, signal, untracked } from '@angular/core';
import { Subscription, takeUntil, takeWhile, timer } from 'rxjs';
import { Messages } from '../messages';
import { LoadingOverlay } from '../loading-overlay';
import { DevicePosition, Fix, NoFix } from '../device/position';
import { DraftPart } from '../forms/form-parts';
import { LocationFetchService } from './location-fetch.service';
import { LocationService } from './location.service';
import { distance } from './point';
import { stopwatch } from '../stopwatch';

const REASONS: Record<NoFix, string> = {
  denied: 'This app is not allowed to use your location. Allow it in the settings.',
  off: 'Location is switched off. Switch it on.',
  missing: 'Your location was not found.',
};

/** Locations up to this many metres apart count as the same. */
const NEAR_M = 100;
/** For this many milliseconds, more exact locations replace the first one: GPS is inexact at first. */
const REFINING_MS = 60_000;
/** A location that is accurate to this many metres is exact enough. */
const SURE_M = 10;
/** If no newer location is found, the last one can be used for this many milliseconds. */
const RECENT_MS = 120_000;

/**
 * Which location a record gets:
 * - `following`: where the user saves it. The device is followed while the form is open.
 * - `once`: where the user opened the form.
 * - `sending`: where the user saves it. The location is only requested then.
 */
export type Following = 'following' | 'once' | 'sending';

type RecordLocation = Fix & { entered?: string };

/**
 * The location of the record in a form. `Following` says which location that is.
 *
 * The location is fixed once the user has left the form or tried to save it: a bench that is sent later, from the
 * office, keeps its location in the street. If the user has changed the form since, and is clearly elsewhere by now,
 * they are asked which location is right.
 *
 * Before sending, forms call `readyToSend()`, or `required()` if the record needs a location. Both return undefined if
 * nothing should be sent. docs/sending.md explains the other steps of saving.
 *
 *     readonly here = new FormLocation('following');
 *     readonly draftForm = new DraftForm(() => 'new bench', { typed: this.typed, here: this.here });
 *
 *     const at = await this.here.readyToSend();
 *     if (!at) return; // The user doesn't want to send it without a location.
 *     const { lat = 0, lng = 0 } = at;
 */
export class FormLocation implements DraftPart {
  private readonly overlay = inject(LoadingOverlay);
  private readonly device = inject(DevicePosition);
  private readonly followed = inject(LocationFetchService);
  private readonly location = inject(LocationService);
  private readonly messages = inject(Messages);

  private readonly recordLocation = signal<RecordLocation | undefined>(undefined);
  readonly at = computed((): Fix | undefined => this.recordLocation(), {
    equal: (a, b) => a === b || (!!a && !!b && distance(a, b) === 0),
  });
  /** True if no location was found when the form opened. */
  readonly missing = signal(false);
  readonly isFilledByApp = true;
  private readonly kind: Signal<Following | undefined>;
  entered = () => '';
  private readingAge = () => Infinity;
  private refining?: Subscription;
  private latestRequest?: object;

  constructor(kind: Following | (() => Following | undefined)) {
    this.kind = computed(() => (typeof kind === 'string' ? kind : kind()));
    inject(DestroyRef).onDestroy(() => this.stopLocating());
    effect(() => {
      if (this.kind() === 'following') untracked(() => this.followed.followHere());
    });
    effect(() => {
      const at = this.followed.at();
      if (at && this.kind() === 'following') untracked(() => this.update(at));
    });
  }

  /**
   * Call this before sending. Returns the record's location, `{}` if the user agrees to send none, and undefined if
   * nothing should be sent.
   *
   * `tapped`: where the user was when they tapped "Save".
   */
  async readyToSend(tapped = this.followed.stillAt()): Promise<Partial<Fix> | undefined> {
    if (!this.kind()) return {};
    const found = await this.locate(tapped);
    if (typeof found !== 'string') return found;
    const without = await this.messages.confirm(
      'Send it without your location?',
      REASONS[found],
      'Send without',
    );
    return without ? {} : undefined;
  }

  /**
   * Like `readyToSend()`, for records that need a location. If there is none, shows a message: `unfound` if the device
   * can't find it, otherwise `missing`.
   */
  async required(
    missing: string,
    {
      tapped = this.followed.stillAt(),
      ms = 4000,
      dismiss,
      unfound = missing,
    }: { tapped?: Fix; ms?: number; dismiss?: boolean; unfound?: string } = {},
  ): Promise<Fix | undefined> {
    const found = await this.locate(tapped);
    if (typeof found !== 'string') return found;
    if (found === 'denied') this.location.showSettingsAlert();
    this.messages.toast(found === 'missing' ? unfound : missing, ms, { dismiss });
    if (this.kind() === 'following') this.followed.checkGPSPermission();
    return undefined;
  }

  /** Keeps the location, even if the user walks on. Call this if the record can't be sent yet after a tap on "Save". */
  stay() {
    this.recordLocation.update((at) => at && { entered: this.entered(), ...at });
  }

  /** Sets the record's location to where the user is now. */
  async takeAnew(): Promise<Fix | undefined> {
    const found = this.followed.stillAt() ?? (await this.overlay.showDuring(() => this.device.ownFix()));
    const at = found && this.location.orTell(found);
    if (at) this.recordLocation.set(at);
    return at;
  }

  toDraft(): unknown {
    return this.recordLocation();
  }

  /** Restores the location from a draft. Without `data`, finds the location for a new record. */
  async restore(data: unknown) {
    this.stopLocating();
    const request = (this.latestRequest = {});
    this.recordLocation.set(data ? { entered: this.entered(), ...(data as RecordLocation) } : undefined);
    this.missing.set(false);
    if (data || !this.kind() || this.kind() === 'sending') return;
    const found = this.followed.stillAt() ?? (await this.device.fix());
    if (request !== this.latestRequest || this.recordLocation()) return;
    this.recordLocation.set(this.location.orTell(found));
    this.missing.set(!this.recordLocation());
    if (this.kind() === 'once') this.refine();
  }

  private stopLocating() {
    this.latestRequest = undefined;
    this.refining?.unsubscribe();
  }

  private async locate(tapped: Fix | undefined): Promise<Fix | NoFix | undefined> {
    const found = await this.choose(tapped);
    if (typeof found !== 'object') return found;
    const { lat, lng, accuracy, time } = found;
    this.recordLocation.set({ lat, lng, accuracy, time, entered: this.entered() });
    return { lat, lng, accuracy, time };
  }

  /** Returns the record's location or the user's current one. If both may be right, asks the user. */
  private async choose(tapped: Fix | undefined): Promise<Fix | NoFix | undefined> {
    const previous = this.recordLocation();
    const isFixed = previous?.entered !== undefined;
    const isOnce = this.kind() === 'once';
    if (previous && (isFixed ? previous.entered === this.entered() : isOnce)) return previous;
    const current = tapped ?? (await this.overlay.showDuring(() => this.device.fix())) ?? 'missing';
    // The user may have just allowed the app to read the location: start to follow the device.
    if (!tapped && typeof current === 'object' && this.kind() === 'following')
      this.followed.checkGPSPermission();
    if (typeof current !== 'object')
      return previous && (isFixed || this.readingAge() <= RECENT_MS) ? previous : current;
    if (!previous || !isFixed) return this.update(current);
    const metres = distance(previous, current);
    if (metres <= NEAR_M) return isOnce ? previous : current;
    if (metres <= Math.max(previous.accuracy, current.accuracy))
      return current.accuracy < previous.accuracy ? current : previous;
    const distanceText = metres < 1000 ? `${Math.round(metres)} m` : `${(metres / 1000).toFixed(1)} km`;
    const wantsCurrent = await this.messages.confirm(
      'Where is it?',
      `You began this ${distanceText} from here, and have changed it since. Which place do you want to save?`,
      'Where I am now',
      'Where I began',
    );
    return wantsCurrent === undefined ? undefined : wantsCurrent ? current : previous;
  }

  private update(reading: Fix): Fix {
    const previous = this.recordLocation();
    if (previous?.entered !== undefined) return previous;
    this.readingAge = stopwatch();
    const isVague =
      previous &&
      reading.accuracy > Math.max(NEAR_M, previous.accuracy) &&
      distance(previous, reading) <= reading.accuracy;
    if (!isVague) this.recordLocation.set(reading);
    return isVague ? previous : reading;
  }

  private refine() {
    const isVague = (at = this.recordLocation()) => !!at && at.entered === undefined && at.accuracy > SURE_M;
    if (!isVague()) return;
    this.refining = this.device
      .watch()
      .pipe(
        takeUntil(timer(REFINING_MS)),
        takeWhile(() => isVague()),
      )
      .subscribe((reading) => {
        const previous = this.recordLocation()!;
        const isFiner = typeof reading === 'object' && reading.accuracy < previous.accuracy;
        if (isFiner && distance(previous, reading) <= previous.accuracy) this.recordLocation.set(reading);
      });
  }
}
