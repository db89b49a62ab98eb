import { Injectable } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Connection, Received, HttpRequest } from '@app/providers/device/connection';
import { environment } from '../environments/environment';

/** A request that waits for its reply. */
export interface TestRequest extends HttpRequest {
  signal: AbortSignal;
  /** the body's `data` */
  data: any; // eslint-disable-line @typescript-eslint/no-explicit-any -- whatever a screen sends
  /** Answers it: `{ status: 200, data }`, or a text as it is. */
  flush(reply: object | string, more?: Partial<Received>): void;
  /** Breaks the connection. */
  error(): void;
}

/** The server of all tests: it answers when a test says so. */
@Injectable()
export class TestConnection extends Connection {
  waiting: TestRequest[] = [];

  override send(sending: HttpRequest): Promise<Received> {
    const { signal = new AbortController().signal } = sending;
    return new Promise((resolve, reject) => {
      const over = () => (this.waiting = this.waiting.filter((it) => it !== request));
      const fail = (reason: unknown) => {
        over();
        reject(reason);
      };
      const request: TestRequest = {
        ...sending,
        signal,
        data: (sending.body as { data?: unknown } | undefined)?.data,
        flush: (reply, more) => {
          over();
          resolve({ status: 200, body: typeof reply === 'string' ? reply : JSON.stringify(reply), ...more });
        },
        error: () => fail(new Error('No reply')),
      };
      this.waiting.push(request);
      signal.addEventListener('abort', () => fail(signal.reason));
    });
  }
}

/** All requests that wait for this route. */
export function requestsOf(rte: string | RegExp, method?: string): TestRequest[] {
  const server = TestBed.inject(TestConnection);
  const found = server.waiting.filter((it) => {
    const asked = it.url.replace(`${environment.origin}/apiv1/`, '');
    return (typeof rte === 'string' ? asked === rte : rte.test(asked)) && (!method || it.method === method);
  });
  server.waiting = server.waiting.filter((it) => !found.includes(it));
  return found;
}

/** The one request that waits for this route; `flush({ status: 200, data })` answers it. */
export function requestOf(rte: string, method = 'GET'): TestRequest {
  const waiting = TestBed.inject(TestConnection).waiting.map((it) => `${it.method} ${it.url}`);
  const found = requestsOf(rte, method);
  if (found.length !== 1)
    throw new Error(`${found.length} requests wait for ${method} ${rte}, of these: ${waiting.join(', ')}`);
  return found[0];
}

/** Fails when the server was asked for anything that the test hasn't answered. */
export function expectNoRequests() {
  expect(TestBed.inject(TestConnection).waiting.map((it) => `${it.method} ${it.url}`)).toEqual([]);
}

/** Lets everything that is ready to go on do so. What takes its time is waited for with `until`. */
export function settle(ms = 0): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, ms));
}

/** Tries frame by frame until nothing is thrown any more, however slow the machine and whatever the clock says. */
export async function until<T>(attempt: () => T | Promise<T>): Promise<T> {
  const end = performance.now() + 30_000;
  for (;;) {
    try {
      return await attempt();
    } catch (missing) {
      if (performance.now() > end) throw missing;
      await new Promise(requestAnimationFrame);
    }
  }
}

/** Taps something as soon as the user can see it. */
export function tap(find: () => HTMLElement | null | undefined): Promise<void> {
  return until(() => {
    const found = find();
    expect(found?.checkVisibility()).toBe(true);
    found!.click();
  });
}
