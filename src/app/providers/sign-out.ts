import { Injectable, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { Messages } from './messages';
import { Session } from './api-service/session';
import { closeAll } from './screens/close-modals';
import { firstScreen } from './screens/first-screen';
import { KeyValueStore } from './device/key-value-store';
import { UNPAID, keptEntries } from './forms/kept-entries';

/** The ways a session ends. Menu, header and guards follow the session by themselves. */
@Injectable({ providedIn: 'root' })
export class SignOut {
  private readonly session = inject(Session);
  private readonly store = inject(KeyValueStore);
  private readonly messages = inject(Messages);
  private readonly nav = inject(NavController);

  /** The user's wish: asks first where that would lose what they have entered. */
  async leave(next?: 'userlogin' | 'login') {
    const isUnpaid = (await this.store.keys()).some((key) => key.startsWith(UNPAID));
    const lost = [
      (await keptEntries(this.store)).length && 'What you entered and have not sent yet would be lost.',
      isUnpaid && 'A payment that is not confirmed yet could no longer be found on this phone.',
    ].filter(Boolean);
    if (!lost.length || (await this.messages.confirm('Log out?', lost.join(' '), 'Log out')))
      await this.logout(next);
  }

  /** Leaves nothing of the user behind. */
  async logout(next: 'userlogin' | 'login' = 'userlogin') {
    this.session.clear();
    await Promise.all([this.store.clear(), this.open(next)]);
  }

  /** The user has to log in again. What was kept on the phone stays for that login. */
  expire(text: string, ms = 3000) {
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
