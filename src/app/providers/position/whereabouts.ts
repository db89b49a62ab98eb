import { DestroyRef, Signal, computed, effect, inject, signal, untracked } from '@angular/core';
import { Subscription, takeUntil, takeWhile, timer } from 'rxjs';
import { Messages } from '../messages';
import { Cover } from '../cover';
import { DevicePosition, Fix, NoFix } from '../device/position';
import { Held } from '../forms/form-parts';
import { LocationFetchService } from './location-fetch.service';
import { LocationService } from './location.service';
import { distance } from './point';
import { stopwatch } from '../stopwatch';

const REASONS: Record<NoFix, string> = {
  denied: 'This app is not allowed to use your location. Allow it in the settings.',
  off: 'Location is switched off. Switch it on.',
  missing: 'Your location was not found.',
};

/** Within so many metres it is the same place. */
const NEAR_M = 100;
/** A device that has just been switched on finds itself better and better for about so long. */
const REFINING_MS = 60_000;
/** A fix gets hardly finer than that. */
const SURE_M = 10;
/** Whoever can't be found now is hardly further than a few steps from where they were so long ago. */
const RECENT_MS = 120_000;

/**
 * Which place belongs to a record: `following`, where the user saves it; `once`, where they opened its form;
 * `sending`, where they save it, too, but looked for only then.
 */
export type Following = 'following' | 'once' | 'sending';

/** `entered`: what the form held when the user left it at this place, or saved it in vain. */
type Place = Fix & { entered?: string };

/**
 * The place of the record that the user enters. The form's `Entry` keeps it: a form that was left, or couldn't be
 * sent, and is saved elsewhere still tells the first place. If the user has changed the form there, they are asked.
 *
 *     readonly here = new Whereabouts('following');
 *     readonly entry = new Entry(() => 'new bench', { typed: this.typed, here: this.here });
 *
 *     const at = await this.here.settled();
 *     if (!at) return; // the user doesn't want to send it without
 *     const { lat = 0, lng = 0 } = at;
 */
export class Whereabouts implements Held {
  private readonly cover = inject(Cover);
  private readonly device = inject(DevicePosition);
  private readonly followed = inject(LocationFetchService);
  private readonly location = inject(LocationService);
  private readonly messages = inject(Messages);

  private readonly place = signal<Place | undefined>(undefined);
  /** Undefined until a place is known. */
  readonly at = computed((): Fix | undefined => this.place(), {
    equal: (a, b) => a === b || (!!a && !!b && distance(a, b) === 0),
  });
  /** Whether no place was found as the form opened. */
  readonly missing = signal(false);
  readonly goesAlong = true;
  private readonly kind: Signal<Following | undefined>;
  entered = () => '';
  /** How long ago the device has told where it is. */
  private sinceHeard = () => Infinity;
  private refining?: Subscription;
  /** The latest question. The answer to an earlier one belongs to another record, or to a form that is gone. */
  private asked?: object;

  /** A function for a form that serves several kinds of records; undefined for those that have no position. */
  constructor(kind: Following | (() => Following | undefined)) {
    this.kind = computed(() => (typeof kind === 'string' ? kind : kind()));
    inject(DestroyRef).onDestroy(() => this.forget());
    effect(() => {
      if (this.kind() === 'following') untracked(() => this.followed.followHere());
    });
    effect(() => {
      const at = this.followed.at();
      if (at && this.kind() === 'following') untracked(() => this.follow(at));
    });
  }

  /**
   * The place for a record that is sent now: empty when it needs none or the user sends it without, undefined when
   * the user would rather wait. `tapped`: where they were as they tapped, for a form that has waited since.
   */
  async settled(tapped = this.followed.stillAt()): Promise<Partial<Fix> | undefined> {
    if (!this.kind()) return {};
    const found = await this.find(tapped);
    if (typeof found !== 'string') return found;
    const without = await this.messages.confirm(
      'Send it without your location?',
      REASONS[found],
      'Send without',
    );
    return without ? {} : undefined;
  }

