import { Injectable, inject } from '@angular/core';
import { announce } from '../announce';
import { Cover } from '../cover';
import { HttpRequest } from '../device/connection';
import { Unconfirmed, formOf } from './unconfirmed';
import { Found, Finder, Sent, unsentText } from './sent';
import { Stopped, unlessStopped } from '../stopped';
import { HTTPService, endsSession } from '../api-service/http.service';
import { Messages } from '../messages';
import {
  FAILED,
  SEND_MS,
  ReplyTexts,
  questionOf,
  reasonOf,
  refusalOf,
  sentence,
} from '../api-service/replies';
import { Session } from '../api-service/session';
import { Twins } from '../api-service/twins';

export interface SendOptions<T> extends ReplyTexts {
  /** GET without a body, where the route says it all, and POST with one, unless told otherwise. */
  method?: HttpRequest['method'];
  /**
   * What is sent: the form, or whatever stands for it. While that is on its way, a second tap does nothing. A form that
   * has arrived is closed: it is neither sent again nor kept.
   */
  from: object;
  /** Whether more of the form is to be sent: it stays open. */
  more?: boolean;
  /** For a change: what it makes of the record's values. */
  to?: Sent['to'];
  left?: Sent['left'];
  besides?: Sent['besides'];
  /** Whether a look has just shown that: an earlier try has not arrived, or said something else. */
  isStillToDo?: boolean;
  /** Whether the app is covered until then, and what stands there. */
  cover?: boolean;
  doing?: string;

  /**
   * What the data of a success must hold: without it nothing is known to have arrived. `true` for any data: a message
   * alone is a refusal then. Where a function judges, the message counts for nothing.
   */
  needs?: keyof T | true | ((data?: T | null) => boolean);
  /** How to find out whether it has arrived when no reply came; an `Entry` has its own. */
  finder?: Finder;
  /** What to load again when nobody can tell whether it has arrived. */
  unsure?: () => unknown;
  /** What the user can do then to find out. */
  unsureText?: string;
  /** What follows when the server has refused it. */
  denied?: () => unknown;

  /** A text of our own says that something "could not be" done: without a reply it is left out. */
  failed: string;
  /** The text when a success lacks what it `needs`, if that is a refusal. */
  missing?: string;
  /** The heading of an alert that says why it failed, and stays until it was read. */
  alert?: string;
  /** The text after a success, and how long that stays, if not as long as others. */
  done?: string;
  doneMs?: number;
  /** Whether it has a button "Dismiss". */
  dismiss?: boolean;
  /** Whether the server's own text goes before that. */
  inServerWords?: boolean;
}

const NOT_THERE = 'Yours was not found in the list. Tap the button again to send it.';
const UNSURE = 'may be done already. Tap the button again: the app checks, or asks you.';
/** Whoever has stopped waiting may have left it on its way. */
const NOT_YET = 'It has not arrived so far. Tap the button again: the app checks first.';
/** So this app's own texts say that something has failed. Without a reply that isn't known. */
const CLAIM = 'could not be';
const CHECKING = 'Checking with the server…';

/** A browser says so late that the connection is back. */
const BACK_MS = 1000;

/** Without a connection nothing goes out, unless that comes back meanwhile, be it for a moment. */
function whetherOut(): () => Promise<boolean> {
  const online = new Promise<boolean>((is) => {
    if (navigator.onLine) is(true);
    else addEventListener('online', () => is(true), { once: true });
  });
  return () => Promise.race([online, new Promise<boolean>((end) => setTimeout(end, BACK_MS, false))]);
}

/** Whether the data of a reply holds what a success must have. */
function holds<T>(data: T | null | undefined, needs: NonNullable<SendOptions<T>['needs']>): boolean {
  if (typeof needs === 'function') return needs(data);
  return !!(needs === true ? data : data?.[needs]);
}

/** Sends something once, and finds out whether it has arrived when no reply comes. */
@Injectable({ providedIn: 'root' })
export class Delivery {
  private readonly covering = inject(Cover);
  private readonly http = inject(HTTPService);
  private readonly messages = inject(Messages);
  private readonly session = inject(Session);
  private readonly twins = inject(Twins);
  private readonly sending = new WeakSet<object>();
  /** For what isn't sent from an `Entry`. */
  private readonly withoutForm = new WeakMap<object, Unconfirmed>();

  /** A second tap means what is under way already: it ends here, and the first one goes on. */
  async once<T>(
    from: object,
    work: (unconfirmed: Unconfirmed) => Promise<T | undefined>,
  ): Promise<T | undefined> {
    if (this.sending.has(from) || formOf(from)?.closed()) throw new Stopped();
    this.sending.add(from);
    try {
      return await work(this.unconfirmedOf(from));
    } finally {
      this.sending.delete(from);
    }
  }

  /** Whether an earlier try has arrived. */
  find<T>(earlier: Sent, { from, finder }: Pick<SendOptions<T>, 'from' | 'finder'>): Promise<Found<T>> {
    const unconfirmed = this.unconfirmedOf(from);
    return this.covering.beforeSending(() => this.askFinder<T>(earlier, { from, finder }), { unconfirmed });
  }

