import { Injectable, inject } from '@angular/core';
import { announce } from '../announce';
import { LoadingOverlay } from '../loading-overlay';
import { HttpRequest } from '../device/connection';
import { Unconfirmed, formOf } from './unconfirmed';
import { Arrival, ArrivalCheck, SentRequest, unsentText } from './sent-request';
import { Cancelled, rethrowCancelled } from '../cancelled';
import { HTTPService, endsSession } from '../api-service/http.service';
import { Messages } from '../messages';
import { FAILED, SEND_MS, ReplyTexts, reasonOf, refusalOf, sentence } from '../api-service/replies';
import { Session } from '../api-service/session';

export interface SendOptions<T> extends ReplyTexts {
  /** Default: POST with a body, GET without. */
  method?: HttpRequest['method'];
  /** The form to send; without a form, an object such as `this`. A second tap with the same object is ignored. */
  sender: object;
  /** Whether the form stays open, because it sends another request after this one. */
  keepsFormOpen?: boolean;
  /** The changed values of an existing record. Null if the request deletes it; `{}` if it adds a record. */
  changedValues?: SentRequest['changedValues'];
  /** Values that earlier saves have stored, although no reply came. They don't count as a colleague's. */
  valuesOfEarlierTries?: SentRequest['valuesOfEarlierTries'];
  /** Shown after the save, if an earlier one has stored something that the form no longer has. */
  noticeAfterSave?: SentRequest['noticeAfterSave'];
  /** If an earlier save got no reply: whether it can't have stored these values. If it can, errors say so. */
  isSurelyUnsaved?: boolean;
  /** Whether a loading overlay covers the app until the reply comes. Default: true. */
  overlay?: boolean;
  /** The text on the loading overlay, such as "Checking with the server…". */
  overlayText?: string;

  /**
   * What the reply must contain: a key such as `'insertId'`, any data (`true`), or data that the function accepts. If
   * that is missing, the app checks whether the request has arrived. With `true`, a message without data is a refusal.
   */
  expectedReply?: keyof T | true | ((data?: T | null) => boolean);
  /** If no reply comes, checks whether the request has arrived. Default: the form's own check. */
  arrivalCheck?: ArrivalCheck;
  /** Called if nobody can tell whether the request has arrived. */
  onUnconfirmed?: () => unknown;
  /** What the user should do if the request may have arrived, such as "Look at the list." */
  unconfirmedAdvice?: string;
  onRefused?: () => unknown;

  failed: string;
  /** The message's heading, such as the name of the record. */
  name?: string;
  /** The error text for a reply without the data in `needs`. Default: the app checks whether it is saved. */
  noReplyData?: string;
  /** Shows a failure in an alert with this heading, instead of a toast. */
  alertHeading?: string;
  /** The toast after a success, such as "Saved". */
  done?: string;
  doneMs?: number;
  /** Whether the toast after a success has a button "Dismiss". */
  dismiss?: boolean;
  /** Whether the server's message replaces the text in `done`. */
  showsServerMessage?: boolean;
}

const NOT_THERE = 'Yours was not found in the list. Tap the button again to send it.';
const UNSURE = 'may be done already. Tap the button again: the app checks, or asks you.';
const NOT_YET = 'It has not arrived so far. Tap the button again: the app checks first.';
/** While a request may have arrived, "It could not be saved" might be wrong. Such texts are left out. */
const CLAIM = 'could not be';
const CHECKING = 'Checking with the server…';

/** Milliseconds to wait for the event `online`: browsers report late that the connection is back. */
const BACK_MS = 1000;

/** Starts to watch the connection. The returned function tells whether the phone has been online since then. */
function watchConnection(): () => Promise<boolean> {
  const online = new Promise<boolean>((resolve) => {
    if (navigator.onLine) resolve(true);
    else addEventListener('online', () => resolve(true), { once: true });
  });
  return () => Promise.race([online, new Promise<boolean>((resolve) => setTimeout(resolve, BACK_MS, false))]);
}

function holds<T>(data: T | null | undefined, needs: NonNullable<SendOptions<T>['expectedReply']>): boolean {
  if (typeof needs === 'function') return needs(data);
  return !!(needs === true ? data : data?.[needs]);
}

