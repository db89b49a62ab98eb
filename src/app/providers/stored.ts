// Helpers for values that were stored years ago, or not by this app: their format may be unusual.

const isFilled = (value: unknown) => value != null && value !== '';

/** Whether a flag is set. For old records, in which a flag isn't only 0 or 1, but may also be 2, `true` or "Y". */
export const isMarked = (mark: unknown) => !/^(0|n|no|false)?$/i.test(String(mark ?? '').trim());

/**
 * For sending a stored value as a number: turns "7.20" into 7.2. Anything else, such as "7,2", is returned unchanged.
 */
export function asNumber(value: unknown): unknown {
  const isText = typeof value === 'string' && !!value.trim();
  return isText && Number.isFinite(Number(value)) ? Number(value) : value;
}

/**
 * For rows in which the server uses either of two names for the same field. If only the second one is filled, copies
 * its value to the first:
 *
 *     rows.map((row) => byEitherName(row, { ov_url_tx: 'ap_url_tx' }));
 */
export function byEitherName<Row extends object>(
  row: Row,
  names: Readonly<Partial<Record<keyof Row & string, string>>>,
): Row {
  const values = row as Record<string, unknown>;
  const copied = Object.entries(names).flatMap(([name, other]) =>
    !isFilled(values[name]) && isFilled(values[other as string]) ? [[name, values[other as string]]] : [],
  );
  return copied.length ? { ...row, ...Object.fromEntries(copied) } : row;
}
