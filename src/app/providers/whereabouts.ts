import { DestroyRef, inject, signal } from '@angular/core';
import { Messages } from './api-service/messages';
import { Cover } from './cover';
import { Fix, NoFix } from './device/position';
import { Held } from './entry';
import { LocationFetchService } from './location-fetch.service';
import { LocationService } from './location.service';

const REASONS: Record<NoFix, string> = {
  denied: 'This app may not know where you are. You can allow it in the settings of your phone.',
  off: 'The location of your phone is switched off.',
  missing: 'Your position could not be found.',
};

/**
 * Where the user stands while they enter a record. Its `Entry` asks for it as the form opens, and keeps it with
 * what is entered: a form that comes back, or is sent from elsewhere, still tells the place it was begun at.
 *
 *     readonly here = new Whereabouts();
 *     readonly entry = new Entry(() => 'new bench', { typed: this.typed, here: this.here });
 *
 *     const at = await this.here.settled();
 *     if (!at) return; // the user doesn't want to send it without
 *     const { lat = 0, lng = 0 } = at;
 */
export class Whereabouts implements Held {
  private readonly cover = inject(Cover);
  private readonly followed = inject(LocationFetchService);
  private readonly location = inject(LocationService);
  private readonly messages = inject(Messages);

  private readonly found = signal<Fix | undefined>(undefined);
  /** Undefined until it is known. */
  readonly at = this.found.asReadonly();
  /** Whether it was looked for in vain as the form opened. */
  readonly missing = signal(false);
  readonly goesAlong = true;
  /** The latest question. The answer to an earlier one belongs to another record, or to a form that is gone. */
  private asked?: object;

  /**
   * `needed` tells of a form that serves several kinds of records whether this one has a position, `must` what is
   * said when it can't go without.
   */
  constructor(
    private readonly needed: () => boolean | undefined = () => true,
    private readonly must: () => string | undefined = () => undefined,
  ) {
    inject(DestroyRef).onDestroy(() => (this.asked = undefined));
  }

  /**
   * For the record, as it is sent: looks once more when there is no position yet. Empty when none is needed, or
   * when the user sends it without; undefined when they don't want to.
   */
  async settled(): Promise<Partial<Fix> | undefined> {
    if (!this.needed()) return {};
    const known = this.found();
    if (known) return known;
    const fix = this.followed.stillAt() ?? (await this.cover.over(() => this.look())) ?? 'missing';
    if (typeof fix === 'object') {
      this.found.set(fix);
      return fix;
    }
    const must = this.must();
    if (must) {
      if (fix === 'denied') this.location.showSettingsAlert();
      this.messages.toast(must, 4000);
      return undefined;
    }
    const without = await this.messages.confirm(
      'Send it without your position?',
      REASONS[fix],
      'Send without',
    );
    return without ? {} : undefined;
  }

  held(): unknown {
    return this.found();
  }

  /** Without data a new record begins. */
  async restore(data: unknown) {
    const asked = (this.asked = {});
    this.found.set(data as Fix | undefined);
    this.missing.set(false);
    if (data || !this.needed()) return;
    const found = await this.look();
    if (asked !== this.asked || this.found()) return;
    this.found.set(this.location.orTell(found));
    this.missing.set(!this.found());
  }

  private async look(): Promise<Fix | NoFix> {
    return this.followed.orStill(await this.location.find());
  }
}
