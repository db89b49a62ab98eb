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
