import { Injectable } from '@angular/core';
import { Capacitor, CapacitorHttp, HttpOptions } from '@capacitor/core';
import { environment } from '../../../environments/environment';

/** The phone's own HTTP client. */
@Injectable({ providedIn: 'root' })
export class NativeHttp {
  readonly inUse = environment.production && Capacitor.isNativePlatform();

  request(options: HttpOptions) {
    return CapacitorHttp.request({ ...options, responseType: 'text' });
  }
}
