import { Injectable, inject } from '@angular/core';
import { announceToScreenReaders } from '../announce';
import { LoadingOverlay } from '../loading-overlay';
import { HttpRequest } from '../device/connection';
import { RequestTracker, formOf } from './request-tracker';
import { Arrival, ArrivalCheck, SentRequest } from './sent-request';
import { Cancelled, rethrowCancelled } from '../cancelled';
import { HTTPService, endsSession } from '../api-service/http.service';
import { Messages } from '../messages';
import {
  FAILURE_TOAST,
  SAVE_TIMEOUT_MS,
  ReplyTexts,
  describeFailure,
  textForStatus,
  addFullStop,
  unsentText,
} from '../api-service/replies';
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
  requiredReplyData?: keyof T | true | ((data?: T | null) => boolean);
  /** If no reply comes, checks whether the request has arrived. Default: the form's own check. */
  arrivalCheck?: ArrivalCheck;
  /** Called if nobody can tell whether the request has arrived. */
  onUnconfirmed?: () => unknown;
  /** What the user should do if the request may have arrived, such as "Look at the list." */
  unconfirmedAdvice?: string;
  onRefused?: () => unknown;

  failed: string;
  /** The message's heading, such as the name of the record. */
  messageHeading?: string;
  /** The error text for a reply without the `requiredReplyData`. Default: the app checks whether it is saved. */
  missingDataText?: string;
  /** Shows a failure in an alert with this heading, instead of a toast. */
  alertHeading?: string;
  /** The toast after a success, such as "Saved". */
  done?: string;
  doneMs?: number;
  /** Whether the toast after a success has a button "Dismiss". */
  hasDismissButton?: boolean;
  /** Whether the server's message replaces the text in `done`. */
  showsServerMessage?: boolean;
}

const NOT_IN_LIST_TEXT = 'Yours was not found in the list. Tap the button again to send it.';
const MAYBE_SAVED_TEXT = 'may be done already. Tap the button again: the app checks, or asks you.';
const NOT_ARRIVED_YET_TEXT = 'It has not arrived so far. Tap the button again: the app checks first.';
/** While a request may have arrived, "It could not be saved" might be wrong. Such texts are left out. */
const FAILURE_CLAIM = 'could not be';
const CHECKING_TEXT = 'Checking with the server…';

/** Milliseconds to wait for the event `online`: browsers report late that the connection is back. */
const ONLINE_EVENT_DELAY_MS = 1000;

/** Starts to watch the connection. The returned function tells whether the phone has been online since then. */
function watchConnection(): () => Promise<boolean> {
  const online = new Promise<boolean>((resolve) => {
    if (navigator.onLine) resolve(true);
    else addEventListener('online', () => resolve(true), { once: true });
  });
  return () =>
    Promise.race([
      online,
      new Promise<boolean>((resolve) => setTimeout(resolve, ONLINE_EVENT_DELAY_MS, false)),
    ]);
}

function hasRequiredData<T>(
  data: T | null | undefined,
  requiredReplyData: NonNullable<SendOptions<T>['requiredReplyData']>,
): boolean {
  if (typeof requiredReplyData === 'function') return requiredReplyData(data);
  return !!(requiredReplyData === true ? data : data?.[requiredReplyData]);
}

/**
 * Sends a request once, and never repeats it automatically. `Records` calls it after deciding what to send.
 *
 * 1. `runOnce()` ignores a second tap.
 * 2. `sendOnce()` stores the request on the phone (`RequestTracker`), sends it, and waits for the reply.
 * 3. If no reply comes, `findOutcome()` checks whether the request has arrived.
 * 4. If it has arrived, `completeSave()` closes the form. If not, the form stays open.
 *
 * See docs/sending.md.
 */
@Injectable({ providedIn: 'root' })
export class Delivery {
  private readonly overlay = inject(LoadingOverlay);
  private readonly http = inject(HTTPService);
  private readonly messages = inject(Messages);
  private readonly session = inject(Session);
  private readonly activeSenders = new WeakSet<object>();
  private readonly trackersWithoutForm = new WeakMap<object, RequestTracker>();

