/**
 * Tells how many ms ago it was started. One clock stands still while the phone sleeps, the other one may be set: the
 * one that says more is right, or nearly so.
 */
export function stopwatch(): () => number {
  const [day, run] = [Date.now(), performance.now()];
  return () => Math.max(Date.now() - day, performance.now() - run);
}
