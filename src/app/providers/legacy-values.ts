// Helpers for values in unusual formats, stored years ago or by other apps.

const isFilled = (value: unknown) => value != null && value !== '';

/** Whether a flag is set. In old records, it may also be 2, `true` or "Y". */
export const isLegacyFlagSet = (flag: unknown) => !/^(0|n|no|false)?$/i.test(String(flag ?? '').trim());

/** Turns "7.20" into 7.2, for sending. Returns anything else unchanged, such as "7,2". */
export function toNumberIfPossible(value: unknown): unknown {
  const isText = typeof value === 'string' && !!value.trim();
  return isText && Number.isFinite(Number(value)) ? Number(value) : value;
}

/**
 * The server has two names for some fields. If the first is empty, copies the value of the second:
 *
 *     rows.map((row) => fillFromOtherKeys(row, { ov_url_tx: 'ap_url_tx' }));
 */
export function fillFromOtherKeys<Row extends object>(
  row: Row,
  names: Readonly<Partial<Record<keyof Row & string, string>>>,
): Row {
  const values = row as Record<string, unknown>;
  const copied = Object.entries(names).flatMap(([name, other]) =>
    !isFilled(values[name]) && isFilled(values[other as string]) ? [[name, values[other as string]]] : [],
  );
  return copied.length ? { ...row, ...Object.fromEntries(copied) } : row;
}
