import { HttpHandler, HttpInterceptor, HttpRequest, HttpResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { tap } from 'rxjs';
import { environment } from '../../../environments/environment';
import { PreferencesStore } from '../device/preferences-store';
import { SignOut } from '../sign-out';
import { Session } from './session';

/** The server's own marks of an ended session, sent as successful replies. */
const EXPIRED = [257, 258, 259];

/** Every request of the web view's HTTP client: completes routes, adds the session, renews its token. */
@Injectable()
export class HttpConfigInterceptor implements HttpInterceptor {
  private readonly session = inject(Session);
  private readonly signOut = inject(SignOut);
  private readonly preferences = inject(PreferencesStore);

  intercept(req: HttpRequest<unknown>, next: HttpHandler) {
    const url = this.getUrl(req);
    const headers: Record<string, string> = { Accept: 'application/json' };
    if (!req.headers.has('Content-Type')) headers['Content-Type'] = 'application/json';
    const asker = this.session.number;
    const token = this.session.text('x-access-token')();
    if (token && !isForeign(url)) {
      headers['x-access-token'] = token;
      headers['Cache-Control'] = headers['Pragma'] = 'no-cache';
    }
    return next.handle(req.clone({ url, setHeaders: headers })).pipe(
      tap((event) => {
        if (!(event instanceof HttpResponse) || isForeign(url) || asker !== this.session.number) return;
        const renewed = event.headers.get('x-access-token');
        if (renewed) this.session.store('x-access-token', renewed);
        if (EXPIRED.includes(event.status)) this.sessionError();
      }),
    );
  }

  /** Absolute addresses and the app's own files stay; everything else is a route of the server. */
  private getUrl({ url }: HttpRequest<unknown>): string {
    if (isAbsolute(url) || /^\/?assets\//i.test(url)) return url;
    return `${environment.origin}/apiv1${url.startsWith('/') ? '' : '/'}${url}`;
  }

  private sessionError() {
    this.preferences.clear();
    this.signOut.expire('Session Expired');
  }
}

function isAbsolute(url: string) {
  return /^https?:\/\//i.test(url);
}

function isForeign(url: string) {
  return isAbsolute(url) && new URL(url).origin !== new URL(environment.origin).origin;
}
