import { Injectable, inject } from '@angular/core';
import { Api, ReadOptions } from './api-service/api';
import { encodeBase64 } from './api-service/base64';
import { Session } from './api-service/session';
import { DeviceApp } from './device/app';

@Injectable({ providedIn: 'root' })
export class AppVersion {
  private readonly api = inject(Api);
  private readonly deviceApp = inject(DeviceApp);
  private readonly session = inject(Session);

  /** Returns an empty text in browsers. */
  async read(): Promise<string> {
    const version = await this.deviceApp.version();
    if (version) this.session.store('versn_nu', encodeBase64(version));
    return version;
  }

  async report(options: Pick<ReadOptions, 'keepsSession'> = {}) {
    const version = await this.read();
    this.api.get('admin/app/user/update/loging', { post: version, quiet: true, ...options });
  }
}
