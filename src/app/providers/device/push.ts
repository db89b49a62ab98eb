import { Injectable, inject } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { PushNotifications } from '@capacitor/push-notifications';
import { environment } from '@environment';
import { PermissionPrompts } from './permission-prompts';

/** The phone's push notifications. Where there are none, as in a browser, `requestPermission()` returns false. */
@Injectable({ providedIn: 'root' })
export class DevicePush {
  private readonly prompts = inject(PermissionPrompts);
  private readonly isAvailable = environment.pushNotices && Capacitor.isPluginAvailable('PushNotifications');

  /** Returns whether push notifications are allowed. Asks the user, unless they have already answered. */
  async requestPermission(): Promise<boolean> {
    if (!this.isAvailable) return false;
    let { receive } = await PushNotifications.checkPermissions();
    if (receive.startsWith('prompt'))
      ({ receive } = await this.prompts.enqueue(() => PushNotifications.requestPermissions()));
    return receive === 'granted';
  }

  /** `onRegistered()` or `onRegistrationError()` reports the result. */
  register() {
    return PushNotifications.register();
  }

  /** Also clears the phone's list of notifications, which the next user could read. */
  async unregister() {
    if (!this.isAvailable) return;
    await PushNotifications.unregister();
    // iPhones refuse this if the app hasn't registered since its start.
    await PushNotifications.removeAllDeliveredNotifications().catch(() => undefined);
  }

  onRegistered(act: (token: string) => void) {
    if (this.isAvailable) PushNotifications.addListener('registration', ({ value }) => act(value));
  }

  onRegistrationError(act: () => void) {
    if (this.isAvailable) PushNotifications.addListener('registrationError', act);
  }

  /** Calls `act` when a notification arrives while the app is in the foreground. */
  onReceived(act: () => void) {
    if (this.isAvailable) PushNotifications.addListener('pushNotificationReceived', act);
  }

  onTapped(act: () => void) {
    if (this.isAvailable) PushNotifications.addListener('pushNotificationActionPerformed', act);
  }
}
