import { HttpClient, HttpErrorResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { HttpResponse } from '@capacitor/core';
import { Observable, defer, from, map, tap, timeout } from 'rxjs';
import { environment } from '../../../environments/environment';
import { NativeHttp } from '../device/native-http';
import { SignOut } from '../sign-out';
import { Messages } from './messages';
import { Session } from './session';
import { ApiReply } from './session.records';

type Method = 'GET' | 'POST' | 'PUT' | 'DELETE';

/** A read that takes longer has failed; a write may carry photos over a weak network. */
const READ_MS = 45_000;
const WRITE_MS = 180_000;

/**
 * Requests to the municipal server. Phones send them natively, a browser through the web view, where
 * the interceptor adds the session. Each stream sends one request and gives its one reply.
 */
@Injectable({ providedIn: 'root' })
export class HTTPService {
  private readonly http = inject(HttpClient);
  private readonly native = inject(NativeHttp);
  private readonly session = inject(Session);
  private readonly messages = inject(Messages);
  private readonly signOut = inject(SignOut);

  private readonly base = `${environment.origin}/apiv1`;

  get<T>(rte: string) {
    return this.send<T>('GET', rte);
  }

  post<T>(rte: string, postdata: unknown) {
    return this.send<T>('POST', rte, postdata);
  }

  create<T>(rte: string, postdata: unknown) {
    return this.send<T>('POST', rte, postdata);
  }

  update<T>(rte: string, postdata: unknown) {
    return this.send<T>('PUT', rte, postdata);
  }

  delete<T>(rte: string) {
    return this.send<T>('DELETE', rte);
  }

  /** Has a one-time code sent to a mobile number. */
  getotp<T>(pdata: { phonenumber: unknown }) {
    return this.post<T>('auth2/ss/app/otp', pdata);
  }

  /** Checks a one-time code. */
  validateOTP<T>(pdata: { phno: unknown; otp: string; otpID: unknown }) {
    return this.post<T>('auth2/ss/app/validate-otp', pdata);
  }

  showToast(msg: string, drtn: number) {
    return this.messages.toast(msg, drtn);
  }

  private send<T>(method: Method, rte: string, payload?: unknown): Observable<ApiReply<T>> {
    const url = `${this.base}/${rte}`;
    const body = method === 'POST' || method === 'PUT' ? { data: payload } : undefined;
    return defer(() => {
      const asker = this.session.number;
      const reply = this.native.inUse
        ? from(this.sendNative(method, url, body)).pipe(map((it) => this.read<T>(it, asker)))
        : this.http.request<ApiReply<T>>(method, url, { body, withCredentials: true });
      return reply.pipe(
        timeout(method === 'GET' ? READ_MS : WRITE_MS),
        tap({ error: (failure) => this.handleResponseError(failure, asker) }),
      );
    });
  }

  private sendNative(method: Method, url: string, data: unknown): Promise<HttpResponse> {
    const token = this.session.text('x-access-token')();
    const headers: Record<string, string> = { 'x-access-token': token ?? '', Accept: 'application/json' };
    if (token) headers['Cache-Control'] = headers['Pragma'] = 'no-cache';
    if (data) headers['Content-Type'] = 'application/json';
    return this.native.request({ method, url, headers, data });
  }

  private read<T>({ status, url, headers, data }: HttpResponse, asker: number): ApiReply<T> {
    if (status < 200 || status > 299) throw new HttpErrorResponse({ status, url, error: data });
    const token = Object.entries(headers).find(([name]) => name.toLowerCase() === 'x-access-token')?.[1];
    if (token && asker === this.session.number) this.session.store('x-access-token', token);
    return typeof data === 'string' ? JSON.parse(data) : data;
  }

  /** What concerns the whole app; the caller is told in any case. */
  private handleResponseError(failure: unknown, asker: number) {
    if (!(failure instanceof HttpErrorResponse)) return;
    if (failure.status === 404) this.showToast(failure.message, 3000);
    const expired = failure.status === 403 || failure.status === 406;
    if (expired && asker === this.session.number) this.signOut.expire('Session expired. Please relogin app.');
  }
}
