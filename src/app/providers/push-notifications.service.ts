import { Injectable, inject } from '@angular/core';
import { Subject, firstValueFrom } from 'rxjs';
import { environment } from '@environment';
import { Ask } from './api-service/ask';
import { Mark, UserRecord } from './api-service/session.records';
import { Session } from './api-service/session';
import { DeviceApp } from './device/app';
import { DevicePush } from './device/push';
import { NAMES } from './names';

/** Which device shows a user's notices. */
export interface PushTokenRecord {
  app_lgn_usr_id: number;
  app_id: number;
  app_title: string;
  /** version */
  app_vrsn: string;
  /** registration token; null when the device couldn't be registered */
  app_psh_ntfy_tkn: string | null;
  /** whether the user is a citizen */
  ctzn_in: Mark;
}

/** A user record of the code login may know its user as a citizen. */
type Registered = Partial<UserRecord> & { usr_id?: number; ctzn_id?: number; user?: { ctzn_id?: number } };

/** Registers the device for push notices and tells the server whose they are. */
@Injectable({ providedIn: 'root' })
export class PushNotificationsService {
  private readonly ask = inject(Ask);
  private readonly session = inject(Session);
  private readonly app = inject(DeviceApp);
  private readonly push = inject(DevicePush);

  /** The token of each registration; null when it failed. */
  private readonly answers = new Subject<string | null>();

  constructor() {
    this.push.onRegistered((token) => {
      this.handleRegistration(token);
      this.answers.next(token);
    });
    this.push.onRegistrationError(() => this.answers.next(null));
  }

  /**
   * Registers the device again, for whoever is logged in now. Gives its token, null when the registration
   * failed, undefined when the user wants no notices.
   */
  async getToken(): Promise<string | null | undefined> {
    try {
      if (!(await this.push.allowed())) return undefined;
      const answer = firstValueFrom(this.answers);
      await this.push.register();
      return await answer;
    } catch (error) {
      console.warn('No push notices:', error);
      return undefined;
    }
  }

  private async handleRegistration(token: string) {
    const record = this.session.record() as Registered | undefined;
    const user = record?.usr_id || record?.user?.usr_id || record?.ctzn_id || record?.user?.ctzn_id;
    if (user && environment.production) await this.insrtAPIRfrshToken(user, token);
  }

  private async insrtAPIRfrshToken(app_lgn_usr_id: number, app_psh_ntfy_tkn: string) {
    const app_vrsn = await this.app.version();
    if (!app_vrsn) return;
    const record: PushTokenRecord = {
      app_lgn_usr_id,
      app_id: 13,
      app_title: NAMES.citizensApp,
      app_vrsn,
      app_psh_ntfy_tkn,
      ctzn_in: 1,
    };
    await this.ask.get('alerts/update-app-last-refresh', {
      post: record,
      quiet: true,
      failed: 'Token update error. Please contact the administrator.',
    });
  }
}
