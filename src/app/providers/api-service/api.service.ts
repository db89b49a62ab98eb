import { Injectable, inject } from '@angular/core';
import { Messages } from './messages';

/** Going: use `Ask` and `Messages`. */
@Injectable({ providedIn: 'root' })
export class ApiService {
  private readonly messages = inject(Messages);
  get = <T>(rte: string) => old<T>('GET', rte);
  post = <T>(rte: string, body: unknown) => old<T>('POST', rte, body);
  create = <T>(rte: string, body: unknown) => old<T>('POST', rte, body);
  update = <T>(rte: string, body: unknown) => old<T>('PUT', rte, body);
  delete = <T>(rte: string) => old<T>('DELETE', rte);
  getotp = <T>(pdata: { phonenumber: unknown }) => old<T>('POST', 'auth2/ss/app/otp', pdata);
  validateOTP = <T>(pdata: object) => old<T>('POST', 'auth2/ss/app/validate-otp', pdata);
  showToast = (text: string | undefined, ms: number) => this.messages.toast(text, ms);
  presentToast = (ms: number, text: string | undefined) => this.messages.toast(text, ms);
  presentAlertMsg = (header: string, text: string) => this.messages.tell(header, text);
}

/** Going. */
export interface Old<T> {
  method: 'GET' | 'POST' | 'PUT' | 'DELETE';
  rte: string;
  body?: unknown;
  data?: T;
}
export const old = <T>(method: Old<T>['method'], rte: string, body?: unknown): Old<T> => ({
  method,
  rte,
  body,
});
