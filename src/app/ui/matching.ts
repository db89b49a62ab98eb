/** Returns a row's searchable texts, such as names and numbers. */
type TextsOf<T> = (row: T) => readonly unknown[];

const INVISIBLE = /[\u200b-\u200d]|\u2060/g;

const normalised = (text: unknown) =>
  `${text ?? ''}`.replace(INVISIBLE, '').replace(/\s+/g, ' ').toLowerCase();

/** Caches the searchable text of each row. Rows never change once they are shown. */
const cache = new WeakMap<TextsOf<never>, WeakMap<object, string>>();

function searchableText<T extends object>(row: T, textsOf: TextsOf<T>): string {
  const texts = cache.get(textsOf) ?? new WeakMap<object, string>();
  cache.set(textsOf, texts);
  let text = texts.get(row);
  if (text === undefined) texts.set(row, (text = textsOf(row).map(normalised).join('\n')));
  return text;
}

export function matching<T extends object>(
  rows: readonly T[],
  search: string | null | undefined,
  textsOf: TextsOf<T>,
): readonly T[] {
  const wanted = normalised(search).trim();
  return wanted ? rows.filter((row) => searchableText(row, textsOf).includes(wanted)) : rows;
}

export interface Matches<G, R> {
  group: G;
  rows: readonly R[];
}

/** Searches the rows of several groups. If a group's name matches, all its rows do. */
export function matchingGroups<G extends object, R extends object>(
  groups: readonly G[],
  rowsOf: (group: G) => readonly R[] | null | undefined,
  search: string | null | undefined,
  { name, row }: { name: keyof G; row: TextsOf<R> },
): Matches<G, R>[] {
  const wanted = normalised(search).trim();
  return groups.flatMap((group) => {
    const rows = rowsOf(group) ?? [];
    if (normalised(group[name]).includes(wanted)) return { group, rows };
    const found = matching(rows, search, row);
    return found.length ? { group, rows: found } : [];
  });
}
