import { Injectable, inject, signal } from '@angular/core';
import { Session } from '../api-service/session';
import { LoadingOverlay } from '../loading-overlay';
import type { DraftForm } from '../forms/draft-form';

/** The screen that the user sees. `PageComponent` registers it here. */
@Injectable({ providedIn: 'root' })
export class CurrentScreen {
  private readonly overlay = inject(LoadingOverlay);
  private readonly session = inject(Session);

  element?: Element | null;
  draftForm?: () => DraftForm | undefined;
  openParentLevel?: () => (() => unknown) | undefined;
  /** The address to go back to if there is no previous screen. */
  defaultBack?: () => string | undefined;
  /** Whether the user is being asked about a half-filled form. */
  readonly isAskingUser = signal(false);

  /** For the back button: goes up a level, such as from a town to the state. Returns false at the top level. */
  goUp(): boolean {
    const openParentLevel = this.openParentLevel?.();
    if (openParentLevel && !this.overlay.isShown()) openParentLevel();
    return !!openParentLevel;
  }

  /**
   * Asks the user before they leave a half-filled form. Returns false if they stay.
   *
   * - `staysInTab`: whether the user switches to another tab. This screen stays open, so a discarded form is emptied.
   * - `isSame`: whether the same screen opens next, with another record.
   */
  async confirmLeaving(staysInTab: boolean, isSame: boolean): Promise<boolean> {
    const draftForm = this.draftForm?.();
    // After the session has ended, don't ask: the draft is kept for the next login.
    if (!draftForm || !this.session.user()) return true;
    this.isAskingUser.set(true);
    const canLeave = await draftForm.confirmLeaving().finally(() => this.isAskingUser.set(false));
    // Forget the form: the router may call this method again, and would ask the user twice.
    if (canLeave && !isSame) this.draftForm = undefined;
    if (staysInTab && draftForm.isClosed()) draftForm.reset();
    return canLeave;
  }
}
