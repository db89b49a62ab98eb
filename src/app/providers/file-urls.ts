import { environment } from '@environment';

/** Returns a file's full URL. If the address names no host, the file is on the municipal server. */
export function fullUrl(address: string | null | undefined): string {
  const isWhole = !address || /^([a-z][a-z\d+.-]*:|\/\/)/i.test(address);
  return isWhole ? (address ?? '') : `${environment.origin}/${address.replace(/^\//, '')}`;
}

/** Returns a page's full URL. Undefined for unsafe links: a `javascript:` URL would run code in the app. */
export function safePageUrl(address: string | null | undefined): string | undefined {
  const url = fullUrl(address);
  return /^(https?:)?\/\//i.test(url) ? url : undefined;
}
