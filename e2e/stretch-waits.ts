/**
 * For `evaluate` or `addInitScript`: from now on the page waits much longer wherever it would wait at least so long. On a busy machine
 * whatever it waits for, or the journey does meanwhile, may take more than that.
 */
export function stretchWaits(fromMs: number): void {
  const wait = window.setTimeout;
  window.setTimeout = ((work: () => void, ms = 0) => wait(work, ms < fromMs ? ms : 20 * ms)) as typeof wait;
}
