/*
 * Replaces the inputs of the session's test with a given list. Patterns in the defaults are first
 * made canonical against the known and the newly declared variables, then the list is put in order
 * of use. The new journey goes into the session and, after it, into the variables' state. The
 * change is counted last, against the session as it was read before both dispatches.
 */
import {
  canonicalizeVariablePatternsInObject,
  findVariables,
  removeUserNamespace,
  VariableType,
} from '../../../model/page/index.ts';
import { type Thunk, trackSegmentEvent } from '../action.ts';
import { getPresentVariableState, getTrainingSessionState } from '../selectors.ts';
import { updateTrainingSession } from '../slices/training.ts';
import { initializeVariables } from '../slices/variables.ts';
import { byName, getUsableVariablesAsList } from '../variable-lists.ts';
import { summarizeDataDrivenVariableChanges } from './session-configuration.ts';

/** What a test takes in; the name stands in the user's namespace. */
export interface DataDrivenVariable {
  name: string;
  default_value: string;
}

/** Takes effect at once, and is stored with the next save. */
export const saveDataDrivenVariables =
  (list: DataDrivenVariable[]): Thunk =>
  (dispatch, getState) => {
    const declared = list.map(({ name }) => ({
      name,
      humanizedName: removeUserNamespace(name),
      variableType: VariableType.INPUT,
    }));
    const known = getUsableVariablesAsList(getPresentVariableState(getState()).variables);
    // Declared variables stand last because byName keeps the last of two equal names, so a
    // declaration wins over a known variable.
    const inputs = inOrderOfUse(canonicalizeVariablePatternsInObject(byName([...known, ...declared]), list));
    const session = getTrainingSessionState(getState());
    const journey = { ...session.journey, variables: { ...session.journey.variables, inputs } };
    dispatch(updateTrainingSession({ journey }));
    dispatch(initializeVariables({ ...session, journey }));
    const changes = summarizeDataDrivenVariableChanges(session, { ...session, journey });
    dispatch(trackSegmentEvent('Razarevo Data Driven Variables Changed', changes));
  };

/** Values are worked out one after another, and a default may refer to another variable of the list. */
function inOrderOfUse(list: readonly DataDrivenVariable[]): DataDrivenVariable[] {
  const seen = new Set<DataDrivenVariable>();
  const add = (variable: DataDrivenVariable): DataDrivenVariable[] => {
    // Marked before its references are followed, so two defaults that refer to each other end the
    // recursion.
    if (seen.has(variable)) return [];
    seen.add(variable);
    const used = findVariables(variable.default_value);
    // The added dots compare whole name parts: a use of "user.cart.total" needs "user.cart", but
    // "user.cartoon" does not.
    const needed = list.filter(({ name }) => used.some(other => `${other}.`.startsWith(`${name}.`)));
    return [...needed.flatMap(add), variable];
  };
  return list.flatMap(add);
}
