import { Injectable, inject, signal } from '@angular/core';
import { Session } from '../api-service/session';
import { Cover } from '../cover';
import type { Entry } from '../forms/entry';

/** The screen that the user sees. `PageComponent` registers it here. */
@Injectable({ providedIn: 'root' })
export class InSight {
  private readonly cover = inject(Cover);
  private readonly session = inject(Session);

  element?: Element | null;
  entry?: () => Entry | undefined;
  up?: () => (() => unknown) | undefined;
  /** The address to go back to if there is no previous screen. */
  fallback?: () => string | undefined;
  /** Whether the user is being asked about a half-filled form. */
  readonly asks = signal(false);

  /** For the back button: goes up a level, such as from a town to the state. Returns false at the top level. */
  goUp(): boolean {
    const up = this.up?.();
    if (up && !this.cover.on()) up();
    return !!up;
  }

  /**
   * Asks the user before they leave a half-filled form. Returns false if they stay.
   *
   * - `staysInTab`: whether the user switches to another tab. This screen stays open, so a discarded form is emptied.
   * - `isSame`: whether the same screen opens next, with another record.
   */
  async mayLeave(staysInTab: boolean, isSame: boolean): Promise<boolean> {
    const entry = this.entry?.();
    // After the session has ended, don't ask: the draft is kept for the next login.
    if (!entry || !this.session.user()) return true;
    this.asks.set(true);
    const mayLeave = await entry.mayLeave().finally(() => this.asks.set(false));
    // Forget the form: the router may call this method again, and would ask the user twice.
    if (mayLeave && !isSame) this.entry = undefined;
    if (staysInTab && entry.closed()) entry.begin();
    return mayLeave;
  }
}
