const widthInEm = (word: string) =>
  [...word].reduce(
    (sum, letter) => sum + (/[filrtjI.,'()]/.test(letter) ? 0.35 : /[mwMW]/.test(letter) ? 0.9 : 0.58),
    0.1,
  );

/** Estimates the width of the longest word, in em. A column must be at least that wide. */
export const longestWordWidth = (labels: readonly (string | null | undefined)[]) =>
  Math.max(0, ...labels.flatMap((label) => (label ?? '').split(/[\s\u200b]/).map(widthInEm))).toFixed(2);
