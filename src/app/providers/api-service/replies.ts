import { ApiReply } from './session.records';

/** What the user is told when the server refuses, or doesn't reply. */
export interface ReplyTexts {
  /** The text when no reply came, or a refusal without a reason. Without this text nothing is shown. */
  failed?: string;
  /** Whether the server's reason takes the place of that text, where an HTTP error brings one. */
  saysWhy?: boolean;
  /** The text for a refusal without a reason, if not the same. */
  unexplained?: string;
  /** The text for a refusal, in place of the server's own reason. */
  refused?: string;
  /** Whether a refusal isn't told at all. */
  quiet?: boolean;
  /** The texts for certain refusals that come with data, by their status, and how long each stays. */
  refusals?: Readonly<Record<number, readonly [text: string, ms: number]>>;
  /** What the text is about, above it: where several records can be changed one after the other. */
  name?: string;
  /** How long the text stays, in ms. */
  ms?: number;
}

const UNKNOWN = /Unknown error$/;
const NOT_FOUND = 'Not found at the server.';

/** What is said of an HTTP error. A text that ends in "Unknown error" says the server's reason there, if it gave one. */
export const failureOf = ({ status, message }: ApiReply, { failed, saysWhy }: ReplyTexts) => {
  const text = message ? failed?.replace(saysWhy ? /.*/ : UNKNOWN, () => message) : failed;
  return status === 404 ? `${sentence(text)} ${NOT_FOUND}`.trim() : text;
};

export const refusalOf = ({ status, data }: ApiReply, { refusals }: ReplyTexts) =>
  data ? refusals?.[status] : undefined;

/** Why the server has refused, in its own words unless ours hold. */
export const reasonOf = (reply: ApiReply, texts: ReplyTexts) => {
  const { message, isError } = reply;
  const { failed, unexplained = failed, quiet } = texts;
  const { refused = quiet ? undefined : message || unexplained } = texts;
  return isError ? failureOf(reply, texts) : (refusalOf(reply, texts)?.[0] ?? refused);
};

export const FAILED = { dismiss: true, outcome: 'failure' } as const;

/** A request may carry photos over a weak network. */
export const SEND_MS = 180_000;

/** With its full stop, so that another one can follow. */
export const sentence = (text = '') => text.replace(/[^.!?]$/, '$&.');

/** The server has several ways to say that there is nothing. */
export const isNothing = (data: unknown) =>
  data == null ||
  data === '' ||
  (Object.getPrototypeOf(data) === Object.prototype && !Object.keys(data).length);

/** Tells one question from the next. A null in it asks for nothing more than a missing value. */
export const questionOf = (rte: string, post?: unknown) =>
  JSON.stringify([rte, post], (_, value: unknown) => value ?? undefined);
