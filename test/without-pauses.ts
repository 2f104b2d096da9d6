import { MILLISECONDS_BETWEEN_STEPS } from '../src/trainer/replay/run.ts';

const { setTimeout: wait } = globalThis;

/** The pause after each step of a replay is for people who watch. */
export function leaveOutPausesBetweenSteps(): void {
  globalThis.setTimeout = ((done: () => void, ms: number, ...given: []) =>
    wait(done, ms === MILLISECONDS_BETWEEN_STEPS ? 0 : ms, ...given)) as typeof setTimeout;
}

export function bringBackPausesBetweenSteps(): void {
  globalThis.setTimeout = wait;
}
