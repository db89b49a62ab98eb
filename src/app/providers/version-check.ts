import { Injectable, inject } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { environment } from '@environment';
import { Api } from './api-service/api';
import { Messages } from './messages';
import { route } from './api-service/route';
import { isFlagSet } from './compare';
import { Session } from './api-service/session';
import { Flag } from './api-service/session.records';
import { AppVersion } from './app-version';
import { DeviceApp } from './device/app';
import { OverlayWatcher } from './screens/overlay-watcher';
import { Screens } from './screens/screens';
import { SessionEndHandler } from './api-service/session-end-handler';

/** What the server says about an installed version. */
export interface VersionDetail {
  /** whether to open the update screen */
  shw_updt_in?: Flag;
  /** 1: the app asks the server whether to log the user out */
  frc_lgt_in?: Flag;
  /** whether the update screen has a button "Update" */
  shw_updt_btn_in?: Flag;
  /** whether the update screen has a button "Skip" */
  shw_skp_btn_in?: Flag;
  andrd_pkge_id?: string;
  /** text on the update screen, as HTML */
  ntce_msg_tx?: string;
  vrsn_id?: string | number;
}

interface ForceLogoutDetail {
  frce_lg_out_in?: Flag;
  frc_lgt_msg_tx: string;
}

/** Asks the server whether the installed version is too old. If so, opens the update screen or logs the user out. */
@Injectable({ providedIn: 'root' })
export class VersionCheck {
  private readonly api = inject(Api);
  private readonly deviceApp = inject(DeviceApp);
  private readonly overlayWatcher = inject(OverlayWatcher);
  private readonly messages = inject(Messages);
  private readonly router = inject(Router);
  private readonly screens = inject(Screens);
  private readonly session = inject(Session);
  private readonly sessionEndHandler = inject(SessionEndHandler);
  private readonly appVersion = inject(AppVersion);
  private loginIdOfLastCheck?: number;
  /** Whether the check is done: no update is needed, or the user has skipped it. */
  isDone = false;

  async run() {
    this.router.events.subscribe((event) => {
      const isInApp = event instanceof NavigationEnd && this.session.isLoggedIn();
      if (isInApp && !this.isDone && this.loginIdOfLastCheck !== this.session.loginId) this.checkVersion();
    });
    if (isFlagSet((await this.checkVersion())?.frc_lgt_in)) await this.appForceLogout();
  }

  /** Opens the update screen if the server demands it. Otherwise returns the server's reply. */
  private async checkVersion(): Promise<VersionDetail | undefined> {
    this.loginIdOfLastCheck = this.session.loginId;
    const appVersion = environment.production && (await this.appVersion.read());
    if (!appVersion) return undefined;
    const rte = route`open/app/version-detail/${environment.app_id}/${appVersion}/${this.deviceApp.os}`;
    const rows = await this.api.list<VersionDetail>(rte, { quiet: true });
    const detail = rows?.[0];
    if (isFlagSet(detail?.shw_updt_in)) {
      await this.overlayWatcher.whenClosed({ includesModals: true });
      // Don't interrupt a login. The version is checked again after it.
      if (this.session.user() && !this.session.isLoggedIn()) return undefined;
      await this.screens.open('/update', detail);
      return undefined;
    }
    this.isDone = !!rows;
    return detail;
  }

  private async appForceLogout() {
    const rte = 'admin/app/user/force/logout';
    const detail = (await this.api.list<ForceLogoutDetail>(rte, { quiet: true }))?.[0];
    if (!detail || !isFlagSet(detail.frce_lg_out_in)) return;
    await this.messages.showAlert('App Login Alert!', detail.frc_lgt_msg_tx, 'logout');
    await this.sessionEndHandler.expire();
  }
}
