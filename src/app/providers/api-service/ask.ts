import { Injectable, WritableSignal, inject, signal } from '@angular/core';
import { Observable, firstValueFrom } from 'rxjs';
import { ApiService } from './api.service';
import { Messages } from './messages';
import { Session } from './session';
import { ApiReply } from './session.records';

export interface AskOptions {
  /** Text when no reply came, or a refusal without a reason. Without one nothing is shown. */
  failed?: string;
  /** Text when the server refused, in place of its own message. An empty text shows nothing. */
  refused?: string;
  /** How long the text stays, in ms. */
  ms?: number;
  /** Whether the text has a "Dismiss" button. */
  dismiss?: boolean;
  /** Whether the app is covered meanwhile; lists that show their own shape leave it off. */
  overlay?: boolean;
  /** A newer request of the same owner makes this one's reply count for nothing. */
  latest?: object;
  /** While a request of the same owner runs, this one isn't sent: a second tap does nothing. */
  once?: object;
}

/** What a screen loads: the value, and how far it is. */
export class Loaded<T> {
  readonly value: WritableSignal<T>;
  readonly state = signal<'loading' | 'failed' | 'ready'>('loading');

  constructor(private readonly initial: T) {
    this.value = signal(initial);
  }

  /** Forgets what was loaded, so that nothing old stands under a new choice. */
  clear() {
    this.value.set(this.initial);
    this.state.set('loading');
  }

  /** Takes what a load brought: null is a reply without data, undefined none. */
  take(data: T | null | undefined) {
    if (data !== undefined) this.value.set(data ?? this.initial);
    this.state.set(data === undefined ? 'failed' : 'ready');
  }
}

/** One server call, from the overlay to the message. Nothing it returns needs a `catch`. */
@Injectable({ providedIn: 'root' })
export class Ask {
  private readonly api = inject(ApiService);
  private readonly messages = inject(Messages);
  private readonly session = inject(Session);
  private readonly newest = new WeakMap<object, number>();
  private readonly running = new WeakSet<object>();
  private covering = 0;

  /** The reply's data; undefined when it was refused, failed or overtaken, and the user has been told. */
  async data<T>(request: Observable<ApiReply<T>>, options: AskOptions = {}): Promise<T | null | undefined> {
    const tell = this.teller(options);
    const reply = await this.reply(request, options);
    if (!reply) return undefined;
    if (reply.status === 200) return reply.data ?? null;
    tell(options.refused ?? (reply.message || options.failed));
    return undefined;
  }

  /** Whether the server carried it out. */
  async done(request: Observable<ApiReply>, options: AskOptions = {}): Promise<boolean> {
    return (await this.data(request, options)) !== undefined;
  }

  /** Loads a value of a screen and tells how far it is. The latest request wins. */
  async load<T>(into: Loaded<T>, request: Observable<ApiReply<T>>, options: AskOptions = {}) {
    into.state.set('loading');
    const reply = this.data(request, { overlay: false, ...options, latest: into });
    const run = this.newest.get(into);
    const data = await reply;
    if (this.newest.get(into) !== run) return undefined;
    into.take(data);
    return data;
  }

  /** The whole reply, whatever its status, for a caller that judges it; undefined when there is none. */
  async reply<T>(
    request: Observable<ApiReply<T>>,
    options: AskOptions = {},
  ): Promise<ApiReply<T> | undefined> {
    const { latest, once, overlay = true } = options;
    if (once && this.running.has(once)) return undefined;
    if (once) this.running.add(once);
    const run = latest && this.number(latest);
    const overtaken = () => latest && this.newest.get(latest) !== run;
    const tell = this.teller(options);
    try {
      const running = firstValueFrom(request);
      const reply = await (overlay ? this.cover(running) : running);
      return overtaken() ? undefined : reply;
    } catch {
      if (!overtaken()) tell(options.failed);
      return undefined;
    } finally {
      if (once) this.running.delete(once);
    }
  }

  /** Covers the app until the work has ended. */
  async cover<T>(work: Promise<T>): Promise<T> {
    if (++this.covering === 1) this.api.showLoading(true);
    try {
      return await work;
    } finally {
      if (--this.covering === 0) this.api.showLoading(false);
    }
  }

  /** Tells the user, unless a login or logout comes in between: the screen that asked is gone then. */
  private teller({ ms = 3000, dismiss }: AskOptions) {
    const { number } = this.session;
    return (text?: string) => {
      if (number === this.session.number) this.messages.toast(text, ms, { dismiss });
    };
  }

  private number(owner: object) {
    const run = (this.newest.get(owner) ?? 0) + 1;
    this.newest.set(owner, run);
    return run;
  }
}
