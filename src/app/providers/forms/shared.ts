import { Together, Values, isSent } from './changes';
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

/** Whether what was sent stands there by now; undefined where the server shows only a part of it. */
export function stands(
  { values }: Pick<Shared, 'values'>,
  now: unknown,
  { to, photos }: Sent,
): boolean | undefined {
  if (!to || now === null) return !to && now === null;
  const [its, keys] = [values(now), Object.keys(to)];
  const shown = keys.filter((key) => key in its);
  return (
    shown.every((key) => isSent(its[key], to[key], photos)) && (shown.length === keys.length || undefined)
  );
}

/** Finds out whether a change has arrived by reading the record. */
export const lookAt = (of: Shared): Look => ({
  find: async (sent) => {
    const now: unknown = await of.read(sent);
    const isThere = now === undefined ? undefined : stands(of, now, sent);
    return isThere ? { data: undefined } : (isThere as Found);
  },
});
