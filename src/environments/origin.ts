/**
 * The origin of a URL, as a content security policy needs it; empty if the text isn't a URL. A host with `{s}` in it
 * becomes a wildcard.
 */
export function originOf(address: string): string {
  const [origin = ''] = /^https?:\/\/[^/?#]+/.exec(address) ?? [];
  return origin.replace(/\/\/.*\{s\}[^.:]*/, '//*');
}
