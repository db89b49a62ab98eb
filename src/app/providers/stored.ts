// Helpers for values in unusual formats, which were stored years ago or by other apps.

const isFilled = (value: unknown) => value != null && value !== '';

/** Whether a flag is set. In old records, a set flag isn't always 1: it may also be 2, `true` or "Y". */
export const isMarked = (mark: unknown) => !/^(0|n|no|false)?$/i.test(String(mark ?? '').trim());

/**
 * For sending a stored value as a number: turns "7.20" into 7.2. Anything else, such as "7,2", is returned unchanged.
 */
export function asNumber(value: unknown): unknown {
  const isText = typeof value === 'string' && !!value.trim();
  return isText && Number.isFinite(Number(value)) ? Number(value) : value;
}

/**
 * The server has two names for some fields, and fills either of them. If the first is empty, this copies the value from
 * the second:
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
