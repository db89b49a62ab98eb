import { environment } from '@environment';

/** The address of a file, as the server names it: without a host it is on the server itself. */
export function atServer(address: string | null | undefined): string {
  const isWhole = !address || /^([a-z][a-z\d+.-]*:|\/\/)/i.test(address);
  return isWhole ? (address ?? '') : `${environment.origin}/${address.replace(/^\//, '')}`;
}
