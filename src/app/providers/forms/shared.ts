import { namesAny } from '../same';
import { Together, Values, isSent, part } from './changes';
import type { Found, Look, Sent } from './sent';

/** A record that colleagues change, too: as the user sees it, and as the server has it by now. */
// eslint-disable-next-line @typescript-eslint/no-explicit-any -- a form needs to know only its values
export interface Shared<Row = any> {
  /** undefined until it is loaded */
  seen: () => Row | undefined;
  /**
   * null when it is gone, undefined when nobody can tell. `sent` went out before without a reply, if something did: that
   * may tell what to look for.
   */
  read: (sent?: Sent) => Promise<Row | null | undefined>;
  /** Why this can't be done to it any more. */
  may: (now: Row) => string | undefined;
  /** What is changed here, and what speaks against it. What the server takes but doesn't show isn't among it. */
  values: (row: Row) => Values;
  /** Those that make sense only together. */
  together?: Together;
  /** Such values in words. */
  words: (keys: readonly string[], values: Values) => string;
}

/**
 * What stands there by now of what was sent, by its keys, and whether something is missing. All of it arrives at once: a
 * photo that can't be told from a colleague's is theirs if something else is missing.
 */
export function arrivedOf(its: Values, { to, photos }: Pick<Sent, 'to' | 'photos'>) {
  const shown = Object.entries(to ?? {}).filter(([key]) => key in its);
  const found = shown.map(([key, value]) => [key, isSent(its[key], value, photos)] as const);
  const isMissing = found.some(([, is]) => is === false);
  return { isMissing, there: found.flatMap(([key, is]) => ((is ?? !isMissing) ? key : [])) };
}

/** Whether what was sent stands there by now; undefined where the server shows only a part of it. */
export function stands({ values }: Pick<Shared, 'values'>, now: unknown, sent: Sent): boolean | undefined {
  const { to } = sent;
  if (!to || now === null) return !to && now === null;
  const { isMissing, there } = arrivedOf(values(now), sent);
  // No other record has these photos: with them all has arrived.
  const isOwn = namesAny(part(to, there), sent.photos);
  return !isMissing && (isOwn || (there.length > 0 && there.length === Object.keys(to).length) || undefined);
}

/** Finds out whether a change has arrived by reading the record. */
export const lookAt = (of: Shared): Look => ({
  find: async (sent) => {
    const now: unknown = await of.read(sent);
    const isThere = now === undefined ? undefined : stands(of, now, sent);
    return isThere ? { data: undefined } : (isThere as Found);
  },
});
