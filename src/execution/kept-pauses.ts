import type { WithPause } from '../model/steps/script/index.ts';
import type { StepRun } from './step-run.ts';

/** Before something that is soon undone. `since`: when the last thing was done, if that was in the same step. */
export async function keepPause(
  run: StepRun,
  { afterMs = 0 }: WithPause,
  since = run.session.lastStep.endedAt,
): Promise<void> {
  const leftMs = since + afterMs - performance.now();
  if (leftMs > 0 && run.options.isSoonUndone?.()) await run.pause(leftMs);
}
