import { Connection } from './connection';

describe('Connection', () => {
  const url = new URL('/apiv1/roads', location.href).href;
  const request = { method: 'GET', url, headers: {}, timeoutMs: 30_000 } as const;
  const wait = (ms: number) => vi.advanceTimersByTimeAsync(ms);
  const mockFetch = (implementation: typeof fetch) => {
    const fetchMock = vi.spyOn(window, 'fetch').mockImplementation(implementation);
    onTestFinished(() => fetchMock.mockRestore());
  };

  it.each([
    ['succeeds', 29_000, 'many'],
    ['fails', 30_000, 'No reply after 30 s'],
  ])(
    'send() %s with a timeout of 30 s when a part of the reply arrives every %i ms',
    async (_, pause, outcome) => {
      vi.useFakeTimers();
      const { readable, writable } = new TransformStream<Uint8Array, Uint8Array>();
      const server = writable.getWriter();
      mockFetch(async (_, init) => {
        init!.signal!.addEventListener('abort', () => server.abort(init!.signal!.reason));
        return new Response(readable);
      });
      const reply = new Connection().send(request).then(
        ({ body }) => body,
        ({ message }) => message,
      );
      for (const piece of 'many') {
        await wait(pause);
        server.write(new TextEncoder().encode(piece)).catch(() => undefined);
        // Wait in real time until the stream has delivered the piece.
        await new Promise(requestAnimationFrame);
      }
      server.close().catch(() => undefined);
      expect(await reply).toBe(outcome);
    },
  );

  it('send() waits longer than the timeout when the request is large', async () => {
    vi.useFakeTimers();
    mockFetch(async (_, { signal } = {}) => {
      await new Promise((resolve) => setTimeout(resolve, 200_000));
      signal!.throwIfAborted();
      return new Response('saved');
    });
    const body = { image: 'A'.repeat(10_000_000) };
    const reply = new Connection().send({ ...request, method: 'POST', body, timeoutMs: 180_000 });
    await wait(200_000);
    expect((await reply).body).toBe('saved');
  });

  it('send() sets no timeout for reads in the phone app', async () => {
    vi.useFakeTimers();
    mockFetch(() => new Promise((resolve) => setTimeout(() => resolve(new Response('many')), 100_000)));
    const reply = Object.assign(new Connection(), { isNative: true }).send(request);
    await wait(100_000);
    expect((await reply).body).toBe('many');
  });

  it('send() returns the reply to an identical large request that is still running in the phone app', async () => {
    let sent = 0;
    let arrive = (): void => undefined;
    const arrived = new Promise<void>((resolve) => (arrive = resolve));
    mockFetch(async () => {
      sent++;
      await arrived;
      return new Response('saved');
    });
    const phone = Object.assign(new Connection(), { isNative: true });
    const save = (signal?: AbortSignal) =>
      phone.send({
        ...request,
        method: 'POST',
        body: { image: 'A'.repeat(200_000) },
        changesData: true,
        signal,
      });
    const stop = new AbortController();
    const first = save(stop.signal).catch(() => 'stopped');
    stop.abort();
    expect(await first).toBe('stopped');
    const second = save();
    arrive();
    expect((await second).body).toBe('saved');
    expect(sent).toBe(1);
    await save();
    expect(sent).toBe(2);
  });

  it("send() keeps replies out of the browser's cache", async () => {
    const isCached = (url: string) =>
      fetch(url, { cache: 'only-if-cached', mode: 'same-origin' }).then(Boolean, () => false);
    const [own, other] = ['own', 'other'].map((it) => `${location.origin}/?${it}=${Math.random()}`);
    await new Connection().send({ ...request, url: own });
    await fetch(other).then((it) => it.text());
    expect([await isCached(own), await isCached(other)]).toEqual([false, true]);
  });
});
