import { Connection } from './connection';

describe('Connection', () => {
  const url = new URL('/apiv1/roads', location.href).href;
  const request = { method: 'GET', url, headers: {}, ms: 30_000 } as const;
  const wait = (ms: number) => vi.advanceTimersByTimeAsync(ms);
  const mockFetch = (implementation: typeof fetch) => {
    const fetchMock = vi.spyOn(window, 'fetch').mockImplementation(implementation);
    onTestFinished(() => fetchMock.mockRestore());
  };

  it.each([
    ['waits for a long reply as long as it comes in', 29_000, 'many'],
    ['gives up a reply that has stopped coming in', 30_000, 'No reply after 30 s'],
  ])('%s', async (_, pause, outcome) => {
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
  });

  it('gives large photos the time that they need to go out', async () => {
    vi.useFakeTimers();
    mockFetch(async (_, { signal } = {}) => {
      await new Promise((resolve) => setTimeout(resolve, 200_000));
      signal!.throwIfAborted();
      return new Response('saved');
    });
    const body = { image: 'A'.repeat(10_000_000) };
    const reply = new Connection().send({ ...request, method: 'POST', body, ms: 180_000 });
    await wait(200_000);
    expect((await reply).body).toBe('saved');
  });

  it('leaves it to a phone to give up what it reads: the page hears nothing before all is there', async () => {
    vi.useFakeTimers();
    mockFetch(() => new Promise((resolve) => setTimeout(() => resolve(new Response('many')), 100_000)));
    const reply = Object.assign(new Connection(), { native: true }).send(request);
    await wait(100_000);
    expect((await reply).body).toBe('many');
  });

  it('sends photos from a phone once, though the user stops waiting and saves again', async () => {
    let sent = 0;
    let arrive = (): void => undefined;
    const arrived = new Promise<void>((resolve) => (arrive = resolve));
    mockFetch(async () => {
      sent++;
      await arrived;
      return new Response('saved');
    });
    const phone = Object.assign(new Connection(), { native: true });
    const save = (signal?: AbortSignal) =>
      phone.send({ ...request, method: 'POST', body: { image: 'A'.repeat(200_000) }, once: true, signal });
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

  it('leaves nothing in the browser, which keeps what is asked for otherwise', async () => {
    const isCached = (url: string) =>
      fetch(url, { cache: 'only-if-cached', mode: 'same-origin' }).then(Boolean, () => false);
    const [own, other] = ['own', 'other'].map((it) => `${location.origin}/?${it}=${Math.random()}`);
    await new Connection().send({ ...request, url: own });
    await fetch(other).then((it) => it.text());
    expect([await isCached(own), await isCached(other)]).toEqual([false, true]);
  });
});
