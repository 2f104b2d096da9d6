import { canonicalizeVariablePatternsInObject, namespace } from '../../model/page/index.ts';
import {
  type FlowItem,
  refuseUnreadableStep,
  type Snippet,
  type StepIndex,
} from '../../model/steps/index.ts';
import { FlowActionTypes, segmentEventPayload, type Thunk } from '../store/action.ts';
import { getPresentVariableState, isEditingInApp } from '../store/selectors.ts';
import { plainVariables } from '../store/variables/session-variables.ts';
import { returnToFailedStep, warnIfPickedElsewhere } from './edited-step.ts';
import { withShownValues } from './shown-values.ts';

/** Fails, with the reason, for a step that could not be opened again. */
export const refuseUnreadableItem =
  (item: FlowItem): Thunk =>
  (_, getState) => {
    const { snippets, variables } = getState();
    const known = namespace(plainVariables(variables.present.variables));
    refuseUnreadableStep(item, known, snippets.latestByInvariantId as Record<string, Snippet>);
  };

/**
 * Makes a step of the item: before the cursor, or in place of the step at the index. The cursor goes past a new
 * step, unless the caller runs the step itself and gives false.
 */
export const placeFlowItem =
  (item: FlowItem, index?: StepIndex, noPlaybackAfterInsert = true): Thunk =>
  (dispatch, getState) => {
    dispatch(refuseUnreadableItem(item));
    const state = getState();
    const { variables } = getPresentVariableState(state);
    const isInApp = isEditingInApp(state);
    dispatch({
      type: FlowActionTypes.RECORD_FLOW_ITEM,
      item: canonicalizeVariablePatternsInObject(variables, withShownValues(item, state, index)),
      index,
      advanceCursorAfterInsert: !index && (isInApp || noPlaybackAfterInsert),
      variables,
      meta: segmentEventPayload('Razarevo Step Recorded', {
        stepAction: item.action,
        stepListener: item.listener,
        stepIndex: index,
        isEditingInApp: isInApp,
      }),
    });
    if (!index) return;
    dispatch(returnToFailedStep(index));
    dispatch(warnIfPickedElsewhere(item, index));
  };
