import { Injectable, Injector, inject } from '@angular/core';
import { Router } from '@angular/router';
import { modalController } from '@ionic/core/components';
import { Session } from './providers/api-service/session';
import { DevicePush } from './providers/device/push';
import { OverlayWatcher } from './providers/screens/overlay-watcher';
import { Screens } from './providers/screens/screens';

/** The screens of the tab bar. They keep their state while another tab is open. */
const TAB_ADDRESS = /^\/app\/tabs\/\w+$/;

/** Opens the inbox when a push notification arrives or is tapped, if the user is logged in. */
@Injectable({ providedIn: 'root' })
export class InboxOpener {
  private readonly injector = inject(Injector);
  private readonly overlays = inject(OverlayWatcher);
  private readonly push = inject(DevicePush);
  private readonly router = inject(Router);
  private readonly screens = inject(Screens);
  private readonly session = inject(Session);

  openOnNotifications() {
    this.push.onReceived(() => this.openAfterOverlaysClose(() => this.showInbox()));
    this.push.onTapped(() => this.openAfterOverlaysClose(() => this.openInboxModal()));
  }

  /** Calls `open` once no question and no loading overlay is on the screen, unless the session has ended by then. */
  private async openAfterOverlaysClose(open: () => Promise<unknown>) {
    if (!this.session.isLoggedIn()) return;
    await this.overlays.whenClosed();
    if (this.session.isLoggedIn()) await open();
  }

  /** Goes to the inbox tab from another tab. Any other screen might hold unsaved work, so there it opens as a modal. */
  private async showInbox() {
    if (TAB_ADDRESS.test(this.router.url) && !(await modalController.getTop()))
      await this.screens.open('app/tabs/notifications');
    else await this.openInboxModal();
  }

  private async openInboxModal() {
    const [{ Modals }, { default: PushNotificationsComponent }] = await Promise.all([
      import('./ui/page/modals'),
      import('./pages/start/notifications/push-notifications.component'),
    ]);
    await this.injector.get(Modals).open(PushNotificationsComponent);
  }
}
