/** A function that returns the texts of a row in which users search: names, words and numbers, but no dates. */
type TextsOf<T> = (row: T) => readonly unknown[];

/** Invisible characters, which nobody types into a search. The app adds one after a slash to allow a line break. */
const INVISIBLE = /[\u200b-\u200d]|\u2060/g;

/** Normalises a text for searching: lower case, single spaces, no invisible characters. */
const normalised = (text: unknown) =>
  `${text ?? ''}`.replace(INVISIBLE, '').replace(/\s+/g, ' ').toLowerCase();

/** Caches the searchable text of each row, because rows don't change once they are shown. */
const cache = new WeakMap<TextsOf<never>, WeakMap<object, string>>();

function searchableText<T extends object>(row: T, textsOf: TextsOf<T>): string {
  const texts = cache.get(textsOf) ?? new WeakMap<object, string>();
  cache.set(textsOf, texts);
  let text = texts.get(row);
  if (text === undefined) texts.set(row, (text = textsOf(row).map(normalised).join('\n')));
  return text;
}

/** Returns the rows that contain the searched text. If the search is empty, returns all rows. */
export function matching<T extends object>(
  rows: readonly T[],
  search: string | null | undefined,
  textsOf: TextsOf<T>,
): readonly T[] {
  const wanted = normalised(search).trim();
  return wanted ? rows.filter((row) => searchableText(row, textsOf).includes(wanted)) : rows;
}

/** A group, such as a category of tickets, with those of its rows that match the search. */
export interface Matches<G, R> {
  group: G;
  rows: readonly R[];
}

/**
 * Searches the rows of several groups. If the name of a group matches, all its rows stay. Groups without any match are
 * left out.
 */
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
