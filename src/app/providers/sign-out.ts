import { Injectable, inject } from '@angular/core';
import { NavController } from '@ionic/angular';
import { Session } from './api-service/session';
import { KeyValueStore } from './device/key-value-store';

/** The ways to leave on purpose. Menu, header and guards follow the session by themselves. */
@Injectable({ providedIn: 'root' })
export class SignOut {
  private readonly session = inject(Session);
  private readonly store = inject(KeyValueStore);
  private readonly nav = inject(NavController);

  /** Leaves nothing of the user behind. */
  async logout(next: 'userlogin' | 'login' = 'userlogin') {
    this.session.clear();
    await Promise.all([this.store.clear(), this.nav.navigateRoot(next)]);
  }

  /** Stays logged in, to choose another of the account's positions. */
  async switchPosition() {
    this.session.dropPosition();
    await this.nav.navigateRoot('pstn');
  }
}
