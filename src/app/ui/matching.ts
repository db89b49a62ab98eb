/** What a row shows, as far as somebody looks for it: names, words and numbers, no days. */
type Shows<T> = (row: T) => readonly unknown[];

/** Records don't change once they are shown, so each list reads them only once. */
const read = new WeakMap<Shows<never>, WeakMap<object, string>>();

function textOf<T extends object>(row: T, shows: Shows<T>): string {
  const texts = read.get(shows) ?? new WeakMap<object, string>();
  read.set(shows, texts);
  let text = texts.get(row);
  if (text === undefined) texts.set(row, (text = shows(row).join('\n').toLowerCase()));
  return text;
}

/** The rows that show the searched text, in any letter case. An empty search keeps all. */
export function matching<T extends object>(
  rows: readonly T[],
  search: string | null | undefined,
  shows: Shows<T>,
): readonly T[] {
  const wanted = search?.trim().toLowerCase();
  return wanted ? rows.filter((row) => textOf(row, shows).includes(wanted)) : rows;
}

/** A group with those of its rows that are shown. */
export interface Matches<G, R> {
  group: G;
  rows: readonly R[];
}

/** Finds rows in groups. A group that is found by its own name alone keeps all its rows. */
export function matchingGroups<G extends object, R extends object>(
  groups: readonly G[],
  rowsOf: (group: G) => readonly R[] | null | undefined,
  search: string | null | undefined,
  { name, row }: { name: keyof G; row: Shows<R> },
): Matches<G, R>[] {
  const all = groups.map((group) => ({ group, rows: rowsOf(group) ?? [] }));
  if (!search?.trim()) return all;
  return all.flatMap(({ group, rows }) => {
    const found = matching(rows, search, row);
    if (found.length) return { group, rows: found };
    return matching([group], search, () => [group[name]]).length ? { group, rows } : [];
  });
}
