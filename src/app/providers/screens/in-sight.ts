import { Injectable, inject, signal } from '@angular/core';
import { Session } from '../api-service/session';
import { Cover } from '../cover';
import type { Entry } from '../forms/entry';

/** The screen in sight, and the question before what was entered there is left. */
@Injectable({ providedIn: 'root' })
export class InSight {
  private readonly cover = inject(Cover);
  private readonly session = inject(Session);

  element?: Element | null;
  /** What the user enters on the screen. */
  entry?: () => Entry | undefined;
  /** What the way back does while it stays on the screen, as from a town up to the state. */
  up?: () => (() => unknown) | undefined;
  /** Where the way back leads when there is no screen before this one. */
  fallback?: () => string | undefined;
  /** Whether the user is being asked: then the next screen isn't loading yet. */
  readonly asks = signal(false);

  /** Whether the way back stays on the screen: then it has led up there. */
  goUp(): boolean {
    const up = this.up?.();
    if (up && !this.cover.on()) up();
    return !!up;
  }

  /**
   * `livesOn`: the screen stays in its tab, where the next entry can begin. `isSame`: it stays in sight, with another
   * record.
   */
  async mayLeave(livesOn: boolean, isSame: boolean): Promise<boolean> {
    const entry = this.entry?.();
    // Once the session is over there is nothing to ask: what was entered waits for the next login.
    if (!entry || !this.session.user()) return true;
    this.asks.set(true);
    const mayLeave = await entry.mayLeave().finally(() => this.asks.set(false));
    // The router asks for each part of the next address, the user is asked once.
    if (mayLeave && !isSame) this.entry = undefined;
    if (livesOn && entry.closed()) entry.begin();
    return mayLeave;
  }
}
