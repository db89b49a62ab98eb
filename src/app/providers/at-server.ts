import { environment } from '@environment';

/** Returns a file's full URL. An address without a host belongs to the server. */
export function atServer(address: string | null | undefined): string {
  const isWhole = !address || /^([a-z][a-z\d+.-]*:|\/\/)/i.test(address);
  return isWhole ? (address ?? '') : `${environment.origin}/${address.replace(/^\//, '')}`;
}

/** Returns a page's full URL if a link can safely open it. A `javascript:` URL would run code in the app. */
export function pageAt(address: string | null | undefined): string | undefined {
  const url = atServer(address);
  return /^(https?:)?\/\//i.test(url) ? url : undefined;
}
