import { ApiReply } from './session.records';

/** What the user reads if a request is refused or fails. */
export interface ReplyTexts {
  /** Shown after a failed request, and after a refusal without a reason. */
  failed?: string;
  /** Whether to show the server's reason after an HTTP error, instead of `failed`. */
  showsReason?: boolean;
  /** Shown if the server refuses without a reason. Default: `failed`. */
  failedWithoutReason?: string;
  /** Shown if the server refuses. Default: the server's reason. */
  refusalText?: string;
  /** Hides refusals from the user. HTTP errors, such as status 500, are still shown. */
  quiet?: boolean;
  /**
   * Texts for refusals that come with data, by status: `{ 700: ['Not found', 8000] }` shows "Not found".
   * After a save, it stays for 8000 ms. When data is loaded, `messageMs` sets the time instead.
   */
  textsByStatus?: Readonly<Record<number, readonly [text: string, ms: number]>>;
  /** Milliseconds that the message is shown. Default: 3000. */
  messageMs?: number;
}

const UNKNOWN_ERROR = /Unknown error$/;
const NOT_FOUND_TEXT = 'Not found at the server.';

/** Returns the text for an HTTP error. The server's reason replaces the words "Unknown error" in `failed`. */
export const describeHttpError = ({ status, message }: ApiReply, { failed, showsReason }: ReplyTexts) => {
  const text = message ? failed?.replace(showsReason ? /.*/ : UNKNOWN_ERROR, () => message) : failed;
  return status === 404 ? `${addFullStop(text)} ${NOT_FOUND_TEXT}`.trim() : text;
};

export const textForStatus = ({ status, data }: ApiReply, { textsByStatus }: ReplyTexts) =>
  data ? textsByStatus?.[status] : undefined;

/** Returns what to tell the user: the server's reason, or one of `texts`. */
export const describeFailure = (reply: ApiReply, texts: ReplyTexts) => {
  const { message, isError } = reply;
  const { failed, failedWithoutReason = failed, quiet } = texts;
  const { refusalText = quiet ? undefined : message || failedWithoutReason } = texts;
  return isError ? describeHttpError(reply, texts) : (textForStatus(reply, texts)?.[0] ?? refusalText);
};

export const FAILURE_TOAST = { hasDismissButton: true, outcome: 'failure' } as const;

/** Milliseconds to wait for the reply to a save. Photos take long on a weak network. */
export const SAVE_TIMEOUT_MS = 180_000;

/** Adds a full stop if the text has none. */
export const addFullStop = (text = '') => text.replace(/[^.!?]$/, '$&.');

/** Whether a reply has no data: the server then sends `null`, `''` or `{}`. */
export const isNothing = (data: unknown) =>
  data == null ||
  data === '' ||
  (Object.getPrototypeOf(data) === Object.prototype && !Object.keys(data).length);

/** Returns a text that identifies a request by its route and body. */
export const requestKeyOf = (rte: string, post?: unknown) =>
  JSON.stringify([rte, post], (_, value: unknown) => value ?? undefined);

/** Shown if a form wasn't sent. `earlierTry`: an earlier request that got no reply, if there is one. */
export const unsentText = (earlierTry: unknown) =>
  earlierTry ? 'Not sent again. An earlier try may have arrived.' : 'Nothing was sent.';

/** Shown if a form wasn't sent because the record couldn't be read again. */
export const failedRereadText = (earlierTry: unknown, hasInput: boolean) =>
  earlierTry
    ? 'Not sent again: the server did not answer. An earlier try may have arrived. Try again later.'
    : `Not sent: the server did not answer. ${hasInput ? 'What you entered is still here. ' : ''}Try again.`;