  /** Runs `work`, which saves a form (`sender`). Throws `Cancelled` during another save, or if the form is closed. */
  async runOnce<T>(
    sender: object,
    work: (requestTracker: RequestTracker) => Promise<T | undefined>,
  ): Promise<T | undefined> {
    if (this.activeSenders.has(sender) || formOf(sender)?.isClosed()) throw new Cancelled();
    this.activeSenders.add(sender);
    try {
      return await work(this.trackerOf(sender));
    } finally {
      this.activeSenders.delete(sender);
    }
  }

  /** Call it before a form is sent again: checks whether the last save has arrived. */
  checkArrival<T>(
    earlierRequest: SentRequest,
    { sender, arrivalCheck }: Pick<SendOptions<T>, 'sender' | 'arrivalCheck'>,
  ): Promise<Arrival<T>> {
    const requestTracker = this.trackerOf(sender);
    return this.overlay.waitBeforeSending(
      () => this.runArrivalCheck<T>(earlierRequest, { sender, arrivalCheck }),
      {
        requestTracker,
      },
    );
  }

  /** Sends a request and tells the user how it ended. Returns `{ data }` after a success, otherwise undefined. */
  async sendOnce<T>(rte: string, body: unknown, options: SendOptions<T>) {
    const { sender, requiredReplyData, messageMs = 3000 } = options;
    const method = options.method ?? (body === undefined ? 'GET' : 'POST');
    const requestTracker = this.trackerOf(sender);
    const hasBeenOnline = watchConnection();
    let sent: SentRequest | undefined;
    let stopSignal: AbortSignal | undefined;
    const send = async (signal?: AbortSignal) => {
      stopSignal = signal;
      sent = await requestTracker.storeRequest(rte, body, options);
      const reply = await this.http.send<T>(method, rte, body, {
        timeoutMs: SAVE_TIMEOUT_MS,
        signal,
        changesData: true,
      });
      // If the session ends, `waitFor()` throws, and the `markAsNotSaved()` below isn't reached.
      if (endsSession(reply.status)) requestTracker.markAsNotSaved();
      return reply;
    };
    // Undefined if no reply came, or if the user has stopped waiting.
    const reply = await this.waitFor(send, options).catch(rethrowCancelled);
    if (!sent) return this.reportCancelled(requestTracker);
    const isGood = reply?.status === 200;
    const isConfirmed = !requiredReplyData || hasRequiredData(reply?.data, requiredReplyData);
    const reason = typeof requiredReplyData === 'function' ? undefined : reply?.message;
    const missingDataText = (requiredReplyData === true && reason) || options.missingDataText;
    const isInconclusive = !reply?.status || (isGood && !isConfirmed && !missingDataText);
    // If the phone was offline all the time, the request can't have arrived.
    if (isInconclusive && (reply || (await this.waitFor(hasBeenOnline, options))))
      return this.findOutcome(sent, options, reason, stopSignal?.aborted);
    const serverText = options.showsServerMessage ? reply?.message : undefined;
    if (isGood && isConfirmed) return this.completeSave({ data: reply.data as T }, sent, options, serverText);
    requestTracker.markAsNotSaved();
    const errorText = isGood ? missingDataText : reply ? describeFailure(reply, options) : options.failed;
    const refusal = reply && textForStatus(reply, options);
    // A reason is the text in `missingDataText`, a text from `textsByStatus`, or the server's own message.
    const givesReason =
      (isGood && errorText !== options.failed) ||
      !!refusal ||
      (!!reply?.message && !!errorText?.includes(reply.message));
    // Don't say "It could not be saved" if it may be saved already.
    if (requestTracker.unconfirmedRequest() && !options.isSurelyUnsaved && !givesReason)
      this.reportUnconfirmed(options, { errorText });
    else this.reportFailure(errorText, refusal?.[1] ?? messageMs, options);
    if (reply) options.onRefused?.();
    return undefined;
  }

  private reportCancelled(requestTracker: RequestTracker) {
    requestTracker.markAsNotSaved();
    this.messages.toast(unsentText(requestTracker.unconfirmedRequest()), 4000, { outcome: 'news' });
    return undefined;
  }

