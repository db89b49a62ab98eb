import { ApiReply } from './session.records';

/** What the user reads if the server refuses a request, or doesn't reply. */
export interface ReplyTexts {
  /** Shown if no reply comes, after an HTTP error, and after a refusal without a reason. Default: no message. */
  failed?: string;
  /** Whether the server's reason for an HTTP error, if there is one, is shown instead of `failed`. */
  saysWhy?: boolean;
  /** Shown if the server refuses without a reason. Default: `failed`. */
  unexplained?: string;
  /** Shown if the server refuses, instead of its own reason. */
  refused?: string;
  /** Whether a refusal shows no message. HTTP errors are still reported. */
  quiet?: boolean;
  /** Texts for refusals that come with data, by status, each with the milliseconds that it is shown. */
  refusals?: Readonly<Record<number, readonly [text: string, ms: number]>>;
  /** The message's heading: names the record, where the user can change several in quick succession. */
  name?: string;
  /** Milliseconds that the message is shown. Default: 3000. */
  ms?: number;
}

const UNKNOWN = /Unknown error$/;
const NOT_FOUND = 'Not found at the server.';

/** Returns the text for an HTTP error. If `failed` ends in "Unknown error", the server's reason replaces that. */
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

/** Identifies a request by its route and body. A value of `null` in the body counts as a missing one. */
export const questionOf = (rte: string, post?: unknown) =>
  JSON.stringify([rte, post], (_, value: unknown) => value ?? undefined);
