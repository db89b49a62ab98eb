/** `btoa()` alone would fail for Telugu. */
export function encodeBase64(text: string): string {
  let bytes = '';
  for (const byte of new TextEncoder().encode(text)) bytes += String.fromCharCode(byte);
  return btoa(bytes);
}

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

export function decodeRecord<T>(stored: string | null | undefined): T | undefined {
  if (!stored) return undefined;
  try {
    return JSON.parse(decodeBase64(stored)) ?? undefined;
  } catch {
    return undefined;
  }
}