  /** Checks whether a request without a clear reply has arrived, and tells the user. */
  private async findOutcome<T>(
    sent: SentRequest,
    options: SendOptions<T>,
    reason?: string,
    hasStoppedWaiting = false,
  ) {
    const { sender, failed, messageMs = 3000 } = options;
    this.trackerOf(sender).markAsUnconfirmed(sent);
    const { existingIds: idsBefore } = sent;
    const arrival = await this.waitFor(() => this.runArrivalCheck<T>(sent, options), {
      ...options,
      overlayText: CHECKING_TEXT,
    });
    if (arrival) return this.completeSave(arrival, sent, options);
    if (arrival === undefined) options.onUnconfirmed?.();
    // If the user answers "No" to "Is this the one you sent?", the check adds that record's id to `existingIds`.
    const hasSaidNo = sent.existingIds !== idsBefore;
    // Store the user's "No", so that they aren't asked about the same record again.
    if (hasSaidNo) this.trackerOf(sender).markAsUnconfirmed(sent);
    if (arrival === undefined || (hasStoppedWaiting && !hasSaidNo))
      this.reportUnconfirmed(options, { arrival });
    else this.reportFailure(hasSaidNo ? NOT_IN_LIST_TEXT : reason || failed, messageMs, options);
    return undefined;
  }

  private reportUnconfirmed<T>(
    options: SendOptions<T>,
    { errorText = options.failed, arrival }: { errorText?: string; arrival?: Arrival },
  ) {
    const { failed, unconfirmedAdvice } = options;
    const reason = addFullStop(
      failed.includes(FAILURE_CLAIM) ? errorText.replace(failed, '').replace(/^[. ]+/, '') : errorText,
    );
    const advice = reason
      ? `But it ${MAYBE_SAVED_TEXT}`
      : `The server has not confirmed it. It ${MAYBE_SAVED_TEXT}`;
    this.reportFailure(
      `${reason} ${unconfirmedAdvice ?? (arrival === false ? NOT_ARRIVED_YET_TEXT : advice)}`.trim(),
      10_000,
      options,
    );
  }

  private reportFailure<T>(
    errorText: string | undefined,
    messageMs: number,
    { sender, alertHeading, messageHeading }: SendOptions<T>,
  ) {
    if (errorText && alertHeading) this.messages.showAlert(alertHeading, errorText, 'OK');
    else
      this.messages.toast(errorText, messageMs, {
        ...FAILURE_TOAST,
        header: messageHeading,
        sentForm: sender,
      });
  }

  private async runArrivalCheck<T>(
    sent: SentRequest,
    { sender, arrivalCheck }: Pick<SendOptions<T>, 'sender' | 'arrivalCheck'>,
  ) {
    return (await (arrivalCheck ?? this.trackerOf(sender).arrivalCheck())?.run(sent)) as Arrival<T>;
  }

  /** Call it once a request has arrived: closes the form and tells the user. */
  completeSave<T>(
    result: { data: T },
    { noticeAfterSave }: SentRequest,
    options: SendOptions<T>,
    serverText?: string,
  ) {
    const {
      sender,
      keepsFormOpen,
      done,
      hasDismissButton,
      messageHeading,
      messageMs = 3000,
      doneMs = messageMs,
    } = options;
    const requestTracker = this.trackerOf(sender);
    const form = formOf(sender);
    if (form && !keepsFormOpen) form.close();
    else requestTracker.forgetRequest();
    const text = serverText || done;
    this.messages.toast(text, doneMs, {
      header: messageHeading,
      hasDismissButton,
      outcome: 'success',
      sentForm: sender,
    });
    // Without a toast, older messages would stay, and screen readers wouldn't say that the form is saved.
    if (!text) this.messages.closeErrorsAbout(sender);
    if (form && !text) {
      this.messages.closeToast();
      announceToScreenReaders('Saved');
    }
    if (noticeAfterSave) this.messages.showAlert('Saved before', noticeAfterSave);
    return result;
  }

  private trackerOf(sender: object): RequestTracker {
    const requestTracker =
      formOf(sender)?.requestTracker ?? this.trackersWithoutForm.get(sender) ?? new RequestTracker();
    this.trackersWithoutForm.set(sender, requestTracker);
    return requestTracker;
  }

  private waitFor<R>(
    work: (signal?: AbortSignal) => Promise<R>,
    { overlay = true, overlayText }: Pick<SendOptions<unknown>, 'overlay' | 'overlayText'>,
  ) {
    return overlay
      ? this.overlay.showDuring(work, { text: overlayText })
      : this.session.cancelIfEnded(work());
  }
}
