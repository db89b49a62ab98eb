import { Injectable, inject } from '@angular/core';
import { Ask, ReadOptions } from './api-service/ask';
import { encodeBase64 } from './api-service/base64';
import { Session } from './api-service/session';
import { DeviceApp } from './device/app';

@Injectable({ providedIn: 'root' })
export class AppVersion {
  private readonly ask = inject(Ask);
  private readonly device = inject(DeviceApp);
  private readonly session = inject(Session);

  /** Returns an empty text in browsers. */
  async read(): Promise<string> {
    const version = await this.device.version();
    if (version) this.session.store('versn_nu', encodeBase64(version));
    return version;
  }

  async report(options: Pick<ReadOptions, 'endsNothing'> = {}) {
    const version = await this.read();
    this.ask.get('admin/app/user/update/loging', { post: version, quiet: true, ...options });
  }
}
