import { Injectable, Injector, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { environment } from '@environment';
import { Api } from '@app/providers/api-service/api';
import { encodeBase64 } from '@app/providers/api-service/base64';
import { Messages, currentUrl } from '@app/providers/messages';
import { ORGANISATION_NAMES } from '@app/providers/names';
import { isFlagSet } from '@app/providers/compare';
import { Session } from '@app/providers/api-service/session';
import { PositionItem, UserRecord } from '@app/providers/api-service/session.records';
import { AppVersion } from '@app/providers/app-version';
import { firstScreenAddress } from '@app/providers/screens/first-screen';
import type { PushTokenRecord } from '@app/providers/push-notifications.service';

const FAILED_MESSAGE = 'Failed to login. Please contact the administrator.';

/** Why a login has failed. */
interface LoginFailure {
  text: string;
  /** undefined if no reply came */
  status?: number;
}

/**
 * Logs users in, and then opens the next screen. Each login screen calls the method for its step:
 *
 * - `login()` opens an account and, if it has only one, its position. Users who have to change their password do that
 *   first.
 * - `loginToPosition()` opens one of several positions. With that, the user is logged in.
 * - `loginWithCode()` stores a login that began at `/login`, not `/userlogin`. Such a login has no position.
 *
 * `Session` describes what is stored in each step.
 */
@Injectable({ providedIn: 'root' })
export class LoginFlow {
  private readonly api = inject(Api);
  private readonly injector = inject(Injector);
  private readonly messages = inject(Messages);
  private readonly session = inject(Session);
  private readonly appVersion = inject(AppVersion);
  private readonly navController = inject(NavController);

  /** Logs in to an account. Returns the reason if that fails. */
  async login(rte: string, credentials: object): Promise<LoginFailure | undefined> {
    this.session.beginLogin();
    const post = { ...credentials, app: 'app' };
    const reply = await this.api.getReply<UserRecord>(rte, { post, overlay: true });
    if (!reply) return { text: FAILED_MESSAGE };
    const { status, data, message } = reply;
    if (status !== 200) return { status, text: message || FAILED_MESSAGE };
    if (data?.user) this.session.storeAccount(data);
    // After `storeAccount()`: otherwise a new token in the reply would be ignored.
    await this.appVersion.report({ keepsSession: true });
    if (!data?.user) return { status, text: 'Incorrect username or password.' };

    this.reportDevice(data.user.usr_id).catch(() => undefined);
    const account = this.session.tokenPayload();
    if (isFlagSet(data.user.chnge_pwd_in) || (data.PstnsList?.length ?? 0) > 1) await this.openNextScreen();
    else {
      if (account) await this.loginToPosition(account.PstnsList?.[0], data.user.usr_id);
      else this.messages.toast(FAILED_MESSAGE, 3000, { outcome: 'failure' });
      // This cancels the login if no position was opened.
      this.session.cancelLogin();
    }
    return undefined;
  }

  /** Logs in with the server's reply to a one-time code. */
  async loginWithCode(record: UserRecord) {
    this.session.storeAccount(record);
    this.session.store('loggedin', encodeBase64('yes'));
    this.session.storeRecord('mnuDtls', [
      { id: 1, nm: 'Home', icon: 'home' },
      { id: 2, nm: 'Logout', icon: 'log-out' },
    ]);
    await this.openNextScreen();
  }

  async loginToPosition(position: PositionItem | undefined, user: number | undefined) {
    const reply = await this.api.getReply<UserRecord>('auth2/admin/Position/login', {
      post: { position, user },
      failed: FAILED_MESSAGE,
      overlay: true,
    });
    if (!reply) return;
    const { status, data, message } = reply;
    const errorText = (status !== 200 && message) || FAILED_MESSAGE;
    // A reply with a user counts as a success, whatever its status.
    if (!data?.user)
      return this.messages.toast(errorText, 3000, {
        hasDismissButton: true,
        outcome: 'failure',
        onlyAtUrl: currentUrl(),
      });
    this.session.storePosition(data, position?.pstn_id);
    await this.openNextScreen();
  }

  /** Replaces the login screen, so that the back button doesn't return to it. */
  private openNextScreen() {
    return this.navController.navigateRoot(firstScreenAddress(this.session), { replaceUrl: true });
  }

  /** Tells the server to send the user's push notifications to this phone. */
  private async reportDevice(app_lgn_usr_id: number) {
    const { PushNotificationsService } = await import('@app/providers/push-notifications.service');
    const app_psh_ntfy_tkn = await this.injector.get(PushNotificationsService).getToken();
    if (app_psh_ntfy_tkn === undefined) return;
    const record: PushTokenRecord = {
      app_lgn_usr_id,
      app_id: environment.app_id,
      app_title: ORGANISATION_NAMES.app,
      app_vrsn: await this.appVersion.read(),
      app_psh_ntfy_tkn,
      ctzn_in: 0,
    };
    // On a weak network, another user might have logged in meanwhile.
    if (this.session.user()?.usr_id !== app_lgn_usr_id) return;
    await this.api.get('alerts/update-app-last-refresh', { post: record, quiet: true });
  }
}
