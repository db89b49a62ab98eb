import { TestBed } from '@angular/core/testing';
import { requestOf, settle, until } from '../../../testing/server';
import { ApiService } from './api.service';
import { Ask, Loaded } from './ask';
import { Session } from './session';

describe('Ask', () => {
  const toasts = () => [...document.querySelectorAll('ion-toast')].map(({ message }) => message);
  let api: ApiService;
  let ask: Ask;

  beforeEach(() => {
    api = TestBed.inject(ApiService);
    ask = TestBed.inject(Ask);
  });

  it('gives the data of a good reply and covers the app meanwhile', async () => {
    const data = ask.data(api.get<number[]>('a'));
    expect(api.getLoadingCtrl()()).toBe(true);
    requestOf('a').flush({ status: 200, data: [1] });
    expect(await data).toEqual([1]);
    expect(api.getLoadingCtrl()()).toBe(false);
  });

  it('covers the app until the last of several requests is back', async () => {
    const both = [ask.data(api.get('a')), ask.data(api.get('b'))];
    requestOf('a').flush({ status: 200 });
    await both[0];
    expect(api.getLoadingCtrl()()).toBe(true);
    requestOf('b').error(new ProgressEvent('error'));
    await both[1];
    expect(api.getLoadingCtrl()()).toBe(false);
  });

  it.each([
    ['the reason of a refusal', { status: 500, message: 'Closed today' }, {}, 'Closed today'],
    ['a text of its own', { status: 500, message: 'E17' }, { refused: 'Not saved' }, 'Not saved'],
    ['a refusal without a reason', { status: 500 }, { failed: 'Failed to save' }, 'Failed to save'],
    ['the failure', null, { failed: 'Failed to save' }, 'Failed to save'],
  ])('tells %s', async (_, reply, options, text) => {
    const done = ask.done(api.post('a', {}), options);
    const request = requestOf('a', 'POST');
    if (reply) request.flush(reply);
    else request.error(new ProgressEvent('error'));
    expect(await done).toBe(false);
    await until(() => expect(toasts()).toEqual([text]));
  });

  it('keeps what was asked last, whichever reply comes first', async () => {
    const list = new Loaded<string[]>([]);
    const loads = [ask.load(list, api.get<string[]>('old')), ask.load(list, api.get<string[]>('new'))];
    requestOf('new').flush({ status: 200, data: ['new'] });
    requestOf('old').flush({ status: 500, message: 'Too late' });
    await Promise.all(loads);
    await settle();
    expect(list.value()).toEqual(['new']);
    expect(list.state()).toBe('ready');
    expect(toasts()).toEqual([]);
  });

  it('says nothing of what was asked before a logout', async () => {
    const done = ask.done(api.post('a', {}), { failed: 'Failed to save' });
    TestBed.inject(Session).clear();
    requestOf('a', 'POST').error(new ProgressEvent('error'));
    expect(await done).toBe(false);
    await settle();
    expect(toasts()).toEqual([]);
  });

  it('sends a form once, however often it is tapped', async () => {
    const form = {};
    const taps = [ask.done(api.post('a', {}), { once: form }), ask.done(api.post('a', {}), { once: form })];
    requestOf('a', 'POST').flush({ status: 200 });
    expect(await Promise.all(taps)).toEqual([true, false]);
  });
});