/**
 * Sends a request once, and never repeats it automatically. `Records` calls it after deciding what to send.
 *
 * 1. `once()` ignores a second tap.
 * 2. `sendOnce()` stores the request on the phone (`Unconfirmed`), sends it, and waits for the reply.
 * 3. If no reply comes, `findOutcome()` checks whether the request has arrived.
 * 4. If it has arrived, `succeed()` closes the form. If not, the form stays open.
 *
 * See docs/sending.md.
 */
@Injectable({ providedIn: 'root' })
export class Delivery {
  private readonly overlay = inject(LoadingOverlay);
  private readonly http = inject(HTTPService);
  private readonly messages = inject(Messages);
  private readonly session = inject(Session);
  private readonly sending = new WeakSet<object>();
  private readonly withoutForm = new WeakMap<object, Unconfirmed>();

  /** Runs `work`, which saves a form (`from`). Throws `Cancelled` if the form is already being saved, or is closed. */
  async once<T>(
    from: object,
    work: (unconfirmed: Unconfirmed) => Promise<T | undefined>,
  ): Promise<T | undefined> {
    if (this.sending.has(from) || formOf(from)?.closed()) throw new Cancelled();
    this.sending.add(from);
    try {
      return await work(this.unconfirmedOf(from));
    } finally {
      this.sending.delete(from);
    }
  }

  /** Call it before a form is sent again: checks whether the last save has arrived. */
  checkArrival<T>(
    earlier: SentRequest,
    { sender, arrivalCheck }: Pick<SendOptions<T>, 'sender' | 'arrivalCheck'>,
  ): Promise<Arrival<T>> {
    const unconfirmed = this.unconfirmedOf(sender);
    return this.overlay.beforeSending(() => this.runArrivalCheck<T>(earlier, { sender, arrivalCheck }), {
      unconfirmed,
    });
  }

  /** Sends a request and tells the user how it ended. Returns `{ data }` after a success, otherwise undefined. */
  async sendOnce<T>(rte: string, body: unknown, options: SendOptions<T>) {
    const { sender, expectedReply, ms = 3000 } = options;
    const method = options.method ?? (body === undefined ? 'GET' : 'POST');
    const unconfirmed = this.unconfirmedOf(sender);
    const hasBeenOnline = watchConnection();
    let sent: SentRequest | undefined;
    let stopSignal: AbortSignal | undefined;
    const send = async (signal?: AbortSignal) => {
      stopSignal = signal;
      sent = await unconfirmed.noteSent(rte, body, options);
      const reply = await this.http.send<T>(method, rte, body, { ms: SEND_MS, signal, once: true });
      // If the session ends, `wait()` throws, and the `notTaken()` below isn't reached.
      if (endsSession(reply.status)) unconfirmed.notTaken();
      return reply;
    };
    // Undefined if no reply came, or if the user has stopped waiting.
    const reply = await this.wait(send, options).catch(rethrowCancelled);
    if (!sent) return this.cancelUnsent(unconfirmed);
    const isGood = reply?.status === 200;
    const isConfirmed = !expectedReply || holds(reply?.data, expectedReply);
    const reason = typeof expectedReply === 'function' ? undefined : reply?.message;
    const missing = (expectedReply === true && reason) || options.noReplyData;
    const isInconclusive = !reply?.status || (isGood && !isConfirmed && !missing);
    // If the phone was offline all the time, the request can't have arrived.
    if (isInconclusive && (reply || (await this.wait(hasBeenOnline, options))))
      return this.findOutcome(sent, options, reason, stopSignal?.aborted);
    const serverText = options.showsServerMessage ? reply?.message : undefined;
    if (isGood && isConfirmed) return this.succeed({ data: reply.data as T }, sent, options, serverText);
    unconfirmed.notTaken();
    const why = isGood ? missing : reply ? reasonOf(reply, options) : options.failed;
    const refusal = reply && refusalOf(reply, options);
    // A reason is the text in `missing`, a text from `refusals`, or the server's own message.
    const givesReason =
      (isGood && why !== options.failed) || !!refusal || (!!reply?.message && !!why?.includes(reply.message));
    // Don't say "It could not be saved" if it may be saved already.
    if (unconfirmed.request() && !options.isSurelyUnsaved && !givesReason)
      this.tellUnconfirmed(options, { why });
    else this.tellFailure(why, refusal?.[1] ?? ms, options);
    if (reply) options.onRefused?.();
    return undefined;
  }

