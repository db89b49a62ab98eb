import { Injectable, inject, signal } from '@angular/core';
import { HTTPService } from './http.service';
import { Messages } from './messages';

/** What every screen needs of the server and of the frame: requests, the loading overlay, messages. */
@Injectable({ providedIn: 'root' })
export class ApiService {
  private readonly http = inject(HTTPService);
  private readonly messages = inject(Messages);
  private readonly shwLdr = signal(false);

  get<T>(rte: string) {
    return this.http.get<T>(rte);
  }

  post<T>(rte: string, postdata: unknown) {
    return this.http.post<T>(rte, postdata);
  }

  create<T>(rte: string, postdata: unknown) {
    return this.http.create<T>(rte, postdata);
  }

  update<T>(rte: string, postdata: unknown) {
    return this.http.update<T>(rte, postdata);
  }

  delete<T>(rte: string) {
    return this.http.delete<T>(rte);
  }

  updateAppUsageTime(data: { action: 'open' | 'close' }) {
    return this.post('cityapp/admin/appusage', data);
  }

  /** Covers the app while a request runs. Screens leave this to `Ask`. */
  showLoading(enable: boolean) {
    this.shwLdr.set(enable);
  }

  getLoadingCtrl() {
    return this.shwLdr.asReadonly();
  }

  showToast(msg: string | undefined, drtn: number) {
    return this.messages.toast(msg, drtn, { dismiss: true });
  }

  presentToast(drtn: number, msg: string | undefined) {
    return this.messages.toast(msg, drtn);
  }

  presentAlertMsg(hdr_txt: string, msg_txt: string) {
    return this.messages.tell(hdr_txt, msg_txt);
  }
}
