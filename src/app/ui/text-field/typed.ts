/** How a line is read: a code of `digits`, a whole number as a `count`, a `number` that may have a point, a `phone`. */
export type Takes = 'digits' | 'count' | 'number' | 'phone';

/** What a phone number comes down to, and what is said of anything else: `pattern(its.phone, ...PHONE)`. */
export const PHONE = [/^[1-9]\d{9}$/, { message: 'Enter a phone number of 10 digits.' }] as const;
/** One that gets messages. */
export const MOBILE = /^[6-9]\d{9}$/;
/** The same, or one of another country with its code. */
export const PHONE_ANYWHERE = /^([1-9]\d{9}|\+(?!91|0)\d{11,13})$/;
export const EMAIL = [/^[^\s@]+@[^\s@]+\.[^\s@]+$/, { message: 'Enter an e-mail address.' }] as const;
/** `1,250`: where a number may have a point, only who typed it knows which one it is. */
export const AMBIGUOUS = /^-?[1-9]\d{0,2},\d{3}$/;

/** `1,200` and `1,20,000`, with or without a fraction. */
const GROUPED = /^-?[1-9]\d{0,2}(,\d{3})+(\.\d*)?$|^-?[1-9]\d?(,\d{2})+,\d{3}(\.\d*)?$/;
/** `1,5` and `0,125`. */
const WITH_COMMA = /^-?(\d+,\d{1,2}|0,\d+)$/;

/** A text as it was meant. What can't be read, or in two ways, stays as it was typed. */
export function meant(typed: string, takes?: Takes): string {
  if (!takes) return typed;
  if (takes === 'digits') return typed.replace(/\D/g, '');
  if (takes === 'phone') {
    const bare = typed.replace(/[^\p{L}\p{N}+]/gu, '').replace(/(?!^)\+/g, '');
    const phone = bare.replace(/^(0|(\+|00)?91)(?=\d{10}$)/, '');
    return !phone || PHONE_ANYWHERE.test(phone) ? phone : typed;
  }
  const text = typed.trim();
  if (takes === 'number' && AMBIGUOUS.test(text)) return text;
  if (GROUPED.test(text)) return text.replaceAll(',', '');
  return WITH_COMMA.test(text) ? text.replace(',', '.') : text;
}
