/** Returns "Gate-10" after "Gate-9", and undefined if the name has no number. */
export function incrementGateName(gateName: string): string | undefined {
  const number = Number(gateName.split('-')[1] ?? NaN);
  return Number.isInteger(number) ? `Gate-${number + 1}` : undefined;
}
