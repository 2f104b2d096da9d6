/*
 * Turns the service's answer into recorded steps. The entries are first flattened into a list of
 * insertion thunks, which are then dispatched one after another inside a single edit, so that
 * order and undo hold for the whole answer. Headings and assertions are recorded directly, while
 * flows go through the insertion of reusable flows.
 */
import { RollbarUtil } from '../../model/page/index.ts';
import {
  AssertStep,
  EchoStep,
  type Flow,
  type FlowConfiguration,
  type TrainerStep,
} from '../../model/steps/index.ts';
import { AssertionConditionField, ExtractType, OnFailure } from '../../model/steps/script/index.ts';
import { asOneEdit } from '../recording/one-edit.ts';
import { passOpeningSteps } from '../recording/opening-steps.ts';
import { insertFlow } from '../recording/reusable-flows.ts';
import { FlowActionTypes, type Thunk } from '../store/action.ts';
import { ECHO_INTENT_PREFIX } from '../store/requests/ai.ts';
import { getTrainingSessionState } from '../store/selectors.ts';

/** What the service makes of an intent; which fields there are depends on the type. */
export interface GeneratedStep {
  stepType?: string;
  intent?: string;
  steps?: GeneratedStep[];
  flow_id?: string;
  flow_configuration?: FlowConfiguration;
  conditionDescriptor?: { conditionType?: string; userPrompt?: string; criteria?: string[] };
}

/** Puts the steps at the cursor, in their order. One press has asked for them, and one takes them back. */
export const processGeneratedSteps = (steps: GeneratedStep[]): Thunk<Promise<void>> =>
  asOneEdit(async dispatch => {
    dispatch(passOpeningSteps(false));
    // A flow may be fetched first; what comes after it waits.
    for (const insertion of steps.flatMap(insertionsOf)) await dispatch(insertion);
  });

/**
 * Returns thunks without running them, so the caller decides when the next one starts. An entry
 * may give several or none: a group with an intent and two assertions gives three.
 */
function insertionsOf(generated: GeneratedStep): Thunk<unknown>[] {
  const { stepType, intent, steps = [], flow_id: flowId, conditionDescriptor: condition } = generated;
  if (stepType === 'step_group') {
    // A group without an intent loses its heading but keeps its steps.
    const heading = intent ? [insertStep(new EchoStep(`${ECHO_INTENT_PREFIX} ${intent}`))] : [];
    return [...heading, ...steps.flatMap(insertionsOf)];
  }
  if (stepType === 'flow' && flowId) {
    return [insertGeneratedFlow(flowId, generated.flow_configuration)];
  }
  // An empty prompt fails this test and ends in the report below.
  if (stepType === 'assert_step' && condition?.conditionType === 'ai_prompt' && condition.userPrompt) {
    const { userPrompt, criteria } = condition;
    // The prompt is put to the whole viewport, so there is no element to find.
    const assertion = new AssertStep({ type: 'viewport' } as never, {
      assertionType: AssertionConditionField.AIPrompt,
      aiPrompt: { userPrompt, criteria },
      extractionType: ExtractType.EXTRACT_PROMPT,
      onFailure: OnFailure.FailTestAtEnd,
    });
    return [insertStep(assertion)];
  }
  // Reached by unknown types and by entries that lack what their type needs. They are reported and
  // left out; the others still go in.
  RollbarUtil.error(`Unable to generate step in trainer: ${JSON.stringify(generated)}`);
  return [];
}

const insertStep =
  (step: TrainerStep): Thunk =>
  dispatch => {
    const serializedStep = step.generateZerezuzezo();
    dispatch({ type: FlowActionTypes.RECORD_AI_GENERATED_STEP, serializedStep, operation: 'add' });
  };

const insertGeneratedFlow =
  (invariantId: string, flowConfiguration: FlowConfiguration = {}): Thunk<Promise<void>> =>
  (dispatch, getState) => {
    // The store may not know the flow. The `flow` key is then left out and the configuration goes
    // on without it.
    const flow = getState().flows.flowsByInvariantId[invariantId] as Flow | undefined;
    const trainingSession = getTrainingSessionState(getState());
    return dispatch(insertFlow({ ...(flow && { flow }), flowConfiguration, trainingSession }));
  };
