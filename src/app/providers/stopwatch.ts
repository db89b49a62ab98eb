/**
 * Starts a stopwatch. The returned function tells how many milliseconds have passed since. It reads two clocks:
 * `performance.now()` may stop while the phone sleeps, and `Date.now()` goes back if the phone's clock is set back. So
 * the larger value counts.
 */
export function stopwatch(): () => number {
  const [dateAtStart, timeAtStart] = [Date.now(), performance.now()];
  return () => Math.max(Date.now() - dateAtStart, performance.now() - timeAtStart);
}
