import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { requestOf, until } from '@testing/server';
import { Connection } from '../device/connection';
import { HTTPService } from './http.service';
import { Session } from './session';

describe('HTTPService', () => {
  const SESSION = { 'x-access-token': 'old', 'Cache-Control': 'no-cache', Pragma: 'no-cache' };
  const texts = () => [...document.querySelectorAll('ion-toast')].map(({ message }) => message);
  const ms = 5000;
  let http: HTTPService;
  let session: Session;

  beforeEach(() => {
    http = TestBed.inject(HTTPService);
    session = TestBed.inject(Session);
    session.store('x-access-token', 'old');
  });

  it('stores the new token that comes with a reply', async () => {
    const reply = http.send('POST', 'admin/version', '2.1', { timeoutMs: ms });
    const request = requestOf('admin/version', 'POST');
    expect(request.body).toEqual({ data: '2.1' });
    expect(request.headers).toMatchObject(SESSION);
    request.flush({ status: '500' }, { token: 'new' });
    expect(await reply).toEqual({ status: 500 });
    expect(localStorage.getItem('x-access-token')).toBe('new');
  });

  it('keeps the session in memory when the storage is full', async () => {
    const storing = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
      throw new DOMException('', 'QuotaExceededError');
    });
    onTestFinished(() => storing.mockRestore());
    const { loginId } = session;
    session.storePosition({ user: { usr_id: 1 } });
    const reply = http.send('POST', 'a', {}, { timeoutMs: ms });
    requestOf('a', 'POST').flush({ status: 200 }, { token: 'new' });
    expect(await reply).toEqual({ status: 200 });
    expect([session.hasPosition(), session.storedText('x-access-token')()]).toEqual([true, 'new']);
    expect(session.loginId).not.toBe(loginId);
  });

  it('sends an empty token from phones before the login', () => {
    session.clear();
    Object.assign(TestBed.inject(Connection), { isNative: true });
    http.send('GET', 'captcha', undefined, { timeoutMs: ms });
    http.send('GET', 'https://elsewhere.example/gates', undefined, { timeoutMs: ms });
    const [own, foreign] = [requestOf('captcha'), requestOf('https://elsewhere.example/gates')];
    expect(own.headers).toEqual({ Accept: 'application/json', 'x-access-token': '' });
    expect(foreign.headers).toEqual({ Accept: 'application/json' });
    for (const request of [own, foreign]) request.flush({ status: 200 });
  });

  it('sends no token to another server', async () => {
    const reply = http.send('GET', 'https://elsewhere.example/gates', undefined, { timeoutMs: ms });
    const request = requestOf('https://elsewhere.example/gates');
    expect(request.headers).toEqual({ Accept: 'application/json' });
    request.flush({ status: 403 }, { status: 403, token: 'theirs' });
    expect(await reply).toEqual({ status: 403, isError: true });
    expect(localStorage.getItem('x-access-token')).toBe('old');
  });

  it.each([
    [403, 'Session expired. Please relogin app.'],
    [406, 'Session expired. Please relogin app.'],
    [257, 'Session Expired'],
    [259, 'Session Expired'],
  ])('logs the user out on status %i', async (status, text) => {
    session.storeRecord('UsrDtls', { user: { usr_id: 1 } });
    http.send('GET', 'a', undefined, { timeoutMs: ms });
    requestOf('a').flush({ status }, { status, token: 'new' });
    await until(() => expect(texts()).toEqual([text]));
    await until(() => expect(TestBed.inject(Router).url).toBe('/userlogin'));
    expect([localStorage.length, session.user()]).toEqual([0, undefined]);
  });

  it.each([
    ['the user has logged out', () => session.clear()],
    ["the user's position has changed", () => session.storePosition({ user: { usr_id: 1 } })],
  ])('ignores late replies when %s', async (_, goOn) => {
    const replies = [
      http.send('GET', 'renewed', 0, { timeoutMs: ms }),
      http.send('GET', 'refused', 0, { timeoutMs: ms }),
    ];
    goOn();
    session.store('x-access-token', 'next');
    requestOf('renewed').flush({ status: 200 }, { token: 'old' });
    requestOf('refused').flush({}, { status: 403 });
    await Promise.all(replies);
    expect(localStorage.getItem('x-access-token')).toBe('next');
  });

  it.each([
    [
      'lists without null rows',
      200,
      '{"status":200,"data":[null,{"a":[{"b":1},null],"c":[1,null],"d":[null,{},7],"e":[null]},{"f":[[null],null,[{}]]}]}',
      {
        status: 200,
        data: [{ a: [{ b: 1 }], c: [1, null], d: [null, {}, 7], e: [] }, { f: [[], [], [{}]] }],
      },
    ],
    [
      "the server's reason after an HTTP error",
      500,
      '{"message":"Closed today"}',
      { status: 500, message: 'Closed today', isError: true },
    ],
    ['the status after an HTTP error with an HTML page', 500, '<html>', { status: 500, isError: true }],
  ])('returns %s', async (_, status, body, reply) => {
    const read = http.send('GET', 'a', undefined, { timeoutMs: ms });
    requestOf('a').flush(body, { status });
    expect(await read).toEqual(reply);
  });

  it.each([
    "ER_DUP_ENTRY: Duplicate entry '7' for key 'nm'",
    "Cannot read properties of undefined (reading 'id')",
    'SequelizeDatabaseError: relation does not exist',
    'connect ECONNREFUSED 10.0.0.7:5432',
    'Internal Server Error',
  ])('hides the technical error message "%s"', async (message) => {
    const read = http.send('GET', 'a', undefined, { timeoutMs: ms });
    requestOf('a').flush({ message }, { status: 500 });
    expect(await read).toEqual({ status: 500, isError: true });
  });

  it('returns empty records for null rows with keepsEmptyRows', async () => {
    const read = http.send('GET', 'a', undefined, { timeoutMs: ms, keepsEmptyRows: true });
    requestOf('a').flush('{"status":200,"data":[null,{"b":1}]}');
    expect(await read).toEqual({ status: 200, data: [{}, { b: 1 }] });
  });

  it.each([
    ['an HTML page instead of JSON', 200, '<html>'],
    ['an empty reply', 200, ''],
    ['a gateway timeout', 504, ''],
  ])('rejects after %s', async (_, status, body) => {
    const read = http.send('GET', 'a', undefined, { timeoutMs: ms });
    requestOf('a').flush(body, { status, token: status === 200 ? 'new' : undefined });
    await expect(read).rejects.toThrow();
    expect(localStorage.getItem('x-access-token')).toBe(status === 200 ? 'new' : 'old');
  });
});
