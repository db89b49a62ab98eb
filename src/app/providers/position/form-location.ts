import { DestroyRef, Signal, computed, effect, inject, signal, untracked } from '@angular/core';
import { Subscription, takeUntil, takeWhile, timer } from 'rxjs';
import { Messages } from '../messages';
import { LoadingOverlay } from '../loading-overlay';
import { DevicePosition, Fix, NoFixReason } from '../device/position';
import { DraftPart } from '../forms/form-parts';
import { LocationFetchService } from './location-fetch.service';
import { LocationService } from './location.service';
import { distance } from './point';
import { stopwatch } from '../stopwatch';

const REASON_TEXTS: Record<NoFixReason, string> = {
  denied: 'This app is not allowed to use your location. Allow it in the settings.',
  off: 'Location is switched off. Switch it on.',
  missing: 'Your location was not found.',
};

/** Locations up to this many metres apart count as the same. */
const SAME_PLACE_M = 100;
/** For this many milliseconds, more exact locations replace the first one: GPS is inexact at first. */
const IMPROVE_ACCURACY_FOR_MS = 60_000;
/** A location that is accurate to this many metres is exact enough. */
const SUFFICIENT_ACCURACY_M = 10;
/** If no newer location is found, the last one can be used for this many milliseconds. */
const MAX_READING_AGE_MS = 120_000;

/**
 * Which location a record gets:
 * - `following`: where the user saves it. The device is followed while the form is open.
 * - `once`: where the user opened the form.
 * - `sending`: where the user saves it. The location is only requested then.
 */
export type LocationMode = 'following' | 'once' | 'sending';

/** `entered`: what the user had typed when the location became fixed. Stored in drafts. */
type LocationWithInput = Fix & { entered?: string };

/**
 * The location of the record in a form. `LocationMode` says which location that is.
 *
 * The location is fixed once the user has left the form or tried to save it: a bench that is sent later, from the
 * office, keeps its location in the street. If the user has changed the form since, and is clearly elsewhere by now,
 * they are asked which location is right.
 *
 * Before sending, forms call `prepareToSend()`, or `getRequired()` if the record needs a location. Both return undefined
 * if nothing should be sent. docs/sending.md explains the other steps of saving.
 *
 *     readonly formLocation = new FormLocation('following');
 *     readonly draftForm = new DraftForm(() => 'new bench', { typed: this.typed, here: this.formLocation });
 *
 *     const location = await this.formLocation.prepareToSend();
 *     if (!location) return; // The user doesn't want to send it without a location.
 *     const { lat = 0, lng = 0 } = location;
 */
export class FormLocation implements DraftPart {
  private readonly overlay = inject(LoadingOverlay);
  private readonly devicePosition = inject(DevicePosition);
  private readonly locationTracker = inject(LocationFetchService);
  private readonly locationService = inject(LocationService);
  private readonly messages = inject(Messages);

  private readonly locationWithInput = signal<LocationWithInput | undefined>(undefined);
  readonly location = computed((): Fix | undefined => this.locationWithInput(), {
    equal: (a, b) => a === b || (!!a && !!b && distance(a, b) === 0),
  });
  /** True if no location was found when the form opened. */
  readonly isMissing = signal(false);
  readonly isFilledByApp = true;
  private readonly locationMode: Signal<LocationMode | undefined>;
  readInputAsText = () => '';
  private readingAge = () => Infinity;
  private accuracySubscription?: Subscription;
  private latestRequest?: object;

  constructor(locationMode: LocationMode | (() => LocationMode | undefined)) {
    this.locationMode = computed(() => (typeof locationMode === 'string' ? locationMode : locationMode()));
    inject(DestroyRef).onDestroy(() => this.stopLocating());
    effect(() => {
      if (this.locationMode() === 'following') untracked(() => this.locationTracker.trackOnThisScreen());
    });
    effect(() => {
      const location = this.locationTracker.latestLocation();
      if (location && this.locationMode() === 'following') untracked(() => this.update(location));
    });
  }

  /**
   * Call this before sending. Returns the record's location, `{}` if the user agrees to send none, and undefined if
   * nothing should be sent.
   *
   * `tapLocation`: where the user was when they tapped "Save".
   */
  async prepareToSend(
    tapLocation = this.locationTracker.recentLocation(),
  ): Promise<Partial<Fix> | undefined> {
    if (!this.locationMode()) return {};
    const found = await this.locate(tapLocation);
    if (typeof found !== 'string') return found;
    const without = await this.messages.confirm(
      'Send it without your location?',
      REASON_TEXTS[found],
      'Send without',
    );
    return without ? {} : undefined;
  }