  private cancelUnsent(unconfirmed: Unconfirmed) {
    unconfirmed.notTaken();
    this.messages.toast(unsentText(unconfirmed.request()), 4000, { outcome: 'news' });
    return undefined;
  }

  /** Checks whether a request without a clear reply has arrived, and tells the user. */
  private async findOutcome<T>(
    sent: SentRequest,
    options: SendOptions<T>,
    reason?: string,
    hasStoppedWaiting = false,
  ) {
    const { sender, failed, ms = 3000 } = options;
    this.unconfirmedOf(sender).unanswered(sent);
    const { existingIds: idsBefore } = sent;
    const found = await this.wait(() => this.runArrivalCheck<T>(sent, options), {
      ...options,
      overlayText: CHECKING,
    });
    if (found) return this.succeed(found, sent, options);
    if (found === undefined) options.onUnconfirmed?.();
    // If the user answers "No" to "Is this the one you sent?", the check adds that record's id to `before`.
    const hasSaidNo = sent.existingIds !== idsBefore;
    // Store the user's "No", so that they aren't asked about the same record again.
    if (hasSaidNo) this.unconfirmedOf(sender).unanswered(sent);
    if (found === undefined || (hasStoppedWaiting && !hasSaidNo)) this.tellUnconfirmed(options, { found });
    else this.tellFailure(hasSaidNo ? NOT_THERE : reason || failed, ms, options);
    return undefined;
  }

  private tellUnconfirmed<T>(
    options: SendOptions<T>,
    { why = options.failed, found }: { why?: string; found?: Arrival },
  ) {
    const { failed, unconfirmedAdvice } = options;
    const reason = sentence(failed.includes(CLAIM) ? why.replace(failed, '').replace(/^[. ]+/, '') : why);
    const advice = reason ? `But it ${UNSURE}` : `The server has not confirmed it. It ${UNSURE}`;
    this.tellFailure(
      `${reason} ${unconfirmedAdvice ?? (found === false ? NOT_YET : advice)}`.trim(),
      10_000,
      options,
    );
  }

  private tellFailure<T>(
    why: string | undefined,
    ms: number,
    { sender, alertHeading, name }: SendOptions<T>,
  ) {
    if (why && alertHeading) this.messages.tell(alertHeading, why, 'OK');
    else this.messages.toast(why, ms, { ...FAILED, header: name, sent: sender });
  }

  private async runArrivalCheck<T>(
    sent: SentRequest,
    { sender, arrivalCheck }: Pick<SendOptions<T>, 'sender' | 'arrivalCheck'>,
  ) {
    return (await (arrivalCheck ?? this.unconfirmedOf(sender).arrivalCheck())?.run(sent)) as Arrival<T>;
  }

  /** Call it once a request has arrived: closes the form and tells the user. */
  succeed<T>(
    found: { data: T },
    { noticeAfterSave }: SentRequest,
    options: SendOptions<T>,
    serverText?: string,
  ) {
    const { sender, keepsFormOpen, done, dismiss, name, ms = 3000, doneMs = ms } = options;
    const unconfirmed = this.unconfirmedOf(sender);
    const form = formOf(sender);
    if (form && !keepsFormOpen) form.close();
    else unconfirmed.forget();
    const text = serverText || done;
    this.messages.toast(text, doneMs, { header: name, dismiss, outcome: 'success', sent: sender });
    // Without a toast, older messages would stay, and screen readers wouldn't say that the form is saved.
    if (!text) this.messages.succeeded(sender);
    if (form && !text) {
      this.messages.clear();
      announce('Saved');
    }
    if (noticeAfterSave) this.messages.tell('Saved before', noticeAfterSave);
    return found;
  }

  private unconfirmedOf(from: object): Unconfirmed {
    const unconfirmed = formOf(from)?.unconfirmed ?? this.withoutForm.get(from) ?? new Unconfirmed();
    this.withoutForm.set(from, unconfirmed);
    return unconfirmed;
  }

  private wait<R>(
    work: (signal?: AbortSignal) => Promise<R>,
    { overlay = true, overlayText }: Pick<SendOptions<unknown>, 'overlay' | 'overlayText'>,
  ) {
    return overlay ? this.overlay.showDuring(work, { text: overlayText }) : this.session.within(work());
  }
}
