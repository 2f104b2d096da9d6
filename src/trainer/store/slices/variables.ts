import {
  flattenVariables,
  isVariableDescriptor,
  type NamespaceMap,
  ownMember,
  type SourcedVariable,
  VariableType,
} from '../../../model/page/index.ts';
import { EMPTY_VARIABLE_VALUE_PLACEHOLDER } from '../../../model/page/template/index.ts';
import type { StepVariable } from '../../../model/steps/index.ts';
import {
  type ActionOf,
  INITIALIZE_TRAINING_SESSION,
  LOAD_JOURNEY,
  RESET_TRAINING_STATE,
  type StoreAction,
  segmentEventPayload,
} from '../action.ts';
import { getInitialVariables } from '../initial-variables.ts';
import type { Slice } from '../slice.ts';
import {
  computeHash,
  plainVariables,
  withoutVariable,
  withVariable,
} from '../variables/session-variables.ts';
import { type loadJourney, RecordingActionTypes, type SaveResult } from './recording-state/actions.ts';
import type { PageCookie } from './selections.ts';
import {
  type BranchLoad,
  LOAD_SWITCHED_BRANCH,
  type SessionStart,
  type TrainingSession,
} from './training.ts';

/** A variable of the session. */
export interface VariableRecord extends StepVariable {
  /** Full dotted name; user variables begin with "user.". */
  name: string;
  source?: string;
  unresolvedValue?: unknown;
  readOnly?: boolean;
  maskDisplay?: boolean;
  /** Of the step that creates it; empty for a variable that exists from the start. */
  flowStepIndex?: number[] | number;
}

export interface VariableState {
  /** Nested by the parts of the dotted names. */
  variables: NamespaceMap;
  /** The test's declared inputs. */
  userDefinedVariables: Record<string, VariableRecord>;
  initial: Record<string, SourcedVariable>;
  /** Which records of the service the values come from: a save writes these as well. */
  records: readonly string[];
  variablesPristine: boolean;
  currentVariablesHash?: string;
  savedVariablesHash?: string;
  /** Of the variables that the running save sends. */
  savingVariablesHash?: string | undefined;
  /** Of the page shown now, for the form of cookie variables. */
  cookies?: PageCookie[];
}

const SET_VARIABLE = 'SET_VARIABLE';
export const REMOVE_VARIABLE = 'REMOVE_VARIABLE';

export enum VariablesActionTypeNames {
  BULK_UPDATE_VARIABLES = 'BULK_UPDATE_VARIABLES',
  OPENED_MANAGE_VARIABLES_MODAL = 'OPENED_MANAGE_VARIABLES_MODAL',
  UPDATE_VARIABLE_CURRENT_VALUES = 'UPDATE_VARIABLE_CURRENT_VALUES',
  INITIALIZE_VARIABLES = 'INITIALIZE_VARIABLES',
  SET_VARIABLES_AS_PRISTINE = 'SET_VARIABLES_AS_PRISTINE',
  SET_FLOW_PARAMETERS = 'SET_FLOW_PARAMETERS',
  SET_VARIABLE_COOKIES = 'SET_VARIABLE_COOKIES',
}
const Type = VariablesActionTypeNames;

/** What only a run changes, such as the loop's index, is no edit that an undo would take back. */
export const saveVariableToSession = (variable: VariableRecord, withoutUndoStep = false) => ({
  type: SET_VARIABLE,
  variable,
  ...(withoutUndoStep && { withoutUndoStep }),
});
export const deleteVariableFromSession = (name: string) => ({ type: REMOVE_VARIABLE, name });

interface VariableUpdate {
  name: string;
  /** Absent: the value that the variable had at first. */
  value?: unknown;
  /** Whether nobody may see the value; absent where that is as before. */
  maskDisplay?: boolean;
}

/** New current values, as the user sets them; variables that the session does not have stay unknown. */
export const bulkUpdateVariables = (updates: VariableUpdate[]) => ({
  type: Type.BULK_UPDATE_VARIABLES,
  updates,
});
/** The variables as a run leaves them behind. */
export const receiveRunVariables = (
  left: readonly Pick<VariableRecord, 'name' | 'value' | 'maskDisplay'>[],
): StoreAction => ({
  ...bulkUpdateVariables(
    left.map(({ name, value, maskDisplay }) => ({
      name,
      value,
      ...(maskDisplay !== undefined && { maskDisplay }),
    })),
  ),
  withoutUndoStep: true,
});

