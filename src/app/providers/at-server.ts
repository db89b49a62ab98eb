import { environment } from '@environment';

/** The address of a file, as the server names it: without a host it is on the server itself. */
export function atServer(address: string | null | undefined): string {
  const isWhole = !address || /^([a-z][a-z\d+.-]*:|\/\/)/i.test(address);
  return isWhole ? (address ?? '') : `${environment.origin}/${address.replace(/^\//, '')}`;
}

/** The same where a tap may open it: whoever names another kind of address could run something with it. */
export function pageAt(address: string | null | undefined): string | undefined {
  const whole = atServer(address);
  return /^(https?:)?\/\//i.test(whole) ? whole : undefined;
}
