/**
 * Scheme and host of a web address, as a page's policy names them; empty for any other text. Of a host that
 * varies only the end can be named.
 */
export function originOf(address: string): string {
  const [origin = ''] = /^https?:\/\/[^/?#]+/.exec(address) ?? [];
  return origin.replace(/\/\/.*\{s\}[^.:]*/, '//*');
}
