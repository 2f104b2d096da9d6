import type { TrainerStep } from '../../model/steps/index.ts';
import type { ReplayResponse } from '../store/replay-response.ts';

/** Runs one step in the test browser, or only finds its element. Filled by whoever starts the trainer core. */
export const currentRuntime: {
  stepExecuteOverride?: (step: TrainerStep, findOnly: boolean) => Promise<ReplayResponse | undefined>;
} = {};
