/**
 * Builds a server route or an app address: route`tickets/${id}/history`. Each value is encoded, so that it can't change
 * the path. The values "." and ".." could do so even when encoded. They become "-", a name that no record has.
 */
export function route(
  fixed: TemplateStringsArray,
  ...values: (string | number | null | undefined)[]
): string {
  return fixed.reduce((path, part, i) => path + segment(values[i - 1]) + part);
}

const segment = (value: string | number | null | undefined) =>
  encodeURIComponent(value ?? '').replace(/^\.\.?$/, '-');
