/** What others have stored, years ago or by other means than this app. */

const isFilled = (value: unknown) => value != null && value !== '';

/** Whether a mark is set that is any value but 0: some are 2, `true` or "Y". */
export const isMarked = (mark: unknown) => !/^(0|n|no|false)?$/i.test(String(mark ?? '').trim());

/** A stored value where the server takes a number: the text of one becomes one, anything else goes out as it stood. */
export function asNumber(value: unknown): unknown {
  const isText = typeof value === 'string' && !!value.trim();
  return isText && Number.isFinite(Number(value)) ? Number(value) : value;
}

/**
 * A row whose fields the server calls by either of two names; it is read by the first one:
 *
 *     rows.map((row) => byEitherName(row, { ov_url_tx: 'ap_url_tx' }));
 */
export function byEitherName<Row extends object>(
  row: Row,
  names: Readonly<Partial<Record<keyof Row & string, string>>>,
): Row {
  const its = row as Record<string, unknown>;
  const found = Object.entries(names).flatMap(([name, other]) =>
    !isFilled(its[name]) && isFilled(its[other as string]) ? [[name, its[other as string]]] : [],
  );
  return found.length ? { ...row, ...Object.fromEntries(found) } : row;
}
