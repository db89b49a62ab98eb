/**
 * How a typed text is read: as a code of `digits`, a whole number (`count`), a decimal `number`, or a `phone`
 * number. Only `digits` keeps out other characters. With the others, any text can be typed, so validate it.
 */
export type InputKind = 'digits' | 'count' | 'number' | 'phone';

/** An Indian phone number, with its error message: `pattern(path.phone, ...PHONE_PATTERN)`. */
export const PHONE_PATTERN = [/^[1-9]\d{9}$/, { message: 'Enter a phone number of 10 digits.' }] as const;
/** An Indian mobile number, which can receive text messages. */
export const MOBILE_PATTERN = /^[6-9]\d{9}$/;
/** An Indian phone number, or a foreign one with its country code. */
export const INTERNATIONAL_PHONE_PATTERN = /^([1-9]\d{9}|\+(?!91|0)\d{11,13})$/;
export const EMAIL_PATTERN = [/^[^\s@]+@[^\s@]+\.[^\s@]+$/, { message: 'Enter an e-mail address.' }] as const;
/** Numbers such as `1,250`, which may mean 1250 or 1.25. */
export const AMBIGUOUS_NUMBER = /^-?[1-9]\d{0,2},\d{3}$/;

/** Numbers with commas between the thousands, such as `1,200` and `1,20,000`. */
const WITH_THOUSANDS_COMMAS = /^-?[1-9]\d{0,2}(,\d{3})+(\.\d*)?$|^-?[1-9]\d?(,\d{2})+,\d{3}(\.\d*)?$/;
/** Numbers with a decimal comma, such as `1,5` and `0,125`. */
const WITH_DECIMAL_COMMA = /^-?(\d+,\d{1,2}|0,\d+)$/;

/** Normalises what the user typed: "1,20,000" becomes "120000". Returns invalid and ambiguous texts unchanged. */
export function normaliseInput(typed: string, kind?: InputKind): string {
  if (!kind) return typed;
  if (kind === 'digits') return typed.replace(/\D/g, '');
  if (kind === 'phone') {
    const bare = typed.replace(/[^\p{L}\p{N}+]/gu, '').replace(/(?!^)\+/g, '');
    const phone = bare.replace(/^(0|(\+|00)?91)(?=\d{10}$)/, '');
    return !phone || INTERNATIONAL_PHONE_PATTERN.test(phone) ? phone : typed;
  }
  const text = typed.trim();
  if (kind === 'number' && AMBIGUOUS_NUMBER.test(text)) return text;
  if (WITH_THOUSANDS_COMMAS.test(text)) return text.replaceAll(',', '');
  return WITH_DECIMAL_COMMA.test(text) ? text.replace(',', '.') : text;
}
