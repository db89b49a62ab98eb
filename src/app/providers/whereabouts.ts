import { DestroyRef, Signal, computed, effect, inject, signal, untracked } from '@angular/core';
import { Subscription, takeUntil, takeWhile, timer } from 'rxjs';
import { Messages } from './api-service/messages';
import { Cover } from './cover';
import { DevicePosition, Fix, NoFix } from './device/position';
import { Held } from './form-parts';
import { LocationFetchService } from './location-fetch.service';
import { LocationService } from './location.service';
import { distance } from './point';
import { stopwatch } from './stopwatch';

const REASONS: Record<NoFix, string> = {
  denied: 'This app may not know where you are. You can allow it in the settings of your phone.',
  off: 'The location of your phone is switched off.',
  missing: 'Your position could not be found.',
};

/** Within so many metres it is the same place. */
const NEAR_M = 100;
/** A device that has just been switched on knows itself better and better, for about so long. */
const SETTLING_MS = 60_000;
/** It won't know itself better than that. */
const SURE_M = 10;
/** Whoever can't be found now is hardly further than a few steps from where they were so long ago. */
const RECENT_MS = 120_000;

/**
 * Which place a record tells: `following` the one where the user is as they save it, `once` the one where they
 * opened the form, and `sending` is as the first but not looked for earlier.
 */
export type Kind = 'following' | 'once' | 'sending';

/** `entered`: what the form held when it was left there, or saved in vain. */
type Place = Fix & { entered?: string };

/**
 * Where the record lies that the user enters. Its `Entry` keeps the place with it: a form that is left, or can't be
 * sent, and is saved unchanged from elsewhere still tells it. If it was changed there, the user is asked.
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
  /** Undefined until it is known; the same as long as it doesn't move. */
  readonly at = computed((): Fix | undefined => this.place(), {
    equal: (a, b) => a === b || (!!a && !!b && distance(a, b) === 0),
  });
  /** Whether it was looked for in vain as the form opened. */
  readonly missing = signal(false);
  readonly goesAlong = true;
  private readonly kind: Signal<Kind | undefined>;
  entered = () => '';
  /** How long ago a device that is followed has told where it is. */
  private heard = () => Infinity;
  private settling?: Subscription;
  /** The latest question. The answer to an earlier one belongs to another record, or to a form that is gone. */
  private asked?: object;

  /** A function for a form that serves several kinds of records; undefined for those that have no position. */
  constructor(kind: Kind | (() => Kind | undefined)) {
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
   * For the record, as it is sent. Looks for the place when it isn't known yet. Empty when none is needed, or when
   * the user sends it without; undefined when they don't want to. `tapped`: where they were as they tapped, for a
   * form that waits for something before this.
   */
  async settled(tapped = this.followed.stillAt()): Promise<Partial<Fix> | undefined> {
    if (!this.kind()) return {};
    const found = await this.find(tapped);
    if (typeof found !== 'string') return found;
    const without = await this.messages.confirm(
      'Send it without your position?',
      REASONS[found],
      'Send without',
    );
    return without ? {} : undefined;
  }

  /** The same for a record that can't go without it. `missing` is said then. */
  async required(missing: string, tapped = this.followed.stillAt()): Promise<Fix | undefined> {
    const found = await this.find(tapped);
    if (typeof found !== 'string') return found;
    if (found === 'denied') this.location.showSettingsAlert();
    this.messages.toast(missing, 4000);
    if (this.kind() === 'following') this.followed.checkGPSPermission();
    return undefined;
  }

  /** What can't be sent now lies here all the same. */
  stay() {
    this.place.update((at) => at && { entered: this.entered(), ...at });
  }

  /** Takes the place where the user is now. Undefined when it can't be found; the user then knows why. */
  async takeAnew(): Promise<Fix | undefined> {
    const found = this.followed.stillAt() ?? (await this.cover.over(() => this.location.findNow()));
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
    const found = this.followed.stillAt() ?? (await this.location.find());
    if (asked !== this.asked || this.place()) return;
    this.place.set(this.location.orTell(found));
    this.missing.set(!this.place());
    if (this.kind() === 'once') this.settle();
  }

  private forget() {
    this.asked = undefined;
    this.settling?.unsubscribe();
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
    const now = tapped ?? (await this.cover.over(() => this.location.find())) ?? 'missing';
    // The user may just have allowed it.
    if (!tapped && typeof now === 'object' && this.kind() === 'following') this.followed.checkGPSPermission();
    if (typeof now !== 'object') return was && (isLeft || this.heard() <= RECENT_MS) ? was : now;
    if (!was || !isLeft) return this.follow(now);
    const metres = distance(was, now);
    if (metres <= NEAR_M) return isOnce ? was : now;
    const away = metres < 1000 ? `${Math.round(metres)} m` : `${(metres / 1000).toFixed(1)} km`;
    const isHere = await this.messages.confirm(
      'Where is it?',
      `You began this ${away} from here, and have changed it since. Which place shall be saved?`,
      'Where I am now',
      'Where I began',
    );
    return isHere === undefined ? undefined : isHere ? now : was;
  }

  /** The latest reading counts, unless it is too vague to tell a place from the one before. */
  private follow(now: Fix): Fix {
    const was = this.place();
    if (was?.entered !== undefined) return was;
    this.heard = stopwatch();
    const isVague =
      was && now.accuracy > Math.max(NEAR_M, was.accuracy) && distance(was, now) <= now.accuracy;
    if (!isVague) this.place.set(now);
    return isVague ? was : now;
  }

  /** Whoever stands still is found better soon. */
  private settle() {
    const isVague = (at = this.place()) => !!at && at.entered === undefined && at.accuracy > SURE_M;
    if (!isVague()) return;
    this.settling = this.device
      .watch()
      .pipe(
        takeUntil(timer(SETTLING_MS)),
        takeWhile(() => isVague()),
      )
      .subscribe((now) => {
        const was = this.place()!;
        const isFiner = typeof now === 'object' && now.accuracy < was.accuracy;
        if (isFiner && distance(was, now) <= was.accuracy) this.place.set(now);
      });
  }
}
