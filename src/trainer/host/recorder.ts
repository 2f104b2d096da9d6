import type { EventContext, FlowItem, StepIndex } from '../../model/steps/index.ts';

export type { EventContext };

/**
 * Makes a step of what happened. With an index the step there is replaced; `force` records also while the trainer
 * does not listen; `replayAfter` (true unless it is given) asks for the new step to be run once it is recorded.
 */
export type RecordTrainedStep = (
  item: FlowItem,
  context?: EventContext,
  index?: StepIndex,
  force?: boolean,
  replayAfter?: boolean,
) => Promise<void>;
