/** What a row shows, as far as somebody looks for it: names, words and numbers, no days. */
type Shows<T> = (row: T) => readonly unknown[];

/** Nobody types them: the app itself puts one behind a stroke, where a line may end. */
const INVISIBLE = /[\u200b-\u200d]|\u2060/g;

/** A text as it is searched: in any letter case, several blanks as one. */
const plain = (text: unknown) => `${text ?? ''}`.replace(INVISIBLE, '').replace(/\s+/g, ' ').toLowerCase();

/** Records don't change once they are shown, so each list reads them only once. */
const read = new WeakMap<Shows<never>, WeakMap<object, string>>();

function textOf<T extends object>(row: T, shows: Shows<T>): string {
  const texts = read.get(shows) ?? new WeakMap<object, string>();
  read.set(shows, texts);
  let text = texts.get(row);
  if (text === undefined) texts.set(row, (text = shows(row).map(plain).join('\n')));
  return text;
}

/** The rows that show the searched text. An empty search keeps all. */
export function matching<T extends object>(
  rows: readonly T[],
  search: string | null | undefined,
  shows: Shows<T>,
): readonly T[] {
  const wanted = plain(search).trim();
  return wanted ? rows.filter((row) => textOf(row, shows).includes(wanted)) : rows;
}

/** A group with those of its rows that are shown. */
export interface Matches<G, R> {
  group: G;
  rows: readonly R[];
}

/** Finds rows in groups. A group that is found by its own name keeps all its rows. */
export function matchingGroups<G extends object, R extends object>(
  groups: readonly G[],
  rowsOf: (group: G) => readonly R[] | null | undefined,
  search: string | null | undefined,
  { name, row }: { name: keyof G; row: Shows<R> },
): Matches<G, R>[] {
  const wanted = plain(search).trim();
  return groups.flatMap((group) => {
    const rows = rowsOf(group) ?? [];
    if (plain(group[name]).includes(wanted)) return { group, rows };
    const found = matching(rows, search, row);
    return found.length ? { group, rows: found } : [];
  });
}
