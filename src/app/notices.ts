import { Injectable, Injector, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { Session } from './providers/api-service/session';
import { DevicePush } from './providers/device/push';

/** What a push notice opens. Before a login has led into the app, nothing. */
@Injectable({ providedIn: 'root' })
export class Notices {
  private readonly injector = inject(Injector);
  private readonly nav = inject(NavController);
  private readonly push = inject(DevicePush);
  private readonly session = inject(Session);

  follow() {
    this.push.onReceived(() => this.session.entered() && this.nav.navigateForward('app/tabs/notifications'));
    this.push.onTapped(() => this.session.entered() && this.openInbox());
  }

  /** Above whatever the user was doing, which stays as it is. */
  private async openInbox() {
    const [{ Modals }, { PushNotificationsComponent }] = await Promise.all([
      import('./ui/modal-frame/modals'),
      import('./pages/notifications/push-notifications.component'),
    ]);
    await this.injector.get(Modals).open(PushNotificationsComponent, { above: true });
  }
}
