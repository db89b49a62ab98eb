import { Injectable, inject } from '@angular/core';
import { Api } from './api-service/api';
import { Session } from './api-service/session';
import { AppVersion } from './app-version';
import { DeviceApp } from './device/app';

/** Tells the server when users open and leave the app, and which version they have. */
@Injectable({ providedIn: 'root' })
export class AppUsage {
  private readonly deviceApp = inject(DeviceApp);
  private readonly api = inject(Api);
  private readonly session = inject(Session);
  private readonly appVersion = inject(AppVersion);

  startReporting() {
    if (!this.session.user()) return;
    this.appVersion.report();
    this.deviceApp.onPause(() => this.report('close'));
    this.deviceApp.onResume(() => this.report('open'));
  }

  private report(action: 'open' | 'close') {
    if (!this.session.user()) return;
    this.api.get('cityapp/admin/appusage', { post: { action }, quiet: true });
  }
}
