import { Injectable, Injector, inject } from '@angular/core';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { modalController } from '@ionic/core/components';
import { Session } from './providers/api-service/session';
import { DevicePush } from './providers/device/push';

/** The screens beside the inbox: they are left as they are while another one is shown. */
const TABS = /^\/app\/tabs\/\w+$/;

/** What a push notice opens. Before a login has led into the app, nothing. */
@Injectable({ providedIn: 'root' })
export class Notices {
  private readonly injector = inject(Injector);
  private readonly nav = inject(NavController);
  private readonly push = inject(DevicePush);
  private readonly router = inject(Router);
  private readonly session = inject(Session);
  private inboxes = 0;

  follow() {
    this.push.onReceived(() => this.session.entered() && this.leadToInbox());
    this.push.onTapped(() => this.session.entered() && this.openInbox());
  }

  /** Leaving any other screen would lose what was typed there. */
  private async leadToInbox() {
    if (this.inboxes) return;
    if (TABS.test(this.router.url) && !(await modalController.getTop()))
      await this.nav.navigateForward('app/tabs/notifications');
    else await this.openInbox();
  }

  /** Above whatever the user was doing, which stays as it is. */
  private async openInbox() {
    this.inboxes++;
    try {
      const [{ Modals }, { PushNotificationsComponent }] = await Promise.all([
        import('./ui/modal-frame/modals'),
        import('./pages/notifications/push-notifications.component'),
      ]);
      await this.injector.get(Modals).open(PushNotificationsComponent, { above: true });
    } finally {
      this.inboxes--;
    }
  }
}
