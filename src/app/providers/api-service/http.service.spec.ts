import {
  HTTP_INTERCEPTORS,
  HttpClient,
  provideHttpClient,
  withInterceptorsFromDi,
} from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { HttpOptions } from '@capacitor/core';
import { firstValueFrom } from 'rxjs';
import { environment } from '../../../environments/environment';
import { requestOf, until } from '../../../testing/server';
import { NativeHttp } from '../device/native-http';
import { HttpConfigInterceptor } from './http-config.interceptor';
import { HTTPService } from './http.service';
import { Session } from './session';

const SESSION = { 'x-access-token': 'old', 'Cache-Control': 'no-cache', Pragma: 'no-cache' };
const texts = () => [...document.querySelectorAll('ion-toast')].map(({ message }) => message);

describe('requests through the web view', () => {
  let http: HTTPService;
  let session: Session;

  beforeEach(() => {
    TestBed.configureTestingModule({
      providers: [
        provideHttpClient(withInterceptorsFromDi()),
        provideHttpClientTesting(),
        { provide: HTTP_INTERCEPTORS, useClass: HttpConfigInterceptor, multi: true },
      ],
    });
    http = TestBed.inject(HTTPService);
    session = TestBed.inject(Session);
    session.store('x-access-token', 'old');
  });

  it('wrap the body, carry the session and renew it', async () => {
    const reply = firstValueFrom(http.post('admin/version', '2.1'));
    const waiting = requestOf('admin/version', 'POST');
    expect(waiting.request.body).toEqual({ data: '2.1' });
    for (const [name, value] of Object.entries(SESSION))
      expect(waiting.request.headers.get(name)).toBe(value);
    waiting.flush({ status: 500 }, { headers: { 'x-access-token': 'new' } });
    expect(await reply).toEqual({ status: 500 });
    expect(localStorage.getItem('x-access-token')).toBe('new');
  });

  const base = `${environment.origin}/apiv1`;
  it.each([
    ['/ops/gateTypes', `${base}/ops/gateTypes`, 'old'],
    ['ops/assets/http', `${base}/ops/assets/http`, 'old'],
    ['assets/i18n/te.json', 'assets/i18n/te.json', 'old'],
    ['https://elsewhere.example/gates', 'https://elsewhere.example/gates', null],
  ])('send %s to %s', (url, sent, token) => {
    TestBed.inject(HttpClient).get(url).subscribe();
    const { request } = TestBed.inject(HttpTestingController).expectOne(sent);
    expect(request.headers.get('x-access-token')).toBe(token);
    expect(request.headers.get('Accept')).toBe('application/json');
  });

  it.each([
    [403, 'Session expired. Please relogin app.'],
    [406, 'Session expired. Please relogin app.'],
    [257, 'Session Expired'],
    [259, 'Session Expired'],
  ])('end the session at %i', async (status, text) => {
    session.storeRecord('UsrDtls', { user: { usr_id: 1 } });
    http.get('a').subscribe({ error: () => undefined });
    requestOf('a').flush({ status }, { status, statusText: 'Ended', headers: { 'x-access-token': 'new' } });
    await until(() => expect(texts()).toEqual([text]));
    await until(() => expect(TestBed.inject(Router).url).toBe('/userlogin'));
    expect([localStorage.length, session.user()]).toEqual([0, undefined]);
  });

  it.each([
    ['user', () => session.clear()],
    ['position', () => session.openPosition({ user: { usr_id: 1 } })],
  ])('leave the next %s alone, whatever late replies say', (_, goOn) => {
    http.get('renewed').subscribe();
    http.get('refused').subscribe({ error: () => undefined });
    goOn();
    session.store('x-access-token', 'next');
    requestOf('renewed').flush({ status: 200 }, { headers: { 'x-access-token': 'old' } });
    requestOf('refused').flush({}, { status: 403, statusText: 'Ended' });
    expect(localStorage.getItem('x-access-token')).toBe('next');
  });
});

describe('requests through the phone’s own client', () => {
  const sent: HttpOptions[] = [];
  let reply: { status: number; headers: Record<string, string>; data: string };
  let http: HTTPService;

  beforeEach(() => {
    sent.length = 0;
    const request = async (options: HttpOptions) => (sent.push(options), { ...reply, url: options.url });
    TestBed.configureTestingModule({
      providers: [{ provide: NativeHttp, useValue: { inUse: true, request } }],
    });
    http = TestBed.inject(HTTPService);
  });

  it('send an empty token before login, and each time a listener follows', async () => {
    reply = { status: 200, headers: {}, data: '{"status":200,"data":[1]}' };
    const asked = http.update('a', { id: 1 });
    expect(sent).toEqual([]);
    expect(await firstValueFrom(asked)).toEqual({ status: 200, data: [1] });
    await firstValueFrom(asked);
    expect(sent).toHaveLength(2);
    expect(sent[0]).toMatchObject({ method: 'PUT', data: { data: { id: 1 } } });
    expect(sent[0].headers).toMatchObject({ 'x-access-token': '' });
    expect(sent[0].headers).not.toHaveProperty('Pragma');
  });

  it('renew the session even when the reply can’t be read', async () => {
    reply = { status: 200, headers: { 'X-Access-Token': 'new' }, data: '<html>' };
    await expect(firstValueFrom(http.get('a'))).rejects.toThrow();
    expect(localStorage.getItem('x-access-token')).toBe('new');
  });

  it('end the session at 403', async () => {
    localStorage.setItem('UsrDtls', 'e30=');
    reply = { status: 403, headers: {}, data: '' };
    await expect(firstValueFrom(http.get('a'))).rejects.toThrow();
    expect(localStorage.length).toBe(0);
  });
});