  /**
   * The same for a record that can't go without a place: then the user reads what is `missing`, for so many `ms`, or that
   * it is `unfound` where the phone may look for it.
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
    const found = await this.find(tapped);
    if (typeof found !== 'string') return found;
    if (found === 'denied') this.location.showSettingsAlert();
    this.messages.toast(found === 'missing' ? unfound : missing, ms, { dismiss });
    if (this.kind() === 'following') this.followed.checkGPSPermission();
    return undefined;
  }

  /** Keeps this place for a record that can't be sent yet. */
  stay() {
    this.place.update((at) => at && { entered: this.entered(), ...at });
  }

  /** Takes the place where the user is now. Undefined when it can't be found; the user then knows why. */
  async takeAnew(): Promise<Fix | undefined> {
    const found = this.followed.stillAt() ?? (await this.cover.over(() => this.device.ownFix()));
    const at = found && this.location.orTell(found);
    if (at) this.place.set(at);
    return at;
  }

  held(): unknown {
    return this.place();
  }

  /** Without data a new record begins. */
  async restore(data: unknown) {
    this.forget();
    const asked = (this.asked = {});
    this.place.set(data ? { entered: this.entered(), ...(data as Place) } : undefined);
    this.missing.set(false);
    if (data || !this.kind() || this.kind() === 'sending') return;
    const found = this.followed.stillAt() ?? (await this.device.fix());
    if (asked !== this.asked || this.place()) return;
    this.place.set(this.location.orTell(found));
    this.missing.set(!this.place());
    if (this.kind() === 'once') this.refine();
  }

  private forget() {
    this.asked = undefined;
    this.refining?.unsubscribe();
  }

  private async find(tapped: Fix | undefined): Promise<Fix | NoFix | undefined> {
    const found = await this.meant(tapped);
    if (typeof found !== 'object') return found;
    const { lat, lng, accuracy, time } = found;
    this.place.set({ lat, lng, accuracy, time, entered: this.entered() });
    return { lat, lng, accuracy, time };
  }

  /** Where the record lies, or why nobody knows; undefined when the user was asked and hasn't said. */
  private async meant(tapped: Fix | undefined): Promise<Fix | NoFix | undefined> {
    const was = this.place();
    const isLeft = was?.entered !== undefined;
    const isOnce = this.kind() === 'once';
    if (was && (isLeft ? was.entered === this.entered() : isOnce)) return was;
    const now = tapped ?? (await this.cover.over(() => this.device.fix())) ?? 'missing';
    // The user may just have allowed it.
    if (!tapped && typeof now === 'object' && this.kind() === 'following') this.followed.checkGPSPermission();
    if (typeof now !== 'object') return was && (isLeft || this.sinceHeard() <= RECENT_MS) ? was : now;
    if (!was || !isLeft) return this.follow(now);
    const metres = distance(was, now);
    if (metres <= NEAR_M) return isOnce ? was : now;
    const away = metres < 1000 ? `${Math.round(metres)} m` : `${(metres / 1000).toFixed(1)} km`;
    const isHere = await this.messages.confirm(
      'Where is it?',
      `You began this ${away} from here, and have changed it since. Which place do you want to save?`,
      'Where I am now',
      'Where I began',
    );
    return isHere === undefined ? undefined : isHere ? now : was;
  }

  /** The latest reading counts, unless it is too vague to tell a place from the one before. */
  private follow(now: Fix): Fix {
    const was = this.place();
    if (was?.entered !== undefined) return was;
    this.sinceHeard = stopwatch();
    const isVague =
      was && now.accuracy > Math.max(NEAR_M, was.accuracy) && distance(was, now) <= now.accuracy;
    if (!isVague) this.place.set(now);
    return isVague ? was : now;
  }

  /** Takes finer fixes of the same place, which soon follow the first one. */
  private refine() {
    const isVague = (at = this.place()) => !!at && at.entered === undefined && at.accuracy > SURE_M;
    if (!isVague()) return;
    this.refining = this.device
      .watch()
      .pipe(
        takeUntil(timer(REFINING_MS)),
        takeWhile(() => isVague()),
      )
      .subscribe((now) => {
        const was = this.place()!;
        const isFiner = typeof now === 'object' && now.accuracy < was.accuracy;
        if (isFiner && distance(was, now) <= was.accuracy) this.place.set(now);
      });
  }
}