/** After the session's configuration or the test's declared inputs have changed. */
export const initializeVariables = (trainingSession: TrainingSession) => ({
  type: Type.INITIALIZE_VARIABLES,
  trainingSession,
});
export const setVariablesAsPristine = (): StoreAction => ({
  type: Type.SET_VARIABLES_AS_PRISTINE,
});
/** The parameters of the test's flows, with the values that count at the cursor. */
export const setFlowParameters = (parameters: VariableRecord[]) => ({
  type: Type.SET_FLOW_PARAMETERS,
  parameters,
});
export const setVariableCookies = (cookies: PageCookie[]) => ({
  type: Type.SET_VARIABLE_COOKIES,
  cookies,
});

export const trackManageVariablesModalOpened = (properties: Record<string, unknown>): StoreAction => ({
  type: Type.OPENED_MANAGE_VARIABLES_MODAL,
  meta: segmentEventPayload('Manage Variables Modal Opened', properties),
});
export const trackVariableCurrentValuesUpdated = (properties: Record<string, unknown>): StoreAction => ({
  type: Type.UPDATE_VARIABLE_CURRENT_VALUES,
  meta: segmentEventPayload('Variable Current Values Updated', properties),
});

const initial = (): VariableState => ({
  variables: {},
  userDefinedVariables: {},
  initial: {},
  records: [],
  variablesPristine: true,
});

/** Tells anew whether the variables are the saved ones. */
function withCurrentHash(state: VariableState): VariableState {
  const currentVariablesHash = computeHash(state);
  return {
    ...state,
    currentVariablesHash,
    variablesPristine: currentVariablesHash === state.savedVariablesHash,
  };
}

const asSaved = (state: VariableState): VariableState => {
  const hash = computeHash(state);
  return {
    ...state,
    variablesPristine: true,
    currentVariablesHash: hash,
    savedVariablesHash: hash,
    // A save that still runs has nothing older to say.
    ...(state.savingVariablesHash && { savingVariablesHash: hash }),
  };
};

/** The variables that a session has before its first step. */
function initializeVariableState(
  state: VariableState,
  trainingSession: TrainingSession,
  isSaved: boolean,
): VariableState {
  const { variables, ...given } = getInitialVariables(trainingSession);
  const { application, credentials, environment, journey } = trainingSession;
  const records = [application, credentials, environment, journey?.parameters?.user_variables].map(
    record => record?.id ?? '',
  );
  const next = { ...state, ...given, records, variables: plainVariables(variables) };
  return isSaved ? asSaved(next) : withCurrentHash(next);
}

const isSame = (a: unknown, b: unknown): boolean => a === b || JSON.stringify(a) === JSON.stringify(b);

function variableOf({ variables }: VariableState, name: string): VariableRecord | undefined {
  return ownMember(flattenVariables(variables), name);
}

/** What the variable had before anything was run or typed. */
export function valueAtFirst({ initial: given }: VariableState, variable: VariableRecord): unknown {
  const entry = ownMember(given, variable.name);
  return entry ? entry.value : (variable.unresolvedValue ?? EMPTY_VARIABLE_VALUE_PLACEHOLDER);
}

/** Whether nobody may see that. */
export const hidesFirst = ({ initial: given }: VariableState, variable: VariableRecord): boolean =>
  (ownMember(given, variable.name) ?? variable).maskDisplay === true;

/**
 * What steps had created stays for now, with the values that runs gave it: the upkeep that follows removes what no
 * step creates any more.
 */
function withVariablesOfSteps(next: VariableState, left: VariableState): VariableState {
  const known = flattenVariables(next.variables);
  const created = Object.values<VariableRecord>(flattenVariables(left.variables)).filter(
    ({ name, variableType }) => !Object.hasOwn(known, name) && variableType !== VariableType.INPUT,
  );
  return withVariables(next, created);
}

const withVariables = (state: VariableState, records: VariableRecord[]): VariableState => ({
  ...state,
  variables: records.reduce((all, record) => withVariable(all, record.name, record), state.variables),
});

/** An undo takes back several variables at once. */
function carryOver(restored: VariableState, left: VariableState): VariableState {
  // The session has been set up anew since, which is no edit of the steps.
  if (!isSame(restored.initial, left.initial)) return left;
  const { savedVariablesHash, savingVariablesHash, cookies, records } = left;
  return withCurrentHash({
    ...withVariablesOfSteps(restored, left),
    ...(savedVariablesHash !== undefined && { savedVariablesHash }),
    savingVariablesHash,
    records,
    ...(cookies && { cookies }),
  });
}

