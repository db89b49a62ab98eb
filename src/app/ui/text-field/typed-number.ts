/** `1,200` and `1,20,000`, with or without a fraction. */
const GROUPED = /^-?[1-9]\d{0,2}(,\d{3})+(\.\d*)?$|^-?[1-9]\d?(,\d{2})+,\d{3}(\.\d*)?$/;
/** `1,5` and `0,125`. */
const WITH_COMMA = /^-?(\d+,\d{1,2}|0,\d+)$/;

/**
 * A number as it was meant, and whether a comma was taken for one between thousands. What could be two numbers stays as
 * it was typed.
 */
export function typedNumber(typed: string): { text: string; grouped: boolean } {
  const text = typed.trim();
  if (GROUPED.test(text)) return { text: text.replaceAll(',', ''), grouped: true };
  return { text: WITH_COMMA.test(text) ? text.replace(',', '.') : typed, grouped: false };
}
