/** The gate after the highest one: "Gate-9" is followed by "Gate-10". A name without a number has none. */
export function nextGate(highest: string): string | undefined {
  const number = Number(highest.split('-')[1] ?? NaN);
  return Number.isInteger(number) ? `Gate-${number + 1}` : undefined;
}
