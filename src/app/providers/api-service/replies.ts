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
  refusedWithoutReason?: string;
  /** Hides refusals from the user. HTTP errors, such as status 500, are still shown. */
  quiet?: boolean;
  /**
   * Texts for refusals that come with data, by status: `{ 700: ['Not found', 8000] }` shows "Not found".
   * After a save, it stays for 8000 ms. When data is loaded, `ms` sets the time instead.
   */
  textsByStatus?: Readonly<Record<number, readonly [text: string, ms: number]>>;
  /** Milliseconds that the message is shown. Default: 3000. */
  ms?: number;
}

const UNKNOWN = /Unknown error$/;
const NOT_FOUND = 'Not found at the server.';

/** Returns the text for an HTTP error. The server's reason replaces the words "Unknown error" in `failed`. */
export const failureOf = ({ status, message }: ApiReply, { failed, showsReason }: ReplyTexts) => {
  const text = message ? failed?.replace(showsReason ? /.*/ : UNKNOWN, () => message) : failed;
  return status === 404 ? `${sentence(text)} ${NOT_FOUND}`.trim() : text;
};

export const refusalOf = ({ status, data }: ApiReply, { textsByStatus }: ReplyTexts) =>
  data ? textsByStatus?.[status] : undefined;

/** Returns what to tell the user: the server's reason, or one of `texts`. */
export const reasonOf = (reply: ApiReply, texts: ReplyTexts) => {
  const { message, isError } = reply;
  const { failed, failedWithoutReason = failed, quiet } = texts;
  const { refusedWithoutReason = quiet ? undefined : message || failedWithoutReason } = texts;
  return isError ? failureOf(reply, texts) : (refusalOf(reply, texts)?.[0] ?? refusedWithoutReason);
};

export const FAILED = { dismiss: true, outcome: 'failure' } as const;

/** Milliseconds to wait for the reply to a save. Photos take long on a weak network. */
export const SEND_MS = 180_000;

/** Adds a full stop if the text has none. */
export const sentence = (text = '') => text.replace(/[^.!?]$/, '$&.');

/** Whether a reply has no data: the server then sends `null`, `''` or `{}`. */
export const isNothing = (data: unknown) =>
  data == null ||
  data === '' ||
  (Object.getPrototypeOf(data) === Object.prototype && !Object.keys(data).length);

/** Returns a text that identifies a request by its route and body. */
export const requestKeyOf = (rte: string, post?: unknown) =>
  JSON.stringify([rte, post], (_, value: unknown) => value ?? undefined);
