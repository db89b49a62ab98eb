import { Injectable } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Connection, HttpReply, HttpRequest } from '@app/providers/device/connection';
import { environment } from '../environments/environment';

/** A request that waits for a reply from the test. */
export interface TestRequest extends HttpRequest {
  signal: AbortSignal;
  /** `data` in the request's body */
  data: any; // eslint-disable-line @typescript-eslint/no-explicit-any -- whatever a screen sends
  /** Replies with an object, such as `{ status: 200, data }`, or with a text. */
  flush(reply: object | string, overrides?: Partial<HttpReply>): void;
  /** Breaks the connection, so that no reply comes. */
  error(): void;
}

/** Replaces the server in unit tests. A request waits until the test replies to it. */
@Injectable()
export class TestConnection extends Connection {
  waitingRequests: TestRequest[] = [];

  override send(sending: HttpRequest): Promise<HttpReply> {
    const { signal = new AbortController().signal } = sending;
    return new Promise((resolve, reject) => {
      const remove = () => (this.waitingRequests = this.waitingRequests.filter((it) => it !== request));
      const fail = (reason: unknown) => {
        remove();
        reject(reason);
      };
      const request: TestRequest = {
        ...sending,
        signal,
        data: (sending.body as { data?: unknown } | undefined)?.data,
        flush: (reply, overrides) => {
          remove();
          resolve({
            status: 200,
            body: typeof reply === 'string' ? reply : JSON.stringify(reply),
            ...overrides,
          });
        },
        error: () => fail(new Error('No reply')),
      };
      this.waitingRequests.push(request);
      signal.addEventListener('abort', () => fail(signal.reason));
    });
  }
}

/** Takes all waiting requests to a route, so that the test can reply to them. */
export function requestsOf(rte: string | RegExp, method?: string): TestRequest[] {
  const server = TestBed.inject(TestConnection);
  const found = server.waitingRequests.filter((it) => {
    const route = it.url.replace(`${environment.origin}/apiv1/`, '');
    return (typeof rte === 'string' ? route === rte : rte.test(route)) && (!method || it.method === method);
  });
  server.waitingRequests = server.waitingRequests.filter((it) => !found.includes(it));
  return found;
}

/** Takes the only waiting request to a route. Reply with `flush({ status: 200, data })`. */
export function requestOf(rte: string, method = 'GET'): TestRequest {
  const waiting = TestBed.inject(TestConnection).waitingRequests.map((it) => `${it.method} ${it.url}`);
  const found = requestsOf(rte, method);
  if (found.length !== 1)
    throw new Error(`${found.length} requests wait for ${method} ${rte}, of these: ${waiting.join(', ')}`);
  return found[0];
}

/** Fails if there are requests that the test hasn't taken. */
export function expectNoRequests() {
  expect(TestBed.inject(TestConnection).waitingRequests.map((it) => `${it.method} ${it.url}`)).toEqual([]);
}

/** Waits for pending promises and due timers. For anything longer, use `until()`. */
export function settle(ms = 0): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, ms));
}

/** Calls `attempt` in each frame until it doesn't throw, for 30 s at most. */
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

/** Taps an element as soon as it is visible. */
export function tap(find: () => HTMLElement | null | undefined): Promise<void> {
  return until(() => {
    const found = find();
    expect(found?.checkVisibility()).toBe(true);
    found!.click();
  });
}

/** Taps a button of the question on the screen. */
export function tapAlertButton(text: string): Promise<void> {
  const buttons = () => [...document.querySelectorAll<HTMLElement>('ion-alert button')];
  return tap(() => buttons().find((it) => it.textContent.trim() === text));
}

/** Fills in a field, as the user's keyboard does. */
export function typeInto(field: HTMLElement & { value: string }, text: string) {
  field.value = text;
  field.dispatchEvent(new Event('input'));
}