  /**
   * Like `prepareToSend()`, for records that need a location. If there is none, shows a message:
   * `notFoundText` if the device can't find it, otherwise `missingText`.
   */
  async getRequired(
    missingText: string,
    {
      tapLocation = this.locationTracker.recentLocation(),
      ms = 4000,
      hasDismissButton,
      notFoundText = missingText,
    }: { tapLocation?: Fix; ms?: number; hasDismissButton?: boolean; notFoundText?: string } = {},
  ): Promise<Fix | undefined> {
    const found = await this.locate(tapLocation);
    if (typeof found !== 'string') return found;
    if (found === 'denied') this.locationService.showSettingsAlert();
    this.messages.toast(found === 'missing' ? notFoundText : missingText, ms, { hasDismissButton });
    if (this.locationMode() === 'following') this.locationTracker.checkGPSPermission();
    return undefined;
  }

  /** Keeps the location, even if the user walks on. Call this if the record can't be sent yet after a tap on "Save". */
  keepLocation() {
    this.locationWithInput.update((location) => location && { entered: this.readInputAsText(), ...location });
  }

  /** Sets the record's location to where the user is now. */
  async setToUserLocation(): Promise<Fix | undefined> {
    const found =
      this.locationTracker.recentLocation() ??
      (await this.overlay.showDuring(() => this.devicePosition.getNewLocation()));
    const location = found && this.locationService.reportIfMissing(found);
    if (location) this.locationWithInput.set(location);
    return location;
  }

  toDraft(): unknown {
    return this.locationWithInput();
  }

  /** Restores the location from a draft. Without `data`, finds the location for a new record. */
  async restore(data: unknown) {
    this.stopLocating();
    const request = (this.latestRequest = {});
    this.locationWithInput.set(
      data ? { entered: this.readInputAsText(), ...(data as LocationWithInput) } : undefined,
    );
    this.isMissing.set(false);
    if (data || !this.locationMode() || this.locationMode() === 'sending') return;
    const found = this.locationTracker.recentLocation() ?? (await this.devicePosition.getLocation());
    if (request !== this.latestRequest || this.locationWithInput()) return;
    this.locationWithInput.set(this.locationService.reportIfMissing(found));
    this.isMissing.set(!this.locationWithInput());
    if (this.locationMode() === 'once') this.improveAccuracy();
  }

  private stopLocating() {
    this.latestRequest = undefined;
    this.accuracySubscription?.unsubscribe();
  }

  private async locate(tapLocation: Fix | undefined): Promise<Fix | NoFixReason | undefined> {
    const found = await this.decideLocation(tapLocation);
    if (typeof found !== 'object') return found;
    const { lat, lng, accuracy, time } = found;
    this.locationWithInput.set({ lat, lng, accuracy, time, entered: this.readInputAsText() });
    return { lat, lng, accuracy, time };
  }

  /** Returns the record's location or the user's current one. If both may be right, asks the user. */
  private async decideLocation(tapLocation: Fix | undefined): Promise<Fix | NoFixReason | undefined> {
    const previous = this.locationWithInput();
    const isFixed = previous?.entered !== undefined;
    const isOnce = this.locationMode() === 'once';
    if (previous && (isFixed ? previous.entered === this.readInputAsText() : isOnce)) return previous;
    const current =
      tapLocation ?? (await this.overlay.showDuring(() => this.devicePosition.getLocation())) ?? 'missing';
    // The user may have just allowed the app to read the location: start to follow the device.
    if (!tapLocation && typeof current === 'object' && this.locationMode() === 'following')
      this.locationTracker.checkGPSPermission();
    if (typeof current !== 'object')
      return previous && (isFixed || this.readingAge() <= MAX_READING_AGE_MS) ? previous : current;
    if (!previous || !isFixed) return this.update(current);
    const metres = distance(previous, current);
    if (metres <= SAME_PLACE_M) return isOnce ? previous : current;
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
    const previous = this.locationWithInput();
    if (previous?.entered !== undefined) return previous;
    this.readingAge = stopwatch();
    const isVague =
      previous &&
      reading.accuracy > Math.max(SAME_PLACE_M, previous.accuracy) &&
      distance(previous, reading) <= reading.accuracy;
    if (!isVague) this.locationWithInput.set(reading);
    return isVague ? previous : reading;
  }

  private improveAccuracy() {
    const isVague = (location = this.locationWithInput()) =>
      !!location && location.entered === undefined && location.accuracy > SUFFICIENT_ACCURACY_M;
    if (!isVague()) return;
    this.accuracySubscription = this.devicePosition
      .watchLocation()
      .pipe(
        takeUntil(timer(IMPROVE_ACCURACY_FOR_MS)),
        takeWhile(() => isVague()),
      )
      .subscribe((reading) => {
        const previous = this.locationWithInput()!;
        const isFiner = typeof reading === 'object' && reading.accuracy < previous.accuracy;
        if (isFiner && distance(previous, reading) <= previous.accuracy) this.locationWithInput.set(reading);
      });
  }
}
