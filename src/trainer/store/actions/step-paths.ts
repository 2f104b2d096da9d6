import { isCustomFind, type StepIndex, StepType, type TrainerStep } from '../../../model/steps/index.ts';
import { isVornStepAdapter } from '../../../model/steps/script/index.ts';
import { getFormEditPath } from '../navigation.ts';

/** Steps whose form has another name than they have themselves. */
const forms: Partial<Record<string, string>> = {
  [StepType.ASSERT_VARIABLE]: 'assertion',
  [StepType.AWAIT_DOWNLOAD]: 'download',
  [StepType.CLICK]: 'find',
  [StepType.CLICK_HOLD]: 'find',
  [StepType.CREATE_VARIABLE]: 'variable',
  [StepType.DOUBLE_CLICK]: 'find',
  [StepType.DOWNLOAD_PDF]: 'download',
  [StepType.ENTER_AUTH_CODE]: 'auth-code',
  [StepType.ENTER_TEXT]: 'find',
  [StepType.EVALUATE_JS]: 'snippet',
  [StepType.EXECUTE_FLOW]: 'flow-parameters',
  [StepType.HOVER]: 'find',
  [StepType.KEYPRESS]: 'key-press',
  [StepType.OPEN_EMAIL]: 'email-step',
  [StepType.RELEASE]: 'find',
  [StepType.RIGHT_CLICK]: 'find',
  [StepType.SEND_HTTP_REQUEST]: 'http-request',
  [StepType.SET_FILES]: 'file-upload',
  [StepType.SET_ORIENTATION]: 'orientation',
};

function formOf(step: TrainerStep): string {
  // On a device a text goes in by other means than in a page.
  if (step.stepType === StepType.ENTER_TEXT && isVornStepAdapter(step)) return 'mobile-text';
  if (isCustomFind(step)) return 'custom-find';
  return forms[step.stepType] ?? step.stepType.replaceAll('_', '-');
}

/** Where the trainer window edits the step. No screen is there for one that has nothing to edit but its notes. */
export const getStepEditPath = (step: TrainerStep, stepIndex: StepIndex): string =>
  getFormEditPath(formOf(step), stepIndex);
