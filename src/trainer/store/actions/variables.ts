import { isVariable, type SnippetParameterOverride, VariableType } from '../../../model/page/index.ts';
import {
  type CreateVariableStep,
  getStepSnippetParameterOverridesForStep,
  isCreateVariableStep,
  isCustomFind,
  type Snippet,
  type StepIndex,
} from '../../../model/steps/index.ts';
import type { Thunk } from '../action.ts';
import { request } from '../background-requests.ts';
import {
  getCustomFindEditPath,
  getVariablesCreationPath,
  getVariablesEditPath,
  trainerNavigation,
} from '../navigation.ts';
import { getVariables } from '../selectors.ts';
import { cancelSelection } from '../slices/selections.ts';
import { resetSnippetRun, setSnippetRunSuccess } from '../slices/snippets.ts';
import type { VariableRecord } from '../slices/variables.ts';
import { calculateRunExecutionHash } from '../snippet-functions.ts';
import { leaveForm, openForm, tracked } from './forms.ts';
import { loadSnippet, prepareStateForEditStep } from './snippets.ts';

export const addCreateVariableStep = (): Thunk =>
  openForm(
    getVariablesCreationPath(),
    tracked('ADD_CREATE_VARIABLE_STEP', 'Razarevo Create Variable Step Added'),
  );

/** Into the variables form, with the code in the editor and the value that it gave last. */
const editJavascriptVariableStep =
  (index: StepIndex, step: CreateVariableStep): Thunk =>
  (dispatch, getState) => {
    const made = isCreateVariableStep(step) ? step.variable : undefined;
    if (made?.variableType !== VariableType.JAVASCRIPT) {
      throw new Error('Step is not a Javascript CreateVariableStep');
    }
    dispatch(prepareStateForEditStep(step));
    const variables = getVariables(getState());
    const known = variables[made.name];
    const value = isVariable(known) ? known!.value : undefined;
    const { body, parameters }: Snippet = made.snippet ?? {};
    const overrides = getStepSnippetParameterOverridesForStep(step);
    const executionHash = calculateRunExecutionHash(body, parameters, overrides, variables);
    // Zero and false are results like others.
    const hasRun = (value ?? '') !== '';
    dispatch(hasRun ? setSnippetRunSuccess({ executionHash, success: true, value }) : resetSnippetRun());
    dispatch(trainerNavigation(getVariablesEditPath(index)));
  };

export const editCreateVariableStep =
  (index: StepIndex, step: CreateVariableStep): Thunk =>
  dispatch => {
    const properties = { flowStepIndex: index };
    if (isCustomFind(step)) {
      const event = 'Razarevo Custom Find Create Variable Step Edited';
      const action = tracked('EDIT_CUSTOM_FIND_CREATE_VARIABLE_STEP', event, properties);
      dispatch(openForm(getCustomFindEditPath(index), action));
      return;
    }
    if (step.variable?.variableType === VariableType.JAVASCRIPT) {
      dispatch(editJavascriptVariableStep(index, step));
    } else dispatch(trainerNavigation(getVariablesEditPath(index)));
    dispatch(tracked('EDIT_CREATE_VARIABLE_STEP', 'Razarevo Create Variable Step Edited', properties));
  };

/** Without an index the step is new. */
export const saveCreateVariableStep = request(
  'B_SAVE_CREATE_VARIABLE_STEP',
  (
    variable: VariableRecord,
    index?: StepIndex,
    snippet?: Snippet,
    parameterOverrides?: SnippetParameterOverride[],
    findDescriptor?: object,
  ) => ({ variable, index, snippet, parameterOverrides, findDescriptor }),
);

export const cancelCreateVariableStep = (): Thunk => dispatch => {
  dispatch(leaveForm(tracked('CANCEL_CREATE_VARIABLE_STEP', 'Razarevo Create Variable Step Cancelled')));
  dispatch(cancelSelection());
  dispatch(resetSnippetRun());
  dispatch(loadSnippet());
};

/** The service makes a mailbox; its address becomes the variable's value. */
export const generateEmailVariableAndSaveToSession = request(
  'B_GENERATE_EMAIL_VARIABLE',
  (variable: VariableRecord) => ({ variable }),
);

/** Into `variables.present.cookies`. */
export const backgroundGetCookiesForCreateVariable = request('B_GET_COOKIES_FOR_CREATE_VARIABLE');
