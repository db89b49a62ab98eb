import { Injectable, inject } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { environment } from '@environment';
import { Ask } from './api-service/ask';
import { Messages } from './messages';
import { route } from './api-service/route';
import { isSet } from './same';
import { Session } from './api-service/session';
import { Mark } from './api-service/session.records';
import { AppVersion } from './app-version';
import { DeviceApp } from './device/app';
import { InTurn } from './screens/in-turn';
import { Screens } from './screens/screens';
import { SignOut } from './sign-out';

/** What the server says about an installed version. */
export interface VersionDetail {
  /** whether to show the update notice */
  shw_updt_in?: Mark;
  /** whether to ask if the user has to be logged out */
  frc_lgt_in?: Mark;
  /** whether the notice offers "Update" */
  shw_updt_btn_in?: Mark;
  /** whether it offers "Skip" */
  shw_skp_btn_in?: Mark;
  /** the app's package at the store */
  andrd_pkge_id?: string;
  /** text of the notice, with markup */
  ntce_msg_tx?: string;
  /** the version it tells of */
  vrsn_id?: string | number;
}

interface ForceLogoutDetail {
  /** whether to log out */
  frce_lg_out_in?: Mark;
  /** why */
  frc_lgt_msg_tx: string;
}

/**
 * Asks the server at each start whether the installed version may go on. The notice is asked for again after a login,
 * which may have taken it away, as the end of a session does.
 */
@Injectable({ providedIn: 'root' })
export class VersionCheck {
  private readonly ask = inject(Ask);
  private readonly device = inject(DeviceApp);
  private readonly inTurn = inject(InTurn);
  private readonly messages = inject(Messages);
  private readonly router = inject(Router);
  private readonly screens = inject(Screens);
  private readonly session = inject(Session);
  private readonly signOut = inject(SignOut);
  private readonly version = inject(AppVersion);
  /** In which login it was asked for last. */
  private login?: number;
  /** Whether there is no notice, or the user has read it. */
  isRead = false;

  async run() {
    this.router.events.subscribe((event) => {
      const isIn = event instanceof NavigationEnd && this.session.entered();
      if (isIn && !this.isRead && this.login !== this.session.login) this.notice();
    });
    if (isSet((await this.notice())?.frc_lgt_in)) await this.appForceLogout();
  }

  /** Opens the notice if there is one, else gives what the server says besides. */
  private async notice(): Promise<VersionDetail | undefined> {
    this.login = this.session.login;
    const version = environment.production && (await this.version.read());
    if (!version) return undefined;
    const asked = route`open/app/version-detail/${environment.app_id}/${version}/${this.device.os}`;
    const rows = await this.ask.list<VersionDetail>(asked, { quiet: true });
    const detail = rows?.[0];
    if (isSet(detail?.shw_updt_in)) {
      await this.inTurn.comes({ alone: true });
      // It would end a login that is half-way. It is asked for again once that has led into the app.
      if (this.session.user() && !this.session.entered()) return undefined;
      await this.screens.open('/update', detail);
      return undefined;
    }
    this.isRead = !!rows;
    return detail;
  }

  private async appForceLogout() {
    const asked = 'admin/app/user/force/logout';
    const detail = (await this.ask.list<ForceLogoutDetail>(asked, { quiet: true }))?.[0];
    if (!detail || !isSet(detail.frce_lg_out_in)) return;
    await this.messages.tell('App Login Alert!', detail.frc_lgt_msg_tx, 'logout');
    await this.signOut.expire();
  }
}
