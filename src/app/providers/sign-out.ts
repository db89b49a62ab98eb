import { Injectable, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { Messages } from './messages';
import { Session } from './api-service/session';
import { closeAll } from './screens/close-modals';
import { firstScreen } from './screens/first-screen';
import { KeyValueStore } from './device/key-value-store';
import { SHELF, UNPAID, keptForms } from './forms/kept-entries';

/** The ways a session ends. Menu, header and guards follow the session by themselves. */
@Injectable({ providedIn: 'root' })
export class SignOut {
  private readonly session = inject(Session);
  private readonly store = inject(KeyValueStore);
  private readonly messages = inject(Messages);
  private readonly nav = inject(NavController);

  /**
   * The user's wish: shows first what they have entered and that would be lost, and asks once they have `seen` it.
   * Leaves nothing of theirs behind.
   */
  async leave(next: 'userlogin' | 'login' = 'userlogin', seen = false) {
    if (!seen && this.session.user() && (await keptForms(this.store)).length)
      return void this.nav.navigateForward(`/not-sent/${next}`);
    const keys = await this.store.keys();
    const unpaid = keys.filter((key) => key.startsWith(UNPAID));
    const own = `${UNPAID}payment/${this.session.user()?.usr_id}/`;
    // Whoever was logged in before still has to find theirs.
    const others = unpaid.filter((key) => !key.startsWith(own));
    const lost = [
      keys.some((key) => key.startsWith(SHELF)) && 'What you entered and have not sent yet would be lost.',
      others.length < unpaid.length &&
        'A payment that is not confirmed yet could no longer be found on this phone.',
    ].filter(Boolean);
    if (lost.length && !(await this.messages.confirm('Log out?', lost.join(' '), 'Log out'))) return;
    this.session.clear();
    const stays = others.flatMap((key) => [key, key.slice(UNPAID.length)]);
    await Promise.all([this.store.clear(stays), this.open(next)]);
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
