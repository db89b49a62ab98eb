const AADHAAR_KEY = 'aadhaar_nu';
const AADHAAR_IN_JSON = /("aadhaar_nu":)("(\\.|[^"\\])*"|\d+)/g;

/** A prime number: a wrong digit or two swapped digits always change the checksum. */
const CHECKSUM_DIVISOR = 9973;

/** Stands for a half-typed number: a checksum after each digit would reveal the number. */
export const HALF_TYPED_CHECKSUM = '#';

/** The number behind each checksum since the app was opened. Never store it. */
const numbersByChecksum = new Map<string, string>();

export const isChecksum = (value: unknown) => typeof value === 'string' && value.startsWith('#');

/**
 * Returns a short checksum of an Aadhaar number. Millions of numbers share it, so it can be stored. An empty value stays
 * empty, and a checksum stays as it is.
 *
 * Until the app is closed, a second number with the same checksum gets a "+": otherwise users couldn't change the first
 * number to the second.
 */
export function checksumOf<T>(number: T): T | string {
  const digits = `${number ?? ''}`.replace(/\D/g, '');
  if (!digits || isChecksum(number)) return number;
  if (digits.length !== 12) return HALF_TYPED_CHECKSUM;
  let checksum = `#${Number(digits) % CHECKSUM_DIVISOR}`;
  while ((numbersByChecksum.get(checksum) ?? digits) !== digits) checksum += '+';
  numbersByChecksum.set(checksum, digits);
  return checksum;
}

/** Replaces all Aadhaar numbers by checksums, also in JSON texts: by law, a phone must not store the numbers. */
export function withoutAadhaar<T>(value: T): T;
export function withoutAadhaar(value: unknown): unknown {
  if (typeof value === 'string')
    return value.replace(
      AADHAAR_IN_JSON,
      (_, key, number) => `${key}"${checksumOf(number.replace(/"/g, ''))}"`,
    );
  const isList = Array.isArray(value);
  if (!isList && Object.prototype.toString.call(value) !== '[object Object]') return value;
  const before = value as Record<string, unknown>;
  const entries = Object.entries(before).map(
    ([key, inner]) => [key, key === AADHAAR_KEY ? checksumOf(inner) : withoutAadhaar(inner)] as const,
  );
  // Don't copy anything else, such as photos.
  if (entries.every(([key, inner]) => inner === before[key])) return value;
  return isList ? entries.map(([, inner]) => inner) : Object.fromEntries(entries);
}
