/**
 * Returns a function that tells how many milliseconds have passed. `performance.now()` may stop while the phone sleeps,
 * and `Date.now()` goes back if the clock is set back, so the larger value counts.
 */
export function stopwatch(): () => number {
  const [dateAtStart, timeAtStart] = [Date.now(), performance.now()];
  return () => Math.max(Date.now() - dateAtStart, performance.now() - timeAtStart);
}