/** The same record when nothing changes. */
function withValue(
  variable: VariableRecord,
  value: unknown,
  { maskDisplay: isHidden = false }: { maskDisplay?: boolean },
): VariableRecord {
  const wasHidden = variable.maskDisplay === true;
  if (isSame(variable.value, value) && isHidden === wasHidden) return variable;
  return { ...variable, value, ...(isHidden !== wasHidden && { maskDisplay: isHidden }) };
}

/** A value that the user or a run has set stays where the variable is given as before. */
function keepValues(next: VariableState, left: VariableState): VariableState {
  const set = Object.values<VariableRecord>(flattenVariables(left.variables)).flatMap(before => {
    const { name, value } = before;
    const variable = variableOf(next, name);
    const isGivenAsBefore = variable && isSame(next.initial[name], left.initial[name]);
    return isGivenAsBefore && !isSame(variable.value, value) ? withValue(variable, value, before) : [];
  });
  return withVariables(next, set);
}

export const variables: Slice<VariableState> = {
  initial,
  cases: {
    [INITIALIZE_TRAINING_SESSION]: (_, { trainingSessionState }: SessionStart) =>
      initializeVariableState(initial(), trainingSessionState.trainingSession, true),
    [LOAD_JOURNEY]: (state, { trainingSession }: ActionOf<typeof loadJourney>) =>
      initializeVariableState(state, trainingSession, true),
    [LOAD_SWITCHED_BRANCH]: (state, { newTrainingSession }: BranchLoad) =>
      initializeVariableState(state, newTrainingSession, true),
    [Type.INITIALIZE_VARIABLES]: (state, { trainingSession }: ActionOf<typeof initializeVariables>) => {
      const next = initializeVariableState(state, trainingSession, false);
      return withCurrentHash(withVariablesOfSteps(keepValues(next, state), state));
    },
    [RESET_TRAINING_STATE]: initial,
    // Which of the variables had been saved, nobody knows any more.
    [RecordingActionTypes.TAKE_UP_UNSAVED_TEST]: state =>
      withCurrentHash({ ...state, savedVariablesHash: '' }),
    [SET_VARIABLE]: (state, { variable }: ActionOf<typeof saveVariableToSession>) =>
      isSame(variableOf(state, variable.name), variable)
        ? state
        : withCurrentHash({ ...state, variables: withVariable(state.variables, variable.name, variable) }),
    [REMOVE_VARIABLE]: (state, { name }: ActionOf<typeof deleteVariableFromSession>) => {
      const left = withoutVariable(state.variables, name);
      return left === state.variables ? state : withCurrentHash({ ...state, variables: left });
    },
    [Type.BULK_UPDATE_VARIABLES]: (state, { updates }: ActionOf<typeof bulkUpdateVariables>) => {
      const all = flattenVariables(state.variables);
      const changed = updates.flatMap(update => {
        const variable: VariableRecord = ownMember(all, update.name);
        if (!isVariableDescriptor(variable)) return [];
        const next =
          update.value === undefined
            ? withValue(variable, valueAtFirst(state, variable), { maskDisplay: hidesFirst(state, variable) })
            : withValue(variable, update.value, { ...variable, ...update });
        return next === variable ? [] : [next];
      });
      return changed.length ? withVariables(state, changed) : state;
    },
    [Type.SET_VARIABLES_AS_PRISTINE]: asSaved,
    [RecordingActionTypes.TRAINING_SAVE_REQUESTED]: state => ({
      ...state,
      savingVariablesHash: computeHash(state),
    }),
    // What was edited while the save ran is still to be saved.
    [RecordingActionTypes.TRAINING_SAVE_PERFORMED]: (state, { success }: SaveResult) =>
      success && state.savingVariablesHash
        ? withCurrentHash({ ...state, savedVariablesHash: state.savingVariablesHash })
        : state,
    [Type.SET_FLOW_PARAMETERS]: (state, { parameters }: ActionOf<typeof setFlowParameters>) => {
      const { flow: _, ...others } = state.variables;
      return withVariables({ ...state, variables: others }, parameters);
    },
    [Type.SET_VARIABLE_COOKIES]: (state, { cookies }: ActionOf<typeof setVariableCookies>) => ({
      ...state,
      cookies,
    }),
  },
  history: {
    startedBy: [SET_VARIABLE, REMOVE_VARIABLE, Type.BULK_UPDATE_VARIABLES],
    grouped: [SET_VARIABLE, REMOVE_VARIABLE],
    carryOver,
  },
};
