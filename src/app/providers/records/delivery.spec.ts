import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { sendToAnyRoute } from '@testing/sending';
import { requestOf, requestsOf, settle, tap, until } from '@testing/server';
import { LoadingOverlay } from '../loading-overlay';
import { KeyValueStore } from '../device/key-value-store';
import { DraftForm } from '../forms/draft-form';
import { Arrival } from './sent-request';
import { Cancelled } from '../cancelled';
import { SendOptions } from './delivery';

type Asked = ReturnType<typeof requestOf>;

const toasts = () => [...document.querySelectorAll('ion-toast')].map(({ message }) => message);

describe('sending a request', () => {
  const form = {};
  const send = (options: Partial<SendOptions<{ insertId: number }>> = {}) =>
    sendToAnyRoute<{ insertId: number }>('a', {}, { sender: form, failed: 'Failed to save', ...options });

  it('sends once after a double tap', async () => {
    const taps = Promise.allSettled([send({ done: 'Saved' }), send({ done: 'Saved' })]);
    expect(TestBed.inject(LoadingOverlay).isShown()).toBe(true);
    (await until(() => requestOf('a', 'POST'))).flush({ status: 200, data: { insertId: 7 } });
    expect(await taps).toMatchObject([
      { value: { data: { insertId: 7 } } },
      { reason: expect.any(Cancelled) },
    ]);
    expect(TestBed.inject(LoadingOverlay).isShown()).toBe(false);
    await until(() => expect(toasts()).toEqual(['Saved']));
  });

  it.each([
    ['a refusal without a reason', { status: 500 }, {}],
    [
      'a success without the required data',
      { status: 200 },
      { requiredReplyData: true as const, missingDataText: 'Failed to save' },
    ],
    [
      'a success with a reason instead of data',
      { status: 200, data: null, message: 'Failed to save' },
      { requiredReplyData: true as const, missingDataText: 'Refused' },
    ],
  ])('shows a failure after %s', async (_, reply, options) => {
    const sent = send(options);
    (await until(() => requestOf('a', 'POST'))).flush(reply);
    expect(await sent).toBeUndefined();
    await until(() => expect(toasts()).toEqual(['Failed to save']));
  });

  it.each([
    ["the server's message after a success", { status: 200, message: 'Saved as 12' }, 'Saved as 12'],
    ["the form's own text after a success without a message", { status: 200, message: '' }, 'Saved'],
    ["the server's reason after a refusal", { status: 500, message: 'Too old' }, 'Too old'],
    ["the form's own text after a refusal without a reason", { status: 500 }, 'Refused'],
  ])('shows %s', async (_, reply, text) => {
    const sent = send({ done: 'Saved', showsServerMessage: true, failedWithoutReason: 'Refused' });
    (await until(() => requestOf('a', 'POST'))).flush(reply);
    await sent;
    await until(() => expect(toasts()).toEqual([text]));
  });

  it.each([
    ['the connection breaks', (it: Asked) => it.error()],
    ['the user stops waiting', () => TestBed.inject(LoadingOverlay).stopWaiting()],
    ['the reply is empty', (it: Asked) => it.flush('')],
    ['the reply has no status', (it: Asked) => it.flush({})],
    ['the reply lacks the required data', (it: Asked) => it.flush({ status: 200, message: 'Success' })],
  ])('asks before sending again when %s', async (_, end) => {
    const unsure = vi.fn();
    const first = send({ onUnconfirmed: unsure, requiredReplyData: 'insertId' });
    end(await until(() => requestOf('a', 'POST')));
    expect(await first).toBeUndefined();
    expect(unsure).toHaveBeenCalledOnce();
    await until(() => expect(toasts()[0]).toMatch(/^Failed to save\. But it may be done already\./));

    const second = send();
    await tap(() => document.querySelector<HTMLElement>('ion-alert button:last-child'));
    await until(() => requestOf('a', 'POST')).then((it) => it.flush({ status: 200 }));
    expect(await second).toBeTruthy();
  });

  const breaks = (it: Asked) => it.error();
  const stopsWaiting = () => TestBed.inject(LoadingOverlay).stopWaiting();
  const AGAIN = 'Tap the button again: the app checks';

  it.each<
    [
      string,
      end: (it: Asked) => void,
      Arrival,
      Pick<Partial<SendOptions<unknown>>, 'failed' | 'unconfirmedAdvice'>,
      text: string,
    ]
  >([
    ['"Saved" when the request has arrived', breaks, { data: { insertId: 7 } }, {}, 'Saved'],
    ['a failure when the request has not arrived', breaks, false, {}, 'Failed to save'],
    [
      '"It may be done already" when nobody can tell',
      breaks,
      undefined,
      {},
      `Failed to save. But it may be done already. ${AGAIN}, or asks you.`,
    ],
    [
      'no "It could not be saved" when nobody can tell',
      breaks,
      undefined,
      { failed: 'It could not be saved.' },
      `The server has not confirmed it. It may be done already. ${AGAIN}, or asks you.`,
    ],
    [
      'no "It could not be started: Z.P. High School" when nobody can tell',
      breaks,
      undefined,
      { failed: 'It could not be started: Z.P. High School' },
      `The server has not confirmed it. It may be done already. ${AGAIN}, or asks you.`,
    ],
    [
      '"It has not arrived so far" when the user has stopped waiting',
      stopsWaiting,
      false,
      {},
      `Failed to save. It has not arrived so far. ${AGAIN} first.`,
    ],
    [
      'no "It could not be saved" when the user has stopped waiting',
      stopsWaiting,
      false,
      { failed: 'It could not be saved.' },
      `It has not arrived so far. ${AGAIN} first.`,
    ],
    [
      "the form's own advice when the user has stopped waiting",
      stopsWaiting,
      false,
      { unconfirmedAdvice: 'Look at the list.' },
      'Failed to save. Look at the list.',
    ],
  ])('shows the outcome of a request that got no reply: %s', async (_, end, found, options, text) => {
    const sent = send({ arrivalCheck: { run: async () => found }, done: 'Saved', ...options });
    end(await until(() => requestOf('a', 'POST')));
    expect(await sent).toEqual(found || undefined);
    await until(() => expect(toasts()).toEqual([text]));
  });

  it.each(['before', 'after'])(
    'checks whether the request has arrived when the phone is online again %s the reply is lost',
    async (when) => {
      const online = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
      onTestFinished(() => online.mockRestore());
      const sent = send({ arrivalCheck: { run: async () => ({ data: { insertId: 7 } }) } });
      const request = await until(() => requestOf('a', 'POST'));
      const back = () => dispatchEvent(new Event('online'));
      if (when === 'before') back();
      request.error();
      if (when === 'after') setTimeout(back, 100);
      expect(await sent).toEqual({ data: { insertId: 7 } });
    },
  );

  it.each([
    ['the error text of the form', 500, 'Failed to save', 'Failed to save'],
    [
      'the server\'s reason in place of "Unknown error"',
      500,
      'Error saving: Unknown error',
      'Error saving: Closed today',
    ],
    ["the server's reason when `showsReason` is set", 500, 'Failed to save', 'Closed today', true],
    [
      'that the route is missing on HTTP status 404',
      404,
      'Failed to save',
      'Failed to save. Not found at the server.',
    ],
  ])('after a refused request, shows %s', async (_, status, failed, text, saysWhy?: boolean) => {
    const sent = send({ failed, showsReason: saysWhy });
    (await until(() => requestOf('a', 'POST'))).flush({ message: 'Closed today' }, { status });
    expect(await sent).toBeUndefined();
    await until(() => expect(toasts()).toEqual([text]));
  });

  it("shows the server's reason when a success lacks the required data", async () => {
    const sent = send({ requiredReplyData: 'insertId', arrivalCheck: { run: async () => false } });
    (await until(() => requestOf('a', 'POST'))).flush({ status: 200, data: null, message: 'Closed today' });
    expect(await sent).toBeUndefined();
    await until(() => expect(toasts()).toEqual(['Closed today']));
  });

  it('does not send again when the first request has arrived late', async () => {
    const found: Arrival[] = [false, { data: { insertId: 7 } }];
    const arrivalCheck = { run: async () => found.shift() };
    const first = send({ arrivalCheck });
    (await until(() => requestOf('a', 'POST'))).error();
    expect(await first).toBeUndefined();
    expect(await send({ arrivalCheck })).toEqual({ data: { insertId: 7 } });
    expect(requestsOf('a')).toEqual([]);
  });

  const refuse = () => requestOf('a', 'POST').flush({ status: 500 });
  const FAILED = 'It could not be saved.';
  const MAYBE = `may be done already. ${AGAIN}, or asks you.`;

  it.each<[string, looked: Arrival, () => void, text?: string, isOnline?: boolean]>([
    ['is refused', false, refuse, FAILED],
    [
      'is refused and the first may have arrived',
      undefined,
      refuse,
      `The server has not confirmed it. It ${MAYBE}`,
    ],
    [
      'gets HTTP status 404 and the first may have arrived',
      undefined,
      () => requestOf('a', 'POST').flush({}, { status: 404 }),
      `Not found at the server. But it ${MAYBE}`,
    ],
    [
      'gets no data and the first may have arrived',
      undefined,
      () => requestOf('a', 'POST').flush({ status: 200 }),
      `The server has not confirmed it. It ${MAYBE}`,
    ],
    [
      'is refused with a reason and the first may have arrived',
      undefined,
      () => requestOf('a', 'POST').flush({ status: 400, message: 'Closed today' }),
      'Closed today',
    ],
    ['has no connection', false, () => requestOf('a', 'POST').error(), FAILED, false],
    ['ends the session', false, () => requestOf('a', 'POST').flush('', { status: 403 })],
  ])(
    'checks again whether the first request has arrived when the second one %s',
    async (_, looked, end, text, isOnline = true) => {
      const found: Arrival[] = [undefined, looked, { data: { insertId: 7 } }];
      const arrivalCheck = { run: async () => found.shift() };
      const first = send({ arrivalCheck });
      (await until(() => requestOf('a', 'POST'))).error();
      await first;
      const online = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(isOnline);
      onTestFinished(() => online.mockRestore());
      const texts = { failed: FAILED, requiredReplyData: true as const, missingDataText: FAILED };
      const second = send({ arrivalCheck, ...texts }).catch(() => undefined);
      if (looked === undefined)
        await tap(() => document.querySelector<HTMLElement>('ion-alert button:last-child'));
      await until(end);
      expect(await second).toBeUndefined();
      if (text) await until(() => expect(toasts()).toEqual([text]));
      expect(await send({ arrivalCheck })).toEqual({ data: { insertId: 7 } });
      expect(requestsOf('a')).toEqual([]);
    },
  );

  it('sends again without a question when the first request has not arrived', async () => {
    const arrivalCheck = { run: async () => false as const };
    const first = send({ arrivalCheck });
    (await until(() => requestOf('a', 'POST'))).error();
    await first;
    const second = send({ arrivalCheck });
    await until(() => requestOf('a', 'POST')).then((it) => it.flush({ status: 200 }));
    expect(await second).toBeTruthy();
  });

  it('an older record is not mistaken for the new one when a retry after a refusal gets no reply', async () => {
    const text = signal('');
    const run = vi.fn(async (): Promise<Arrival> => ({ data: null }));
    const draftForm = TestBed.runInInjectionContext(
      () =>
        new DraftForm(() => 'bin', { text }, { arrivalCheck: () => ({ run, existingIds: async () => [1] }) }),
    );
    draftForm.requestTracker.markAsUnconfirmed(await draftForm.requestTracker.storeRequest('a', {}));
    text.set('changed');
    const sendIt = () => sendToAnyRoute('a', {}, { sender: draftForm, failed: 'Failed to save' });
    const refused = sendIt();
    await tap(() => document.querySelector<HTMLElement>('ion-alert button:last-child'));
    await until(() => requestOf('a', 'POST')).then((it) => it.flush({ status: 500 }));
    await refused;
    run.mockResolvedValue(false);
    const lost = sendIt();
    await until(() => requestOf('a', 'POST')).then((it) => it.error());
    await lost;
    expect(run).toHaveBeenLastCalledWith(expect.objectContaining({ existingIds: [1] }));
  });

  it('shows the loading overlay while the phone stores the request', async () => {
    const text = signal('');
    const draftForm = TestBed.runInInjectionContext(() => new DraftForm(() => 'bin', { text }));
    const noting = vi
      .spyOn(TestBed.inject(KeyValueStore), 'set')
      .mockReturnValue(new Promise(() => undefined));
    sendToAnyRoute('a', {}, { sender: draftForm, failed: 'Failed to save' });
    await until(() => expect(noting).toHaveBeenCalled());
    expect(TestBed.inject(LoadingOverlay).isShown()).toBe(true);
  });

  it('sends nothing when the user stops waiting for the check whether the first try has arrived', async () => {
    const arrivalCheck = { run: () => new Promise<Arrival>(() => undefined) };
    const first = send({ arrivalCheck });
    (await until(() => requestOf('a', 'POST'))).error();
    await until(() => expect(TestBed.inject(LoadingOverlay).isShown()).toBe(true));
    await settle();
    TestBed.inject(LoadingOverlay).stopWaiting();
    await first;
    const second = send({ arrivalCheck });
    TestBed.inject(LoadingOverlay).stopWaiting();
    await expect(second).rejects.toBeInstanceOf(Cancelled);
    await until(() => expect(toasts()).toEqual([expect.stringMatching(/^Not sent again/)]));
    expect(requestsOf('a')).toEqual([]);
  });
});
