import { Injectable, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { Cover } from './cover';
import { DevicePush } from './device/push';
import { Messages } from './messages';
import { Session } from './api-service/session';
import { closeAll } from './screens/close-modals';
import { firstScreen } from './screens/first-screen';
import { KeyValueStore } from './device/key-value-store';
import { SHELF, SLOW_PHONE_MS, SVM, UNPAID, homeOf, isForm } from './forms/kept-entries';

const STAYED =
  'This phone is too slow now: what you entered and did not send may still be on it. To remove it, log in and out again later.';

/** The ways a session ends. Menu, header and guards follow the session by themselves. */
@Injectable({ providedIn: 'root' })
export class SignOut {
  private readonly session = inject(Session);
  private readonly store = inject(KeyValueStore);
  private readonly cover = inject(Cover);
  private readonly push = inject(DevicePush);
  private readonly messages = inject(Messages);
  private readonly nav = inject(NavController);

  /**
   * The user's wish: shows first what they have entered and that would be lost, and asks once they have `seen` it.
   * Leaves nothing of theirs behind.
   */
  async leave(next: 'userlogin' | 'login' = 'userlogin', seen = false) {
    const keys = await this.cover.over(() => this.store.keys(SLOW_PHONE_MS), { says: 'Logging out' });
    // The user has stopped waiting.
    if (!keys) return;
    const user = this.session.user()?.usr_id;
    const within = (shelf: string) => (key: string) => key.startsWith(shelf);
    const [isEntry, isPayment] = [`${SHELF}${user}/`, `${UNPAID}payment/${user}/`].map(within);
    if (!seen && keys.some((key) => isEntry(key) && isForm(key)))
      return void this.nav.navigateForward(`/not-sent/${next}`);
    const lost = [
      keys.some(isEntry) && 'What you entered and have not sent yet would be lost.',
      keys.some(isPayment) && 'If you log out, this phone forgets a payment that is not confirmed yet.',
    ].filter(Boolean);
    if (lost.length && !(await this.messages.confirm('Log out?', lost.join(' '), 'Log out'))) return;
    this.session.clear();
    this.push.unregister();
    // Whoever was logged in before still has to find theirs.
    const stays = (all: string[]) => {
      const others = all.filter((key) => !isEntry(key) && !isPayment(key));
      return [
        ...others.filter(within(SHELF)).flatMap((key) => [key, SVM + homeOf(key.slice(SHELF.length))]),
        ...others.filter(within(UNPAID)).flatMap((key) => [key, key.slice(UNPAID.length)]),
      ];
    };
    const [isGone] = await Promise.all([this.store.clear(stays), this.open(next)]);
    if (!isGone) this.messages.toast(STAYED, 10_000, { outcome: 'news', dismiss: true });
  }

  /** The user has to log in again. What was kept on the phone stays for that login. */
  expire(text?: string, ms = 3000) {
    this.session.expire();
    this.messages.toast(text, ms, { outcome: 'news' });
    return this.open('userlogin');
  }

  /** Another tab has ended the session, or begun another one. */
  followOtherTabs() {
    this.session.followOtherTabs({
      ended: () => {
        this.messages.toast('You were logged out in another tab.', 5000, { outcome: 'news' });
        this.open('userlogin');
      },
      // Who logs in here would end the login there.
      begun: () => {
        if (/\/(user)?login$/.test(location.pathname)) this.open(firstScreen(this.session));
      },
    });
  }

  /** What has ended the session may still open a notice about it: everything above is closed at the end. */
  private open(screen: string) {
    return this.nav.navigateRoot(screen).finally(closeAll);
  }
}
