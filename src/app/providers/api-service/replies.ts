import { ApiReply } from './session.records';

/** What the user reads if the server refuses a request, or doesn't reply. */
export interface ReplyTexts {
  /** Shown if no reply comes, after an HTTP error, and after a refusal without a reason. Default: no message. */
  failed?: string;
  /** Whether the server's reason for an HTTP error replaces the text in `failed`. */
  saysWhy?: boolean;
  /** Shown if the server refuses without a reason. Default: `failed`. */
  unexplained?: string;
  /** Shown if the server refuses, whatever reason it gives. */
  refused?: string;
  /** If true, the user isn't told that the server has refused the request. HTTP errors are still reported. */
  quiet?: boolean;
  /**
   * Messages for certain refusals, by the reply's status. Example: `{ 700: ['Not found', 8000] }` shows "Not found" for
   * 8 s. They only apply to replies with data.
   */
  refusals?: Readonly<Record<number, readonly [text: string, ms: number]>>;
  /** The message's heading: the record's name. For lists in which users change several records in quick succession. */
  name?: string;
  /** Milliseconds that the message is shown. Default: 3000. */
  ms?: number;
}

const UNKNOWN = /Unknown error$/;
const NOT_FOUND = 'Not found at the server.';

/** Returns the text for an HTTP error: `failed`, with the server's reason in place of the words "Unknown error". */
export const failureOf = ({ status, message }: ApiReply, { failed, saysWhy }: ReplyTexts) => {
  const text = message ? failed?.replace(saysWhy ? /.*/ : UNKNOWN, () => message) : failed;
  return status === 404 ? `${sentence(text)} ${NOT_FOUND}`.trim() : text;
};

export const refusalOf = ({ status, data }: ApiReply, { refusals }: ReplyTexts) =>
  data ? refusals?.[status] : undefined;

/** Returns the text for a refusal or an HTTP error: the server's own reason, or one of `texts`. */
export const reasonOf = (reply: ApiReply, texts: ReplyTexts) => {
  const { message, isError } = reply;
  const { failed, unexplained = failed, quiet } = texts;
  const { refused = quiet ? undefined : message || unexplained } = texts;
  return isError ? failureOf(reply, texts) : (refusalOf(reply, texts)?.[0] ?? refused);
};

export const FAILED = { dismiss: true, outcome: 'failure' } as const;

/** Milliseconds to wait for the reply when something is sent. Photos take long on a weak network. */
export const SEND_MS = 180_000;

/** Adds a full stop if it is missing, so that another sentence can follow. */
export const sentence = (text = '') => text.replace(/[^.!?]$/, '$&.');

/** Whether a reply has no data. The server sends `null`, an empty text or an empty record then. */
export const isNothing = (data: unknown) =>
  data == null ||
  data === '' ||
  (Object.getPrototypeOf(data) === Object.prototype && !Object.keys(data).length);

/** Returns a text that identifies a request by its route and body. In the body, `null` counts as a missing value. */
export const questionOf = (rte: string, post?: unknown) =>
  JSON.stringify([rte, post], (_, value: unknown) => value ?? undefined);
