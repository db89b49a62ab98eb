/** Returns a row's searchable texts, such as names and numbers. */
type SearchTextGetter<T> = (row: T) => readonly unknown[];

const INVISIBLE_CHARACTERS = /[\u200b-\u200d]|\u2060/g;

const normalise = (text: unknown) =>
  `${text ?? ''}`.replace(INVISIBLE_CHARACTERS, '').replace(/\s+/g, ' ').toLowerCase();

/** Caches the searchable text of each row. Rows never change once they are shown. */
const cache = new WeakMap<SearchTextGetter<never>, WeakMap<object, string>>();

function searchableText<T extends object>(row: T, textsOf: SearchTextGetter<T>): string {
  const texts = cache.get(textsOf) ?? new WeakMap<object, string>();
  cache.set(textsOf, texts);
  let text = texts.get(row);
  if (text === undefined) texts.set(row, (text = textsOf(row).map(normalise).join('\n')));
  return text;
}

export function searchRows<T extends object>(
  rows: readonly T[],
  search: string | null | undefined,
  textsOf: SearchTextGetter<T>,
): readonly T[] {
  const searchText = normalise(search).trim();
  return searchText ? rows.filter((row) => searchableText(row, textsOf).includes(searchText)) : rows;
}

export interface MatchingGroup<G, R> {
  group: G;
  rows: readonly R[];
}

/** Searches the rows of several groups. If a group's name matches, all its rows do. */
export function searchGroups<G extends object, R extends object>(
  groups: readonly G[],
  rowsOf: (group: G) => readonly R[] | null | undefined,
  search: string | null | undefined,
  { nameKey, textsOf }: { nameKey: keyof G; textsOf: SearchTextGetter<R> },
): MatchingGroup<G, R>[] {
  const searchText = normalise(search).trim();
  return groups.flatMap((group) => {
    const rows = rowsOf(group) ?? [];
    if (normalise(group[nameKey]).includes(searchText)) return { group, rows };
    const matches = searchRows(rows, search, textsOf);
    return matches.length ? { group, rows: matches } : [];
  });
}
