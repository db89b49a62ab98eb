import { Injectable, inject } from '@angular/core';
import { Subject, firstValueFrom } from 'rxjs';
import { environment } from '@environment';
import { Api } from './api-service/api';
import { Flag, UserRecord } from './api-service/session.records';
import { Session } from './api-service/session';
import { DeviceApp } from './device/app';
import { DevicePush } from './device/push';
import { ORGANISATION_NAMES } from './names';

/** What the server needs to send push notifications to this device. */
export interface PushTokenRecord {
  app_lgn_usr_id: number;
  app_id: number;
  app_title: string;
  app_vrsn: string;
  /** the phone's token; null if the registration has failed */
  app_psh_ntfy_tkn: string | null;
  /** 1: the phone is registered under the name of the citizens' app */
  ctzn_in: Flag;
}

/** The stored account. A citizen's account has a `ctzn_id` instead of a `usr_id`. */
type StoredAccount = Partial<UserRecord> & { usr_id?: number; ctzn_id?: number; user?: { ctzn_id?: number } };

/** Registers the device and its user for push notifications. */
@Injectable({ providedIn: 'root' })
export class PushNotificationsService {
  private readonly api = inject(Api);
  private readonly session = inject(Session);
  private readonly deviceApp = inject(DeviceApp);
  private readonly devicePush = inject(DevicePush);

  /** Emits null if a registration has failed. */
  private readonly tokens = new Subject<string | null>();

  constructor() {
    this.devicePush.onRegistered((token) => {
      this.handleRegistration(token);
      this.tokens.next(token);
    });
    this.devicePush.onRegistrationError(() => this.tokens.next(null));
  }

  /** Returns the phone's token. Null if the registration fails, undefined if push notifications aren't allowed. */
  async getToken(): Promise<string | null | undefined> {
    try {
      if (!(await this.devicePush.requestPermission())) return undefined;
      const token = firstValueFrom(this.tokens);
      await this.devicePush.register();
      return await token;
    } catch (error) {
      console.warn('No push notices:', error);
      return undefined;
    }
  }

  private async handleRegistration(token: string) {
    const record = this.session.account() as StoredAccount | undefined;
    const user = record?.usr_id || record?.user?.usr_id || record?.ctzn_id || record?.user?.ctzn_id;
    if (user && environment.production) await this.insrtAPIRfrshToken(user, token);
  }

  private async insrtAPIRfrshToken(app_lgn_usr_id: number, app_psh_ntfy_tkn: string) {
    const app_vrsn = await this.deviceApp.version();
    if (!app_vrsn) return;
    const record: PushTokenRecord = {
      app_lgn_usr_id,
      app_id: 13,
      app_title: ORGANISATION_NAMES.citizensApp,
      app_vrsn,
      app_psh_ntfy_tkn,
      ctzn_in: 1,
    };
    await this.api.get('alerts/update-app-last-refresh', {
      post: record,
      quiet: true,
      failed: 'Token update error. Please contact the administrator.',
    });
  }
}
