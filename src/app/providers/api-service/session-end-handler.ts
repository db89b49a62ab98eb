import { Injectable, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { Messages } from '../messages';
import { closeAllOverlays } from '../screens/overlays';
import { firstScreenAddress } from '../screens/first-screen';
import { Session } from './session';

/** Opens the login when the session has ended by itself, for example because it has expired. */
@Injectable({ providedIn: 'root' })
export class SessionEndHandler {
  private readonly session = inject(Session);
  private readonly messages = inject(Messages);
  private readonly navController = inject(NavController);

  /** Logs the user out after the session has expired. Their drafts stay on the phone. */
  expire(text?: string, ms = 3000) {
    this.session.expire();
    this.messages.toast(text, ms, { outcome: 'news' });
    return this.openRoot('userlogin');
  }

  followOtherTabs() {
    this.session.followOtherTabs({
      onLogout: () => {
        this.messages.toast('You were logged out in another tab.', 5000, { outcome: 'news' });
        this.openRoot('userlogin');
      },
      // This tab is logged in now, so it leaves the login screen.
      onLogin: () => {
        if (/\/(user)?login$/.test(location.pathname)) this.openRoot(firstScreenAddress(this.session));
      },
    });
  }

  /** Opens a screen without a way back, and closes all dialogs. */
  openRoot(screen: string) {
    return this.navController.navigateRoot(screen).finally(closeAllOverlays);
  }
}
