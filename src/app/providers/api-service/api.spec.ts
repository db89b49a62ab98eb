import { TestBed } from '@angular/core/testing';
import { sendToAnyRoute } from '@testing/sending';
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
    ["the server's reason for a refusal", { status: 500, message: 'Closed today' }, {}, 'Closed today'],
    [
      "the caller's text instead of the server's reason",
      { status: 500, message: 'E17' },
      { refusalText: 'Not there' },
      'Not there',
    ],
    [
      "the caller's text after a refusal without a reason",
      { status: 500 },
      { failed: 'Failed to load' },
      'Failed to load',
    ],
    ["the caller's text after a lost reply", null, { failed: 'Failed to load' }, 'Failed to load'],
  ])('get() shows %s', async (_, reply, options, text) => {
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
  ])('load() shows "$2" on HTTP status $0', async (status, failed, text) => {
    const loaded = api.load(new Loadable([]), 'a', { failed, quiet: true });
    requestOf('a').flush({ message: 'E17' }, { status });
    await loaded;
    await until(() => expect(toasts()).toEqual([text]));
  });

  it('list() shows no message when a background request fails', async () => {
    const rows = api.list('a');
    requestOf('a').flush({}, { status: 404 });
    expect(await rows).toBeUndefined();
    expect(toasts()).toEqual([]);
  });

  it('load() aborts an older request for the same list', async () => {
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

  it('load() removes the old rows when the request differs', async () => {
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
    ['returns an empty list for an empty text', '', [], 'ready'],
    ['returns an empty list for an empty record', {}, [], 'ready'],
    ['fails when the data is a text', 'none', [], 'failed'],
    ['fails when the data is a record', { id: 1 }, [], 'failed'],
    ['removes null rows', [{ id: 1 }, null], [{ id: 1 }], 'ready'],
  ])('load() %s', async (_, data, value, state) => {
    const lists = [new Loadable<object[]>([]), new Loadable<object[]>([])];
    api.load(lists[0], 'a');
    api.load(lists[1], 'b', { convert: (rows: object[] | null) => (rows ?? []).map((it) => it) });
    for (const rte of ['a', 'b']) requestOf(rte).flush({ status: 200, data });
    for (const list of lists) await until(() => expect([list.state(), list.value()]).toEqual([state, value]));
  });

  it('load() shows no toast when the screen shows the error', async () => {
    const texts = { failed: 'Failed to load' };
    const list = new Loadable<string[]>([]);
    list.errorReporters.set([{}]);
    api.load(list, 'a', texts);
    requestOf('a').error();
    await until(() => expect(list.error()).toBe('Failed to load'));
    expect(toasts()).toEqual([]);
    api.load(new Loadable([]), 'b', texts);
    requestOf('b').error();
    await until(() => expect(toasts()).toEqual(['Failed to load']));
  });

  it.each<[string, (api: Api) => Promise<unknown>, (request: TestRequest) => void, method?: string]>([
    ['get()', (it) => it.get('a', { failed: 'No' }), (request) => request.flush({ status: 200, data: 1 })],
    ['load()', (it) => it.load(new Loadable([]), 'a', { failed: 'No' }), (request) => request.error()],
    [
      'a save',
      () => sendToAnyRoute('a', {}, { sender: {}, failed: 'No', overlay: false }),
      (request) => request.error(),
      'POST',
    ],
  ])('cancels %s when the user logs out', async (_, begin, end, method = 'GET') => {
    const pending = begin(api);
    const request = await until(() => requestOf('a', method));
    TestBed.inject(Session).clear();
    end(request);
    await expect(pending).rejects.toThrow(Cancelled);
    expect(toasts()).toEqual([]);
  });

  it('hides the loading overlay when the user logs out', async () => {
    const pending = [api.get('a', { overlay: true }), sendToAnyRoute('b', {}, { sender: {}, failed: 'No' })];
    TestBed.inject(Session).clear();
    for (const it of pending) await expect(it).rejects.toThrow(Cancelled);
    expect(TestBed.inject(LoadingOverlay).isShown()).toBe(false);
  });
});
