import { trainingContext } from '../../trainer/host/training-context.ts';
import { RazarevoTrainingContext } from './razarevo-training-context.ts';

/** The training context of this process, which is bound when the trainer core starts. */
export function razarevoTrainingContext(): RazarevoTrainingContext {
  if (trainingContext instanceof RazarevoTrainingContext) return trainingContext;
  throw new Error('The trainer core has been started without the context of the test browser.');
}
