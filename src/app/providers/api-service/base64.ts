/** Base64 of the text's UTF-8 bytes. */
export function encodeBase64(text: string): string {
  let bytes = '';
  for (const byte of new TextEncoder().encode(text)) bytes += String.fromCharCode(byte);
  return btoa(bytes);
}

/**
 * The text behind Base64 of either alphabet, with or without its closing "=": most servers write tokens for addresses,
 * with "-" and "_". Texts once stored byte by byte still read.
 */
export function decodeBase64(base64: string): string {
  const bytes = atob(base64.replace(/-/g, '+').replace(/_/g, '/'));
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(Uint8Array.from(bytes, (c) => c.charCodeAt(0)));
  } catch {
    return bytes;
  }
}

export function encodeRecord(record: unknown): string {
  return encodeBase64(JSON.stringify(record));
}

/** The record behind a stored text; undefined when there is none or it can't be read. */
export function decodeRecord<T>(stored: string | null | undefined): T | undefined {
  if (!stored) return undefined;
  try {
    return JSON.parse(decodeBase64(stored)) ?? undefined;
  } catch {
    return undefined;
  }
}
