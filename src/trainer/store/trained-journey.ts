import type { Test } from '../../api/models/index.ts';
import { type Flow, isAutoLoginFlow } from '../../model/steps/index.ts';
import type { TrainedJourney } from './slices/training.ts';

/** The service's record of a test with its flows, as a session takes it. */
export const getTrainedJourney = (
  test: Partial<Test>,
  flows: Flow[],
  credentials?: unknown,
  environment?: unknown,
  parameters?: Record<string, unknown>,
): TrainedJourney =>
  ({
    ...test,
    flows: test.flows ?? [],
    autoLogin: flows.some(isAutoLoginFlow),
    invariantId: test.invariant_id,
    journeyFlows: flows,
    sourceControlTags: test.source_control_tags,
    flowConfiguration: test.flow_configuration,
    credentials,
    environment,
    parameters,
  }) as TrainedJourney;
