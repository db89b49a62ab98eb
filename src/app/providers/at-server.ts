import { environment } from '@environment';

/** Returns the full URL of a file. If its address has no host, such as "uploads/7.jpg", the file is on the server. */
export function atServer(address: string | null | undefined): string {
  const isWhole = !address || /^([a-z][a-z\d+.-]*:|\/\/)/i.test(address);
  return isWhole ? (address ?? '') : `${environment.origin}/${address.replace(/^\//, '')}`;
}

/**
 * Returns the full URL of a page that a link can safely open. Returns undefined unless it is a web page: a
 * `javascript:` URL in a record, for example, would run its code in the app.
 */
export function pageAt(address: string | null | undefined): string | undefined {
  const url = atServer(address);
  return /^(https?:)?\/\//i.test(url) ? url : undefined;
}
