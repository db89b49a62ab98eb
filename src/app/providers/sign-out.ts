import { Injectable, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { Messages } from './api-service/messages';
import { Session } from './api-service/session';
import { closeAll } from './close-modals';
import { KeyValueStore } from './device/key-value-store';

/** The ways a session ends. Menu, header and guards follow the session by themselves. */
@Injectable({ providedIn: 'root' })
export class SignOut {
  private readonly session = inject(Session);
  private readonly store = inject(KeyValueStore);
  private readonly messages = inject(Messages);
  private readonly nav = inject(NavController);

  /** Leaves nothing of the user behind. */
  async logout(next: 'userlogin' | 'login' = 'userlogin') {
    this.session.clear();
    await Promise.all([this.store.clear(), this.open(next)]);
  }

  /** The server no longer knows the session. What was kept on the phone stays for the next login. */
  expire(text: string) {
    this.session.clear();
    this.messages.toast(text, 3000);
    return this.open('userlogin');
  }

  /** Another tab has ended the session or begun another one: what is stored is no longer ours. */
  followOtherTabs() {
    this.session.onEndedElsewhere(() => {
      this.messages.toast('You were logged out in another tab.', 5000);
      this.open('userlogin');
    });
  }

  /** Stays logged in, to choose another of the account's positions. */
  switchPosition() {
    this.session.dropPosition();
    return this.open('pstn');
  }

  private async open(screen: string) {
    await Promise.all([closeAll(), this.nav.navigateRoot(screen)]);
  }
}
