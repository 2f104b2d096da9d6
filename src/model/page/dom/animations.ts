/** A sign that pulses for as long as it stands there comes to no end. */
export const isOnItsWay = ({ playState, effect }: Animation): boolean =>
  playState === 'running' && effect?.getComputedTiming().endTime !== Number.POSITIVE_INFINITY;
