import {
  isCustomFindDescriptor,
  RollbarUtil,
  type SnippetParameterOverride,
  VariableType,
} from '../../model/page/index.ts';
import {
  API_VARIABLE_TYPE,
  EnterAuthCodeStep,
  type ResponseVariable,
  type Snippet,
  type StepIndex,
} from '../../model/steps/index.ts';
import { translate } from '../../shell/texts/translate.ts';
import { tellWhenRecordingFails } from '../recording/failed-recording.ts';
import { placeFlowItem } from '../recording/record-flow-item.ts';
import { recordTrainedStep } from '../recording/record-trained-step.ts';
import { runNewStep } from '../recording/run-new-step.ts';
import { type ActionWith, type Thunk, trackSegmentEvent } from '../store/action.ts';
import { recordEnterAuthCode } from '../store/actions/auth-codes.ts';
import { recordRequestStep } from '../store/actions/http-steps.ts';
import {
  cancelJavascriptStep,
  cancelJavascriptVariableStep,
  saveJavascriptStep,
} from '../store/actions/snippets.ts';
import { saveCreateVariableStep } from '../store/actions/variables.ts';
import { answer } from '../store/background-requests.ts';
import { getRootPath, trainerNavigation } from '../store/navigation.ts';
import { getPresentRecordingState, isEditingInApp } from '../store/selectors.ts';
import { setReplayResponse } from '../store/slices/replay.ts';
import { cancelSelection, type SelectionTarget } from '../store/slices/selections.ts';
import { saveVariableToSession, type VariableRecord } from '../store/slices/variables.ts';
import { VARIABLE_SOURCE_API } from '../store/variables/variable-kinds.ts';
import { updateVariables } from '../variables/update-variables.ts';
import { generateEmailAddressVariableAndSaveToSession } from './emails.ts';

/** A new step that computes something runs at once, except where the web application shows the page. */
const runIfNew =
  (index: StepIndex | undefined): Thunk =>
  (_, getState) => {
    if (index || isEditingInApp(getState())) return;
    runNewStep().catch(error => RollbarUtil.error('A new step could not be run', error));
  };

interface SavedSnippet {
  snippet?: Snippet;
  parameterOverrides?: SnippetParameterOverride[];
  index?: StepIndex;
}

const placeJavascriptStep =
  ({ snippet, parameterOverrides, index }: SavedSnippet): Thunk =>
  (dispatch, getState) => {
    const state = getPresentRecordingState(getState());
    const { wrapNextStepInConditional, wrapNextStepInConditionalType } = state;
    const item = {
      action: 'evaluate-js',
      listener: 'evaluate-js-snippet',
      wrapNextStepInConditional,
      wrapNextStepInConditionalType,
      snippet,
      parameterOverrides,
    };
    dispatch(placeFlowItem(item, index, false));
    dispatch(runIfNew(index));
    dispatch(cancelJavascriptStep());
  };

const saveJavascriptVariableStep =
  ({ variable, snippet, parameterOverrides, index }: SavedSnippet & { variable: VariableRecord }): Thunk =>
  dispatch => {
    const item = { action: 'set-variable', listener: 'set-variable', variable, snippet, parameterOverrides };
    dispatch(placeFlowItem(item, index, false));
    dispatch(runIfNew(index));
    dispatch(cancelJavascriptVariableStep());
  };

/** The variable can be used before the test is saved, a mailbox as soon as it has its address. */
const placeVariableStep =
  (request: { variable: VariableRecord; index?: StepIndex; findDescriptor?: unknown }): Thunk =>
  dispatch => {
    const { variable, index, findDescriptor } = request;
    if (variable.variableType === VariableType.VORN_MAILBOX) {
      const generation = generateEmailAddressVariableAndSaveToSession({ ...request });
      dispatch(generation).catch(error => {
        RollbarUtil.error('A mailbox got no address', error);
        const message = translate('trainer:mailbox.without.address', { name: variable.humanizedName });
        dispatch(setReplayResponse({ level: 'error', message }));
      });
    } else dispatch(saveVariableToSession(variable));

    if (variable.variableType === VariableType.JAVASCRIPT) dispatch(saveJavascriptVariableStep(request));
    else {
      const item = { action: 'set-variable', listener: 'set-variable', variable, findDescriptor };
      // What a query of the user's own finds is known to nobody before the step has run.
      const isUnknown = isCustomFindDescriptor(findDescriptor);
      dispatch(placeFlowItem(item, index, !isUnknown));
      if (isUnknown) dispatch(runIfNew(index));
    }
    dispatch(cancelSelection());
    dispatch(trainerNavigation(getRootPath()));
    dispatch(trackSegmentEvent('Razarevo Create Variable Step Saved'));
  };

type SavedRequest = ActionWith<{
  flowStepIndex?: StepIndex;
  isInserting?: boolean;
  responseVariables?: ResponseVariable[];
}>;

const placeRequestStep =
  ({ flowStepIndex, isInserting, responseVariables, type: _, meta: __, ...fields }: SavedRequest): Thunk =>
  dispatch => {
    const variables = (responseVariables ?? []).map(({ name, value }) => ({
      name: `user.${name}`,
      humanizedName: name,
      variableType: API_VARIABLE_TYPE.value,
      flowStepIndex,
      value: value ?? '',
      source: VARIABLE_SOURCE_API,
    }));
    const kind = { action: 'send-http-request', listener: 'send-http-request' };
    const item = { ...kind, ...fields, responseVariables, variables };
    dispatch(placeFlowItem(item, isInserting ? undefined : flowStepIndex));
    for (const variable of variables) dispatch(saveVariableToSession(variable));
    // An earlier step may create one of them, too.
    dispatch(updateVariables());
  };

/** The code goes into the field at once, so that the session can go on behind the log-in. */
const placeAuthCodeStep =
  ({ flowStepIndex, target }: { flowStepIndex?: StepIndex; target: SelectionTarget }): Thunk =>
  () => {
    const { findDescriptor, findOptions, selectorSearchResult, contextInfo } = target;
    const listener = EnterAuthCodeStep.getStepType();
    const picked = { findDescriptor, findOptions, selectorSearchResult, contextInfo };
    const item = { action: 'record', listener, ...picked };
    tellWhenRecordingFails(recordTrainedStep(item, contextInfo, flowStepIndex, true));
  };

export function answerSavedForms(): void {
  answer(saveJavascriptStep, placeJavascriptStep);
  answer(saveCreateVariableStep, placeVariableStep);
  answer(recordRequestStep, placeRequestStep);
  answer(recordEnterAuthCode, placeAuthCodeStep);
}
