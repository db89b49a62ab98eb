/** Records don't change once they are shown, so each is read only once. */
const texts = new WeakMap<object, string>();

function textOf(value: unknown): string {
  if (value == null || typeof value === 'boolean') return '';
  if (typeof value !== 'object') return String(value).toLowerCase();
  let text = texts.get(value);
  if (text === undefined) texts.set(value, (text = Object.values(value).map(textOf).join('\n')));
  return text;
}

/**
 * The rows that hold the searched text in any of their texts and numbers, nested rows included, in any
 * letter case. An empty search keeps all.
 */
export function matching<T extends object>(
  rows: readonly T[],
  search: string | null | undefined,
): readonly T[] {
  const wanted = search?.trim().toLowerCase();
  return wanted ? rows.filter((row) => textOf(row).includes(wanted)) : rows;
}

/** A group with those of its rows that are shown. */
export interface Matches<G, R> {
  group: G;
  rows: readonly R[];
}

/** The same for rows in groups. A group that is found by its own texts alone keeps all its rows. */
export function matchingGroups<G extends object, R extends object>(
  groups: readonly G[],
  rowsOf: (group: G) => readonly R[] | undefined,
  search: string | null | undefined,
): Matches<G, R>[] {
  const all = groups.map((group) => ({ group, rows: rowsOf(group) ?? [] }));
  if (!search?.trim()) return all;
  return all.flatMap(({ group, rows }) => {
    const found = matching(rows, search);
    if (found.length) return { group, rows: found };
    const own = Object.values(group).filter((value) => typeof value !== 'object');
    return matching([own], search).length ? { group, rows } : [];
  });
}