  async sendOnce<T>(rte: string, body: unknown, options: SendOptions<T>) {
    const { from, needs, ms = 3000 } = options;
    const method = options.method ?? (body === undefined ? 'GET' : 'POST');
    const unconfirmed = this.unconfirmedOf(from);
    const isOut = whetherOut();
    let sent: Sent | undefined;
    let waiting: AbortSignal | undefined;
    const send = async (signal?: AbortSignal) => {
      waiting = signal;
      sent = await unconfirmed.noteSent(rte, body, options);
      const reply = await this.http.send<T>(method, rte, body, { ms: SEND_MS, signal, once: true });
      // What waits for the reply ends with the session, which took nothing.
      if (endsSession(reply.status)) unconfirmed.notTaken();
      return reply;
    };
    const reply = await this.wait(send, options).catch(unlessStopped);
    // The user has stopped waiting before anything went out.
    if (!sent) return this.takeBack(unconfirmed);
    const isGood = reply?.status === 200;
    const isConfirmed = !needs || holds(reply?.data, needs);
    const reason = typeof needs === 'function' ? undefined : reply?.message;
    const missing = (needs === true && reason) || options.missing;
    const saysNothing = !reply?.status || (isGood && !isConfirmed && !missing);
    if (saysNothing && (reply || (await this.wait(isOut, options))))
      return this.findOutcome(sent, options, reason, waiting?.aborted);
    const said = options.inServerWords ? reply?.message : undefined;
    if (isGood && isConfirmed) return this.succeed({ data: reply.data as T }, sent, options, said);
    unconfirmed.notTaken();
    const why = isGood ? missing : reply ? reasonOf(reply, options) : options.failed;
    const refusal = reply && refusalOf(reply, options);
    const isReason =
      (isGood && why !== options.failed) || !!refusal || (!!reply?.message && !!why?.includes(reply.message));
    // An earlier try may have arrived: our own texts would deny that.
    if (unconfirmed.doubt() && !options.isStillToDo && !isReason) this.tellUnsure(options, { why });
    else this.tellFailure(why, refusal?.[1] ?? ms, options);
    if (reply) options.denied?.();
    return undefined;
  }

  private takeBack(unconfirmed: Unconfirmed) {
    unconfirmed.notTaken();
    this.messages.toast(unsentText(unconfirmed.doubt()), 4000, { outcome: 'news' });
    return undefined;
  }

  /** No reply came, or one that tells too little: whether it has arrived, only a look can tell. */
  private async findOutcome<T>(
    sent: Sent,
    options: SendOptions<T>,
    reason?: string,
    hasStoppedWaiting = false,
  ) {
    const { from, failed, ms = 3000 } = options;
    this.unconfirmedOf(from).unanswered(sent);
    const { before } = sent;
    const found = await this.wait(() => this.askFinder<T>(sent, options), { ...options, doing: CHECKING });
    if (found) return this.succeed(found, sent, options);
    if (found === undefined) options.unsure?.();
    const hasRuledOut = sent.before !== before;
    if (hasRuledOut) this.unconfirmedOf(from).unanswered(sent);
    if (found === undefined || (hasStoppedWaiting && !hasRuledOut)) this.tellUnsure(options, { found });
    else this.tellFailure(hasRuledOut ? NOT_THERE : reason || failed, ms, options);
    return undefined;
  }

  /** Says what is true where it may have arrived, or may still. */
  private tellUnsure<T>(
    options: SendOptions<T>,
    { why = options.failed, found }: { why?: string; found?: Found },
  ) {
    const { failed, unsureText } = options;
    const said = sentence(failed.includes(CLAIM) ? why.replace(failed, '').replace(/^[. ]+/, '') : why);
    const usual = said ? `But it ${UNSURE}` : `The server has not confirmed it. It ${UNSURE}`;
    this.tellFailure(`${said} ${unsureText ?? (found === false ? NOT_YET : usual)}`.trim(), 10_000, options);
  }

  private tellFailure<T>(why: string | undefined, ms: number, { from, alert, name }: SendOptions<T>) {
    if (why && alert) this.messages.tell(alert, why, 'OK');
    else this.messages.toast(why, ms, { ...FAILED, header: name, sent: from });
  }

  private async askFinder<T>(sent: Sent, { from, finder }: Pick<SendOptions<T>, 'from' | 'finder'>) {
    return (await (finder ?? this.unconfirmedOf(from).finder())?.find(sent)) as Found<T>;
  }

  succeed<T>(found: { data: T }, { photos, another, besides }: Sent, options: SendOptions<T>, said?: string) {
    const { from, more, done, dismiss, name, ms = 3000, doneMs = ms } = options;
    const unconfirmed = this.unconfirmedOf(from);
    const list = unconfirmed.finder()?.list?.();
    if (list && photos.length && !another) this.twins.note(questionOf(...list), photos);
    const form = formOf(from);
    if (form && !more) form.close();
    else unconfirmed.forget();
    const text = said || done;
    this.messages.toast(text, doneMs, { header: name, dismiss, outcome: 'success', sent: from });
    if (!text) this.messages.succeeded(from);
    if (form && !text) {
      this.messages.clear();
      announce('Saved');
    }
    if (besides) this.messages.tell('Saved before', besides);
    return found;
  }

  private unconfirmedOf(from: object): Unconfirmed {
    const unconfirmed = formOf(from)?.unconfirmed ?? this.withoutForm.get(from) ?? new Unconfirmed();
    this.withoutForm.set(from, unconfirmed);
    return unconfirmed;
  }

  private wait<R>(
    work: (signal?: AbortSignal) => Promise<R>,
    { cover = true, doing }: { cover?: boolean; doing?: string },
  ) {
    return cover ? this.covering.over(work, { says: doing }) : this.session.within(work());
  }
}
