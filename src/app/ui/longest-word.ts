const widthOf = (word: string) =>
  [...word].reduce(
    (sum, letter) => sum + (/[filrtjI.,'()]/.test(letter) ? 0.35 : /[mwMW]/.test(letter) ? 0.9 : 0.58),
    0.1,
  );

/** About how wide the longest word of some labels is, in em: no column may be narrower. */
export const longestWord = (labels: readonly (string | null | undefined)[]) =>
  Math.max(0, ...labels.flatMap((label) => (label ?? '').split(/[\s\u200b]/).map(widthOf))).toFixed(2);
