import { Injectable, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { LoadingOverlay } from './loading-overlay';
import { DevicePush } from './device/push';
import { Messages } from './messages';
import { Session } from './api-service/session';
import { SessionEndHandler } from './api-service/session-end-handler';
import { KeyValueStore } from './device/key-value-store';
import {
  DRAFT_PREFIX,
  DRAFT_READ_TIMEOUT_MS,
  SVM_NAME_PREFIX,
  UNPAID_PREFIX,
  isSummaryKey,
  svmIdOf,
} from './forms/drafts';

/** Logs the user out, and opens the login. If the session has expired, use `SessionEndHandler`. */
@Injectable({ providedIn: 'root' })
export class SignOut {
  private readonly session = inject(Session);
  private readonly sessionEndHandler = inject(SessionEndHandler);
  private readonly store = inject(KeyValueStore);
  private readonly overlay = inject(LoadingOverlay);
  private readonly devicePush = inject(DevicePush);
  private readonly messages = inject(Messages);
  private readonly navController = inject(NavController);

  /** Logs the user out and deletes their data. Lists unsent forms first, unless the user `hasSeenDrafts`. */
  async logOut(nextScreen: 'userlogin' | 'login' = 'userlogin', hasSeenDrafts = false) {
    const keys = await this.overlay.showDuring(() => this.store.keys(DRAFT_READ_TIMEOUT_MS), {
      text: 'Logging out',
    });
    // The user has tapped "Stop waiting".
    if (!keys) return;
    const user = this.session.user()?.usr_id;
    const hasPrefix = (prefix: string) => (key: string) => key.startsWith(prefix);
    const [isDraft, isPayment] = [`${DRAFT_PREFIX}${user}/`, `${UNPAID_PREFIX}payment/${user}/`].map(
      hasPrefix,
    );
    if (!hasSeenDrafts && keys.some((key) => isDraft(key) && isSummaryKey(key)))
      return void this.navController.navigateForward(`/not-sent/${nextScreen}`);
    const losses = [
      keys.some(isDraft) && 'What you entered and have not sent yet would be lost.',
      keys.some(isPayment) && 'If you log out, this phone forgets a payment that is not confirmed yet.',
    ].filter(Boolean);
    if (losses.length && !(await this.messages.confirm('Log out?', losses.join(' '), 'Log out'))) return;
    this.session.clear();
    this.devicePush.unregister();
    // Keep what other users have entered on this phone.
    const keysToKeep = (all: string[]) => {
      const others = all.filter((key) => !isDraft(key) && !isPayment(key));
      return [
        ...others
          .filter(hasPrefix(DRAFT_PREFIX))
          .flatMap((key) => [key, SVM_NAME_PREFIX + svmIdOf(key.slice(DRAFT_PREFIX.length))]),
        ...others.filter(hasPrefix(UNPAID_PREFIX)).flatMap((key) => [key, key.slice(UNPAID_PREFIX.length)]),
      ];
    };
    await Promise.all([this.store.clear(keysToKeep), this.sessionEndHandler.openRoot(nextScreen)]);
  }
}
