import { TestBed } from '@angular/core/testing';
import { sendAs } from '@testing/sending';
import { TestRequest, requestOf, requestsOf, until } from '@testing/server';
import { LoadingOverlay } from '../loading-overlay';
import { Loadable } from '../loadable';
import { Cancelled } from '../cancelled';
import { Api } from './api';
import { Session } from './session';

const toasts = () => [...document.querySelectorAll('ion-toast')].map(({ message }) => message);

describe('Api', () => {
  let api: Api;

  beforeEach(() => {
    api = TestBed.inject(Api);
  });

  it.each([
    ['the reason of a refusal', { status: 500, message: 'Closed today' }, {}, 'Closed today'],
    [
      'a text of its own',
      { status: 500, message: 'E17' },
      { refusedWithoutReason: 'Not there' },
      'Not there',
    ],
    ['a refusal without a reason', { status: 500 }, { failed: 'Failed to load' }, 'Failed to load'],
    ['the failure', null, { failed: 'Failed to load' }, 'Failed to load'],
  ])('tells %s', async (_, reply, options, text) => {
    const data = api.get('a', options);
    const request = requestOf('a');
    if (reply) request.flush(reply);
    else request.error();
    expect(await data).toBeUndefined();
    await until(() => expect(toasts()).toEqual([text]));
  });

  it.each([
    [500, 'Failed to load', 'Failed to load'],
    [500, 'Not loaded: Unknown error', 'Not loaded: E17'],
    [404, 'Failed to load', 'Failed to load. Not found at the server.'],
    [404, undefined, 'Not found at the server.'],
  ])('tells HTTP status %i as a failure, not as a refusal, with "%s"', async (status, failed, text) => {
    const loaded = api.load(new Loadable([]), 'a', { failed, quiet: true });
    requestOf('a').flush({ message: 'E17' }, { status });
    await loaded;
    await until(() => expect(toasts()).toEqual([text]));
  });

  it('looks for something without a word', async () => {
    const rows = api.list('a');
    requestOf('a').flush({}, { status: 404 });
    expect(await rows).toBeUndefined();
    expect(toasts()).toEqual([]);
  });

  it('keeps what was asked last, and loads it again', async () => {
    const list = new Loadable<string[]>([]);
    api.load(list, 'old');
    api.load(list, 'new', { post: { day: 1 } });
    expect(requestsOf('old')).toEqual([]);
    requestOf('new', 'POST').flush({ status: 200, data: ['new'] });
    await until(() => expect([list.state(), list.value()]).toEqual(['ready', ['new']]));
    list.reload!();
    expect(requestOf('new', 'POST').data).toEqual({ day: 1 });
    expect(toasts()).toEqual([]);
  });

  it('shows nothing old under another choice, and renews the same in place', async () => {
    const list = new Loadable<string[]>([]);
    const load = (day: number) => api.load(list, 'a', { post: { day } });
    const first = load(1);
    requestOf('a', 'POST').flush({ status: 200, data: ['Monday'] });
    await first;
    const again = load(1);
    expect(list.value()).toEqual(['Monday']);
    requestOf('a', 'POST').error();
    await again;
    expect(list.value()).toEqual(['Monday']);
    const other = load(2);
    requestOf('a', 'POST').error();
    await other;
    expect([list.state(), list.value()]).toEqual(['failed', []]);
  });

  it.each<[string, data: unknown, value: unknown[], state: string]>([
    ['a text without letters', '', [], 'ready'],
    ['an empty record', {}, [], 'ready'],
    ['a text', 'none', [], 'failed'],
    ['a record', { id: 1 }, [], 'failed'],
    ['rows with gaps', [{ id: 1 }, null], [{ id: 1 }], 'ready'],
  ])('makes a list of %s, or nothing', async (_, data, value, state) => {
    const lists = [new Loadable<object[]>([]), new Loadable<object[]>([])];
    api.load(lists[0], 'a');
    api.load(lists[1], 'b', { convert: (rows: object[] | null) => (rows ?? []).map((it) => it) });
    for (const rte of ['a', 'b']) requestOf(rte).flush({ status: 200, data });
    for (const list of lists) await until(() => expect([list.state(), list.value()]).toEqual([state, value]));
  });

  it('tells a failed load once: in its place, or else in a message', async () => {
    const texts = { failed: 'Failed to load' };
    const list = new Loadable<string[]>([]);
    list.tellers.set([{}]);
    api.load(list, 'a', texts);
    requestOf('a').error();
    await until(() => expect(list.error()).toBe('Failed to load'));
    expect(toasts()).toEqual([]);
    api.load(new Loadable([]), 'b', texts);
    requestOf('b').error();
    await until(() => expect(toasts()).toEqual(['Failed to load']));
  });

  it.each<[string, (api: Api) => Promise<unknown>, (request: TestRequest) => void, method?: string]>([
    ['data', (it) => it.get('a', { failed: 'No' }), (request) => request.flush({ status: 200, data: 1 })],
    ['a value', (it) => it.load(new Loadable([]), 'a', { failed: 'No' }), (request) => request.error()],
    [
      'what is sent',
      () => sendAs('a', {}, { sender: {}, failed: 'No', overlay: false }),
      (request) => request.error(),
      'POST',
    ],
  ])('stops %s that comes after a logout, and says nothing', async (_, begin, end, method = 'GET') => {
    const pending = begin(api);
    const request = await until(() => requestOf('a', method));
    TestBed.inject(Session).clear();
    end(request);
    await expect(pending).rejects.toThrow(Cancelled);
    expect(toasts()).toEqual([]);
  });

  it('waits no longer under the overlay than the session lasts', async () => {
    const pending = [api.get('a', { overlay: true }), sendAs('b', {}, { sender: {}, failed: 'No' })];
    TestBed.inject(Session).clear();
    for (const it of pending) await expect(it).rejects.toThrow(Cancelled);
    expect(TestBed.inject(LoadingOverlay).isShown()).toBe(false);
  });
});
