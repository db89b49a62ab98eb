import { Injectable, Injector, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { environment } from '@environment';
import { Ask } from '@app/providers/api-service/ask';
import { encodeBase64 } from '@app/providers/api-service/base64';
import { Messages, placeNow } from '@app/providers/messages';
import { NAMES } from '@app/providers/names';
import { isSet } from '@app/providers/same';
import { Session } from '@app/providers/api-service/session';
import { PositionItem, UserRecord } from '@app/providers/api-service/session.records';
import { AppVersion } from '@app/providers/app-version';
import { firstScreen } from '@app/providers/screens/first-screen';
import type { PushTokenRecord } from '@app/providers/push-notifications.service';

const FAILED = 'Failed to login. Please contact the administrator.';

/** Why a login doesn't go on. */
interface Trouble {
  text: string;
  /** of the reply; none when no reply came */
  status?: number;
}

/** From the credentials to the first screen: what is stored when, and what comes next. */
@Injectable({ providedIn: 'root' })
export class WayIn {
  private readonly ask = inject(Ask);
  private readonly injector = inject(Injector);
  private readonly messages = inject(Messages);
  private readonly session = inject(Session);
  private readonly version = inject(AppVersion);
  private readonly nav = inject(NavController);

  /** Logs an account in and goes on. What it gives back is for the form to show. */
  async login(rte: string, credentials: object): Promise<Trouble | undefined> {
    this.session.beginLogin();
    const post = { ...credentials, app: 'app' };
    const reply = await this.ask.reply<UserRecord>(rte, { post, cover: true });
    if (!reply) return { text: FAILED };
    const { status, data, message } = reply;
    if (status !== 200) return { status, text: message || FAILED };
    await this.version.report();
    if (!data?.user) return { status, text: 'Incorrect username or password.' };

    this.session.openAccount(data);
    this.reportDevice(data.user.usr_id).catch(() => undefined);
    const account = this.session.tokenPayload();
    if (isSet(data.user.chnge_pwd_in) || (data.PstnsList?.length ?? 0) > 1) await this.goOn();
    else {
      if (account) await this.positionLogin(account.PstnsList?.[0], data.user.usr_id);
      else this.messages.toast(FAILED, 3000, { outcome: 'failure' });
      // Told that it failed, nobody expects to be in at the next start.
      this.session.closeAccount();
    }
    return undefined;
  }

  /** A login by code alone opens no position. The menu has no entries for it, only the ways out. */
  async codeLogin(record: UserRecord) {
    this.session.openAccount(record);
    this.session.store('loggedin', encodeBase64('yes'));
    this.session.storeRecord('mnuDtls', [
      { id: 1, nm: 'Home', icon: 'home' },
      { id: 2, nm: 'Logout', icon: 'log-out' },
    ]);
    await this.goOn();
  }

  /** Opens a position. Whatever its status, a reply that names no user is a refusal: then nothing is stored. */
  async positionLogin(position: PositionItem | undefined, user: number | undefined) {
    const reply = await this.ask.reply<UserRecord>('auth2/admin/Position/login', {
      post: { position, user },
      failed: FAILED,
      cover: true,
    });
    if (!reply) return;
    const { status, data, message } = reply;
    const why = (status !== 200 && message) || FAILED;
    if (!data?.user)
      return this.messages.toast(why, 3000, { dismiss: true, outcome: 'failure', at: placeNow() });
    this.session.openPosition(data, position?.pstn_id);
    await this.goOn();
  }

  /** In place of the login: the phone's back button leads nobody there again. */
  private goOn() {
    return this.nav.navigateRoot(firstScreen(this.session), { replaceUrl: true });
  }

  /** Tells the server whose notices this device shows. Nobody waits for that, nor for its code. */
  private async reportDevice(app_lgn_usr_id: number) {
    const { PushNotificationsService } = await import('@app/providers/push-notifications.service');
    const app_psh_ntfy_tkn = await this.injector.get(PushNotificationsService).getToken();
    if (app_psh_ntfy_tkn === undefined) return;
    const record: PushTokenRecord = {
      app_lgn_usr_id,
      app_id: environment.app_id,
      app_title: NAMES.app,
      app_vrsn: await this.version.read(),
      app_psh_ntfy_tkn,
      ctzn_in: 0,
    };
    // On a weak network somebody else may have logged in by now.
    if (this.session.user()?.usr_id !== app_lgn_usr_id) return;
    await this.ask.get('alerts/update-app-last-refresh', { post: record, quiet: true });
  }
}
