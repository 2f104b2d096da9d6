/** By how much this computer's clock was ahead of the service's when that last answered. */
let aheadMs = 0;

export function readServiceClock({ headers }: Response): void {
  const told = Date.parse(headers.get('date') ?? '');
  if (!Number.isNaN(told)) aheadMs = Date.now() - told;
}

export const getClockAheadMs = (): number => aheadMs;

/** A moment of this computer's clock as the service's records count it. */
export const toServiceTime = (moment: number): number => moment - aheadMs;
