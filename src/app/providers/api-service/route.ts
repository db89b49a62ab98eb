/** A server route or app address: each value is encoded, so that none can change which path is called. */
export function route(
  fixed: TemplateStringsArray,
  ...values: (string | number | null | undefined)[]
): string {
  return fixed.reduce((path, part, i) => path + encodeURIComponent(values[i - 1] ?? '') + part);
}
