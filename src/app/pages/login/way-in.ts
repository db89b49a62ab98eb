import { Injectable, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { environment } from '../../../environments/environment';
import { ApiService } from '../../providers/api-service/api.service';
import { Ask } from '../../providers/api-service/ask';
import { isSet } from '../../providers/api-service/same-id';
import { Session } from '../../providers/api-service/session';
import { MenuItem, PositionItem, UserRecord } from '../../providers/api-service/session.records';
import { AppVersion } from '../../providers/app-version';
import { firstScreen } from '../../providers/first-screen';
import { PushNotificationsService, PushTokenRecord } from '../../providers/push-notifications.service';

const FAILED = 'Failed to login. Please contact the administrator.';

/** Why a login doesn't go on. */
export interface Trouble {
  text: string;
  /** of the reply; none when no reply came */
  status?: number;
}

/** From the credentials to the first screen: what is stored when, and what comes next. */
@Injectable({ providedIn: 'root' })
export class WayIn {
  private readonly api = inject(ApiService);
  private readonly ask = inject(Ask);
  private readonly session = inject(Session);
  private readonly version = inject(AppVersion);
  private readonly push = inject(PushNotificationsService);
  private readonly nav = inject(NavController);

  /** Logs an account in and goes on. What it gives back is for the form to show. */
  async login(rte: string, credentials: object): Promise<Trouble | undefined> {
    const reply = await this.ask.old(this.api.create<UserRecord>(rte, { ...credentials, app: 'app' }));
    if (!reply) return { text: FAILED };
    const { status, data, message } = reply;
    if (status !== 200) return { status, text: message || FAILED };
    this.version.report();
    if (!data?.user) return { status, text: 'Incorrect username or password.' };
    await this.finishLogin(data);
    return undefined;
  }

  /** Opens a position with its menu. Refused or failed, it says so and stores nothing. */
  async positionLogin(position: PositionItem | undefined, user: number | undefined) {
    const record = await this.ask.data(
      this.api.create<UserRecord>('auth2/admin/Position/login', { position, user }),
      { failed: FAILED, once: this },
    );
    if (record === undefined) return;
    if (!record?.user) return void this.api.presentToast(3000, FAILED);

    this.session.openPosition(record);
    this.loadMenu();
    await this.open(firstScreen(record.user));
  }

  /** The account is known, its position isn't yet: until then a restart leads back to the login. */
  private async finishLogin(record: UserRecord) {
    this.session.dropPosition();
    this.session.storeRecord('UsrDtls', record);
    this.reportDevice(record.user.usr_id);
    const account = this.session.tokenPayload();
    if (isSet(record.user.chnge_pwd_in)) await this.open('/login/updatepassword');
    else if ((record.PstnsList?.length ?? 0) > 1) await this.open('/pstn');
    else if (account) await this.positionLogin(account.PstnsList?.[0], record.user.usr_id);
    else await this.api.presentToast(3000, FAILED);
  }

  /** In place of the login: the phone's back button leads nobody there again. */
  private open(address: string) {
    return this.nav.navigateRoot(address, { replaceUrl: true });
  }

  /** The first screen doesn't wait for it. A user who has left by then gets none. */
  private async loadMenu() {
    const menu = await this.ask.data(this.api.get<MenuItem[]>('auth2/admin/app/menu'), {
      overlay: false,
      refused: '',
      latest: this,
    });
    if (menu && this.session.open()) this.session.storeRecord('mnuDtls', menu);
  }

  /** Whose notices this device shows. Nobody waits for it. */
  private async reportDevice(app_lgn_usr_id: number) {
    const app_psh_ntfy_tkn = await this.push.getToken();
    if (app_psh_ntfy_tkn === undefined) return;
    const record: PushTokenRecord = {
      app_lgn_usr_id,
      app_id: environment.app_id,
      app_title: 'OV Trelvo',
      app_vrsn: await this.version.read(),
      app_psh_ntfy_tkn,
      ctzn_in: 0,
    };
    await this.ask.done(this.api.create('alerts/update-app-last-refresh', record), {
      overlay: false,
      refused: '',
    });
  }
}
