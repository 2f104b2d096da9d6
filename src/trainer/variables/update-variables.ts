import { namespace, ownMember, VariableType } from '../../model/page/index.ts';
import {
  convertInitialVariablesToNamespace,
  importAndGetUserDefinedVariables,
} from '../../model/page/template/index.ts';
import type { JourneyFlows, StepIndex } from '../../model/steps/index.ts';
import type { StoreAction, Thunk } from '../store/action.ts';
import { getFlowSteps, getPresentRecordingState, getPresentVariableState } from '../store/selectors.ts';
import {
  deleteVariableFromSession,
  REMOVE_VARIABLE,
  saveVariableToSession,
  type VariableRecord,
  type VariableState,
} from '../store/slices/variables.ts';
import type { RootState } from '../store/state.ts';
import { getUsableVariablesAsList } from '../store/variable-lists.ts';
import { plainVariables } from '../store/variables/session-variables.ts';
import { mapCreateVariableStepsToVariableNames } from './created-variables.ts';
import { updateFlowParameterMapping } from './flow-parameters.ts';

/**
 * Brings the session's variables in line with the steps: what a step creates is there, and what no step creates any
 * more goes, or is again what the test declares. After an undo this must add no undo step, else redo is lost.
 */
export const updateVariables =
  ({ withoutUndoStep = false } = {}): Thunk =>
  (dispatch, getState) => {
    const { flowSteps, nextStepIndex } = getPresentRecordingState(getState());
    const isInLine = () => {
      const { variables, cursor } = inLine.get(flowSteps) ?? {};
      return variables === getPresentVariableState(getState()).variables && cursor === nextStepIndex;
    };
    if (isInLine()) return;
    const apply = () => {
      const changes = changesForSteps(getState());
      for (const change of changes) dispatch(withoutUndoStep ? { ...change, withoutUndoStep } : change);
      return changes;
    };
    // What a flow declares shows again once a step's variable of that name is gone.
    if (apply().some(({ type }) => type === REMOVE_VARIABLE)) apply();
    dispatch(updateFlowParameterMapping());
    inLine.set(flowSteps, {
      variables: getPresentVariableState(getState()).variables,
      cursor: nextStepIndex,
    });
  };

/** For a list of steps, which variables belong to it: neither changes once it is in a state. */
const inLine = new WeakMap<JourneyFlows, { variables: object; cursor: StepIndex }>();

function changesForSteps(state: RootState): StoreAction[] {
  const { variables, userDefinedVariables, initial } = getPresentVariableState(state);
  const created = mapCreateVariableStepsToVariableNames(state);
  const current = new Map(getUsableVariablesAsList(variables).map(variable => [variable.name, variable]));
  const declared = new Map(Object.entries({ ...inputsOfFlows(state), ...userDefinedVariables }));
  const names = new Set([...declared.keys(), ...created.keys(), ...current.keys()]);

  return [...names].flatMap(name => {
    const variable = current.get(name);
    const creation = created.get(name);
    const first = creation?.createStepIndices[0];
    const asCreated = creation && { ...creation.variable, flowStepIndex: first! };
    if (!variable) return saveVariableToSession((asCreated ?? declared.get(name))!);
    if (asCreated) {
      if (variable.variableType === VariableType.INPUT && !hasStep(variable)) {
        // Until its step has run, the steps before it read what the test declares.
        const { value, maskDisplay } = variable;
        return saveVariableToSession({ ...asCreated, value, ...(maskDisplay && { maskDisplay }) });
      }
      // Where its step stands now says which steps can use it; that is no edit of its own.
      return isAt(variable, first!)
        ? []
        : saveVariableToSession({ ...variable, flowStepIndex: first! }, true);
    }
    if (isGiven(variable)) return [];
    const declaration = givenAtFirst(initial, name) ?? declared.get(name);
    return declaration ? saveVariableToSession(declaration) : deleteVariableFromSession(name);
  });
}

/** A row of a data table and an environment have the say over what the test declares. */
function givenAtFirst(initial: VariableState['initial'], name: string): VariableRecord | undefined {
  const entry = ownMember(initial, name);
  return entry && (convertInitialVariablesToNamespace({ [name]: entry })[name] as VariableRecord);
}

/** What the flows of the test declare and the session does not have yet. */
function inputsOfFlows(state: RootState): Record<string, VariableRecord> {
  const flows = Object.values(getFlowSteps(state).importedFlowInfo).map(({ flow }) => flow);
  const declaring = flows.filter(flow => flow?.variables?.inputs?.length);
  if (!declaring.length) return {};
  const known = namespace(plainVariables(getPresentVariableState(state).variables));
  return Object.assign({}, ...declaring.map(flow => importAndGetUserDefinedVariables(flow, known)));
}

const isAt = ({ flowStepIndex }: VariableRecord, index: number[]): boolean =>
  Array.isArray(flowStepIndex) && String(flowStepIndex) === String(index);

const hasStep = ({ flowStepIndex }: VariableRecord): boolean =>
  Array.isArray(flowStepIndex) && flowStepIndex.length > 0;

/** From the session itself and not from a step that may have gone. */
const isGiven = (variable: VariableRecord): boolean =>
  variable.variableType === VariableType.LOOP_INDEX ||
  (variable.variableType === VariableType.INPUT && !hasStep(variable));
