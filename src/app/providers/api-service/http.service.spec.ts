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

  it('wraps the body, carries the session and renews it', async () => {
    const reply = http.send('POST', 'admin/version', '2.1', { ms });
    const request = requestOf('admin/version', 'POST');
    expect(request.body).toEqual({ data: '2.1' });
    expect(request.headers).toMatchObject(SESSION);
    request.flush({ status: '500' }, { token: 'new' });
    expect(await reply).toEqual({ status: 500 });
    expect(localStorage.getItem('x-access-token')).toBe('new');
  });

  it('goes on in memory on a phone without room for the session', async () => {
    const storing = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
      throw new DOMException('', 'QuotaExceededError');
    });
    onTestFinished(() => storing.mockRestore());
    const { login } = session;
    session.openPosition({ user: { usr_id: 1 } });
    const reply = http.send('POST', 'a', {}, { ms });
    requestOf('a', 'POST').flush({ status: 200 }, { token: 'new' });
    expect(await reply).toEqual({ status: 200 });
    expect([session.hasPosition(), session.text('x-access-token')()]).toEqual([true, 'new']);
    expect(session.login).not.toBe(login);
  });

  it('names the token on a phone also before there is one', () => {
    session.clear();
    Object.assign(TestBed.inject(Connection), { native: true });
    http.send('GET', 'captcha', undefined, { ms });
    http.send('GET', 'https://elsewhere.example/gates', undefined, { ms });
    const [own, foreign] = [requestOf('captcha'), requestOf('https://elsewhere.example/gates')];
    expect(own.headers).toEqual({ Accept: 'application/json', 'x-access-token': '' });
    expect(foreign.headers).toEqual({ Accept: 'application/json' });
    for (const request of [own, foreign]) request.flush({ status: 200 });
  });

  it('tells another server nothing of the session', async () => {
    const reply = http.send('GET', 'https://elsewhere.example/gates', undefined, { ms });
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
  ])('ends the session at %i', async (status, text) => {
    session.storeRecord('UsrDtls', { user: { usr_id: 1 } });
    http.send('GET', 'a', undefined, { ms });
    requestOf('a').flush({ status }, { status, token: 'new' });
    await until(() => expect(texts()).toEqual([text]));
    await until(() => expect(TestBed.inject(Router).url).toBe('/userlogin'));
    expect([localStorage.length, session.user()]).toEqual([0, undefined]);
  });

  it.each([
    ['user', () => session.clear()],
    ['position', () => session.openPosition({ user: { usr_id: 1 } })],
  ])('leaves the next %s alone, whatever late replies say', async (_, goOn) => {
    const replies = [http.send('GET', 'renewed', 0, { ms }), http.send('GET', 'refused', 0, { ms })];
    goOn();
    session.store('x-access-token', 'next');
    requestOf('renewed').flush({ status: 200 }, { token: 'old' });
    requestOf('refused').flush({}, { status: 403 });
    await Promise.all(replies);
    expect(localStorage.getItem('x-access-token')).toBe('next');
  });

  it.each([
    [
      'rows without gaps',
      200,
      '{"status":200,"data":[null,{"a":[{"b":1},null],"c":[1,null],"d":[null,{},7],"e":[null]},{"f":[[null],null,[{}]]}]}',
      {
        status: 200,
        data: [{ a: [{ b: 1 }], c: [1, null], d: [null, {}, 7], e: [] }, { f: [[], [], [{}]] }],
      },
    ],
    [
      'the reason that a failure brings',
      500,
      '{"message":"Closed today"}',
      { status: 500, message: 'Closed today', isError: true },
    ],
    ['a failure that a page tells of', 500, '<html>', { status: 500, isError: true }],
  ])('reads %s', async (_, status, body, reply) => {
    const read = http.send('GET', 'a', undefined, { ms });
    requestOf('a').flush(body, { status });
    expect(await read).toEqual(reply);
  });

  it.each([
    "ER_DUP_ENTRY: Duplicate entry '7' for key 'nm'",
    "Cannot read properties of undefined (reading 'id')",
    'SequelizeDatabaseError: relation does not exist',
    'connect ECONNREFUSED 10.0.0.7:5432',
    'Internal Server Error',
  ])('takes no reason from the fault of a program: %s', async (message) => {
    const read = http.send('GET', 'a', undefined, { ms });
    requestOf('a').flush({ message }, { status: 500 });
    expect(await read).toEqual({ status: 500, isError: true });
  });

  it('keeps the place of a row that is null where that tells what it is', async () => {
    const read = http.send('GET', 'a', undefined, { ms, inPlace: true });
    requestOf('a').flush('{"status":200,"data":[null,{"b":1}]}');
    expect(await read).toEqual({ status: 200, data: [{}, { b: 1 }] });
  });

  it.each([
    ['a page in place of a reply', 200, '<html>'],
    ['an empty reply', 200, ''],
    ['a gateway that gave up', 504, ''],
  ])('fails with %s, and still renews the session', async (_, status, body) => {
    const read = http.send('GET', 'a', undefined, { ms });
    requestOf('a').flush(body, { status, token: status === 200 ? 'new' : undefined });
    await expect(read).rejects.toThrow();
    expect(localStorage.getItem('x-access-token')).toBe(status === 200 ? 'new' : 'old');
  });
});
