/*
 * Chooses how a step is opened for editing. A table keyed by step type holds the kinds that need
 * their own preparation or a separate window; other steps go to the find form if they have a find,
 * or else straight to their edit path. The chosen function returns a thunk, which is dispatched in
 * turn.
 */
import {
  type CreateVariableStep,
  isStepWithFind,
  type StepIndex,
  StepType,
  type TrainerStep,
} from '../../../model/steps/index.ts';
import type { Thunk } from '../action.ts';
import { trainerNavigation } from '../navigation.ts';
import { editAssertionStep } from './assertions.ts';
import { editEnterAuthCodeStep } from './auth-codes.ts';
import { launchDatabaseQueryEditor } from './database-queries.ts';
import { editEmailSelector } from './emails.ts';
import { editFindStep } from './finds.ts';
import { launchRequestEditor } from './http-steps.ts';
import { prepareStateForEditStep } from './snippets.ts';
import { getStepEditPath } from './step-paths.ts';
import { editCreateVariableStep } from './variables.ts';

/** Each takes the steps of its kind, which a method's type accepts. */
type Edit = { open(stepIndex: StepIndex, step: TrainerStep): Thunk }['open'];

/** Kinds whose form needs more than its path. */
const edits: Partial<Record<string, Edit>> = {
  [StepType.ASSERTION]: (index, step) => editAssertionStep(index, step),
  [StepType.ASSERT_VARIABLE]: (index, step) => editAssertionStep(index, step),
  [StepType.CREATE_VARIABLE]: (index, step: CreateVariableStep) => editCreateVariableStep(index, step),
  // The editor gets only the index, which ends up in the path its window opens on; the step itself
  // is not handed over.
  [StepType.DATABASE_QUERY]: index => launchDatabaseQueryEditor(index),
  [StepType.ENTER_AUTH_CODE]: index => editEnterAuthCodeStep(index),
  [StepType.OPEN_EMAIL]: (index, step) => editEmailSelector(index, step),
  [StepType.SEND_HTTP_REQUEST]: index => launchRequestEditor(index),
  // The state is prepared before the navigation, so that it is in place when the form's path is
  // opened.
  [StepType.EVALUATE_JS]: (index, step) => dispatch => {
    dispatch(prepareStateForEditStep(step));
    dispatch(openPath(index, step));
  },
};

const openPath: Edit = (stepIndex, step) => dispatch => {
  dispatch(trainerNavigation(getStepEditPath(step, stepIndex)));
};

/** Opens the form of the step, whatever its kind. */
export const editStep =
  (stepIndex: StepIndex, step: TrainerStep): Thunk =>
  dispatch => {
    // The table comes first, so an assertion opens through editAssertionStep even where
    // isStepWithFind would accept it too. A step type missing from the table yields undefined and
    // falls through to the check for a find.
    const edit = edits[step.stepType] ?? (isStepWithFind(step) ? editFindStep : openPath);
    dispatch(edit(stepIndex, step));
  };
