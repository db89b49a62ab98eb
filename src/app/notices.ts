import { Injectable, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { Session } from './providers/api-service/session';
import { DevicePush } from './providers/device/push';
import { Modals } from './ui/modal-frame/modals';

/** What a push notice opens. While nobody is logged in, nothing. */
@Injectable({ providedIn: 'root' })
export class Notices {
  private readonly modals = inject(Modals);
  private readonly nav = inject(NavController);
  private readonly push = inject(DevicePush);
  private readonly session = inject(Session);

  follow() {
    this.push.onReceived(() => this.session.user() && this.nav.navigateForward('app/tabs/notifications'));
    this.push.onTapped(() => this.session.user() && this.openInbox());
  }

  /** Above whatever the user was doing, which stays as it is. */
  private async openInbox() {
    const { PushNotificationsComponent } = await import('./pages/notifications/push-notifications.component');
    await this.modals.open(PushNotificationsComponent, { above: true });
  }
}
