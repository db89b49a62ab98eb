/** Builds a server route or an app address: route`tickets/${id}/history`. The values are URL-encoded. */
export function route(
  fixed: TemplateStringsArray,
  ...values: (string | number | null | undefined)[]
): string {
  return fixed.reduce((path, part, i) => path + segment(values[i - 1]) + part);
}

/** Even encoded, "." and ".." would change the path, so they become "-". */
const segment = (value: string | number | null | undefined) =>
  encodeURIComponent(value ?? '').replace(/^\.\.?$/, '-');
