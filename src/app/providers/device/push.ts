import { Injectable, inject } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { PushNotifications } from '@capacitor/push-notifications';
import { environment } from '@environment';
import { SystemQuestions } from './system-questions';

/** The phone's push notices. Where there are none, as in a browser, they are never allowed and never reported. */
@Injectable({ providedIn: 'root' })
export class DevicePush {
  private readonly questions = inject(SystemQuestions);
  private readonly available = environment.pushNotices && Capacitor.isPluginAvailable('PushNotifications');

  /** Asks the user, unless they refused earlier. */
  async allowed(): Promise<boolean> {
    if (!this.available) return false;
    let { receive } = await PushNotifications.checkPermissions();
    if (receive.startsWith('prompt'))
      ({ receive } = await this.questions.inTurn(() => PushNotifications.requestPermissions()));
    return receive === 'granted';
  }

  /** Answered by `onRegistered` or `onRegistrationError`. */
  register() {
    return PushNotifications.register();
  }

  /** No notice reaches the phone any more. Without its sender's file this would end the app. */
  async unregister() {
    if (this.available) await PushNotifications.unregister();
  }

  onRegistered(act: (token: string) => void) {
    if (this.available) PushNotifications.addListener('registration', ({ value }) => act(value));
  }

  onRegistrationError(act: () => void) {
    if (this.available) PushNotifications.addListener('registrationError', act);
  }

  /** A notice arrived while the app is in front. */
  onReceived(act: () => void) {
    if (this.available) PushNotifications.addListener('pushNotificationReceived', act);
  }

  /** The user tapped a notice in the phone's list. */
  onTapped(act: () => void) {
    if (this.available) PushNotifications.addListener('pushNotificationActionPerformed', act);
  }
}
