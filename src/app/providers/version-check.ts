import { Injectable, inject } from '@angular/core';
import { environment } from '@environment';
import { Ask } from './api-service/ask';
import { Messages } from './messages';
import { route } from './api-service/route';
import { isSet } from './same';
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

/** Asks the server at each start whether the installed version may go on. */
@Injectable({ providedIn: 'root' })
export class VersionCheck {
  private readonly ask = inject(Ask);
  private readonly device = inject(DeviceApp);
  private readonly inTurn = inject(InTurn);
  private readonly messages = inject(Messages);
  private readonly screens = inject(Screens);
  private readonly signOut = inject(SignOut);
  private readonly version = inject(AppVersion);

  async run() {
    const version = environment.production && (await this.version.read());
    if (!version) return;
    const asked = route`open/app/version-detail/${environment.app_id}/${version}/${this.device.os}`;
    const detail = (await this.ask.list<VersionDetail>(asked, { quiet: true }))?.[0];
    if (isSet(detail?.shw_updt_in)) {
      await this.inTurn.comes({ alone: true });
      await this.screens.open('/update', detail);
    } else if (isSet(detail?.frc_lgt_in)) await this.appForceLogout();
  }

  private async appForceLogout() {
    const asked = 'admin/app/user/force/logout';
    const detail = (await this.ask.list<ForceLogoutDetail>(asked, { quiet: true }))?.[0];
    if (!detail || !isSet(detail.frce_lg_out_in)) return;
    await this.messages.tell('App Login Alert!', detail.frc_lgt_msg_tx, 'logout');
    await this.signOut.expire();
  }
}
