import { Injectable, Injector, inject } from '@angular/core';
import { Router } from '@angular/router';
import { modalController } from '@ionic/core/components';
import { Session } from './providers/api-service/session';
import { DevicePush } from './providers/device/push';
import { InTurn } from './providers/screens/in-turn';
import { Screens } from './providers/screens/screens';

/** The screens beside the inbox: they are left as they are while another one is shown. */
const TABS = /^\/app\/tabs\/\w+$/;

/** What a push notice opens. Before a login has led into the app, nothing. */
@Injectable({ providedIn: 'root' })
export class Notices {
  private readonly injector = inject(Injector);
  private readonly inTurn = inject(InTurn);
  private readonly push = inject(DevicePush);
  private readonly router = inject(Router);
  private readonly screens = inject(Screens);
  private readonly session = inject(Session);

  follow() {
    this.push.onReceived(() => this.inItsTurn(() => this.leadToInbox()));
    this.push.onTapped(() => this.inItsTurn(() => this.openInbox()));
  }

  /** The session may end before that. */
  private async inItsTurn(open: () => Promise<unknown>) {
    if (!this.session.entered()) return;
    await this.inTurn.comes();
    if (this.session.entered()) await open();
  }

  /** Leaving any other screen would take away what is done there. */
  private async leadToInbox() {
    if (TABS.test(this.router.url) && !(await modalController.getTop()))
      await this.screens.open('app/tabs/notifications');
    else await this.openInbox();
  }

  /** Above whatever the user was doing, which stays as it is. */
  private async openInbox() {
    const [{ Modals }, { PushNotificationsComponent }] = await Promise.all([
      import('./ui/page/modals'),
      import('./pages/start/notifications/push-notifications.component'),
    ]);
    await this.injector.get(Modals).open(PushNotificationsComponent);
  }
}
