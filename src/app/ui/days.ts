const two = (number: number) => String(number).padStart(2, '0');

/** A day on the phone's own calendar as the server takes it, `YYYY-MM-DD`: today, or as many days ago. */
export function localDay(daysAgo = 0): string {
  const day = new Date();
  day.setDate(day.getDate() - daysAgo);
  return [day.getFullYear(), two(day.getMonth() + 1), two(day.getDate())].join('-');
}
