/** Goes on evenly when somebody sets the clock: what waits is to wait neither for hours nor not at all. */
export function getNowInMillis(): number {
  return Math.round(performance.timeOrigin + performance.now());
}

export function sleep(durationMs: number): Promise<void> {
  return new Promise(resolve => setTimeout(resolve, durationMs));
}
