import { Injectable, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { LoadingOverlay } from './loading-overlay';
import { DevicePush } from './device/push';
import { Messages } from './messages';
import { Session } from './api-service/session';
import { SessionEnd } from './api-service/session-end';
import { KeyValueStore } from './device/key-value-store';
import { DRAFT_PREFIX, SLOW_PHONE_MS, SVM, UNPAID, isSummary, svmIdOf } from './forms/drafts';

/** Logs the user out, and opens the login. If the session has expired, use `SessionEnd`. */
@Injectable({ providedIn: 'root' })
export class SignOut {
  private readonly session = inject(Session);
  private readonly sessionEnd = inject(SessionEnd);
  private readonly store = inject(KeyValueStore);
  private readonly overlay = inject(LoadingOverlay);
  private readonly push = inject(DevicePush);
  private readonly messages = inject(Messages);
  private readonly nav = inject(NavController);

  /** Logs the user out and deletes their data. Unsent forms that they haven't `seen` yet are listed first. */
  async leave(next: 'userlogin' | 'login' = 'userlogin', seen = false) {
    const keys = await this.overlay.showDuring(() => this.store.keys(SLOW_PHONE_MS), { text: 'Logging out' });
    // The user has tapped "Stop waiting".
    if (!keys) return;
    const user = this.session.user()?.usr_id;
    const isUnder = (prefix: string) => (key: string) => key.startsWith(prefix);
    const [isDraft, isPayment] = [`${DRAFT_PREFIX}${user}/`, `${UNPAID}payment/${user}/`].map(isUnder);
    if (!seen && keys.some((key) => isDraft(key) && isSummary(key)))
      return void this.nav.navigateForward(`/not-sent/${next}`);
    const losses = [
      keys.some(isDraft) && 'What you entered and have not sent yet would be lost.',
      keys.some(isPayment) && 'If you log out, this phone forgets a payment that is not confirmed yet.',
    ].filter(Boolean);
    if (losses.length && !(await this.messages.confirm('Log out?', losses.join(' '), 'Log out'))) return;
    this.session.clear();
    this.push.unregister();
    // Keep what other users have entered on this phone.
    const keysToKeep = (all: string[]) => {
      const others = all.filter((key) => !isDraft(key) && !isPayment(key));
      return [
        ...others
          .filter(isUnder(DRAFT_PREFIX))
          .flatMap((key) => [key, SVM + svmIdOf(key.slice(DRAFT_PREFIX.length))]),
        ...others.filter(isUnder(UNPAID)).flatMap((key) => [key, key.slice(UNPAID.length)]),
      ];
    };
    await Promise.all([this.store.clear(keysToKeep), this.sessionEnd.openRoot(next)]);
  }
}
