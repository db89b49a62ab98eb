import { Injectable, inject, signal } from '@angular/core';
import { Session } from '../api-service/session';
import { Cover } from '../cover';
import type { Entry } from '../forms/entry';

/** The screen that the user sees. `PageComponent` registers it here, with its form and where its back button leads. */
@Injectable({ providedIn: 'root' })
export class InSight {
  private readonly cover = inject(Cover);
  private readonly session = inject(Session);

  element?: Element | null;
  /** The form on the screen, if it has one. */
  entry?: () => Entry | undefined;
  /** Returns a function that goes up a level, such as from a town to the state; undefined at the top. See `goUp()`. */
  up?: () => (() => unknown) | undefined;
  /** The address that the back button opens if there is no previous screen. */
  fallback?: () => string | undefined;
  /** True while the user is asked about a half-filled form. The app then hides its loading indicator. */
  readonly asks = signal(false);

  /** For the back button: goes up one level on the same screen. Returns false if this is the top level. */
  goUp(): boolean {
    const up = this.up?.();
    if (up && !this.cover.on()) up();
    return !!up;
  }

  /**
   * Asks the user before they leave a half-filled form. Resolves to whether they can go on.
   *
   * - `staysInTab`: whether the user goes to another tab of the tab bar. This screen then stays open. So if they
   *   discard the form, it is emptied, and they can use it again later.
   * - `isSame`: whether this screen stays, and only shows another record.
   */
  async mayLeave(staysInTab: boolean, isSame: boolean): Promise<boolean> {
    const entry = this.entry?.();
    // If the session has ended, don't ask whether to leave the form: its draft is kept for the next login.
    if (!entry || !this.session.user()) return true;
    this.asks.set(true);
    const mayLeave = await entry.mayLeave().finally(() => this.asks.set(false));
    // The router may call this several times for one navigation. Forget the form, so that the user is asked only once.
    if (mayLeave && !isSame) this.entry = undefined;
    if (staysInTab && entry.closed()) entry.begin();
    return mayLeave;
  }
}
