/**
 * A server route or app address: each value is encoded, so that none can change which path is called. "." and
 * ".." would lead to another one even so; in their place stands a name that no record has.
 */
export function route(
  fixed: TemplateStringsArray,
  ...values: (string | number | null | undefined)[]
): string {
  return fixed.reduce((path, part, i) => path + segment(values[i - 1]) + part);
}

const segment = (value: string | number | null | undefined) =>
  encodeURIComponent(value ?? '').replace(/^\.\.?$/, '-');
