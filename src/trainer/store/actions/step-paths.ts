import { isCustomFind, type StepIndex, StepType, type TrainerStep } from '../../../model/steps/index.ts';
import { isVornStepAdapter } from '../../../model/steps/script/index.ts';
import {
  getAccessibilityCheckEditPath,
  getAssertionEditPath,
  getCustomFindEditPath,
  getDatabaseQueryEditPath,
  getDeepLinkEditPath,
  getDownloadEditPath,
  getEchoEditPath,
  getEmailStepEditPath,
  getEnterAuthCodeEditPath,
  getFileUploadEditPath,
  getFindEditPath,
  getFlowParametersPath,
  getHttpRequestEditorEditPath,
  getKeyPressEditPath,
  getMobileTextEditPath,
  getOrientationEditPath,
  getPushFileEditPath,
  getRemoveCookieEditPath,
  getScrollEditPath,
  getSelectEditPath,
  getSetCookieEditPath,
  getSnippetEditPath,
  getTapEditPath,
  getVariablesEditPath,
  getViewportEditPath,
  getVisitUrlEditPath,
  getWaitEditPath,
} from '../navigation.ts';

/** By kind of step. What has no path here has nothing to edit but its notes. */
const editPaths: Partial<Record<string, (stepIndex: StepIndex) => string>> = {
  [StepType.ACCESSIBILITY_CHECK]: getAccessibilityCheckEditPath,
  [StepType.ASSERTION]: getAssertionEditPath,
  [StepType.ASSERT_VARIABLE]: getAssertionEditPath,
  [StepType.AWAIT_DOWNLOAD]: getDownloadEditPath,
  [StepType.CLICK]: getFindEditPath,
  [StepType.CLICK_HOLD]: getFindEditPath,
  [StepType.CREATE_VARIABLE]: getVariablesEditPath,
  [StepType.DATABASE_QUERY]: getDatabaseQueryEditPath,
  [StepType.DOUBLE_CLICK]: getFindEditPath,
  [StepType.DOWNLOAD]: getDownloadEditPath,
  [StepType.DOWNLOAD_PDF]: getDownloadEditPath,
  [StepType.ECHO]: getEchoEditPath,
  [StepType.ENTER_AUTH_CODE]: getEnterAuthCodeEditPath,
  [StepType.ENTER_TEXT]: getFindEditPath,
  [StepType.EVALUATE_JS]: getSnippetEditPath,
  [StepType.EXECUTE_FLOW]: getFlowParametersPath,
  [StepType.HOVER]: getFindEditPath,
  [StepType.KEYPRESS]: getKeyPressEditPath,
  [StepType.OPEN_DEEP_LINK]: getDeepLinkEditPath,
  [StepType.OPEN_EMAIL]: getEmailStepEditPath,
  [StepType.PUSH_FILE]: getPushFileEditPath,
  [StepType.RELEASE]: getFindEditPath,
  [StepType.REMOVE_COOKIE]: getRemoveCookieEditPath,
  [StepType.RIGHT_CLICK]: getFindEditPath,
  [StepType.SCROLL]: getScrollEditPath,
  [StepType.SELECT]: getSelectEditPath,
  [StepType.SEND_HTTP_REQUEST]: getHttpRequestEditorEditPath,
  [StepType.SET_COOKIE]: getSetCookieEditPath,
  [StepType.SET_FILES]: getFileUploadEditPath,
  [StepType.SET_ORIENTATION]: getOrientationEditPath,
  [StepType.SET_VIEWPORT]: getViewportEditPath,
  [StepType.TAP]: getTapEditPath,
  [StepType.VISIT_URL]: getVisitUrlEditPath,
  [StepType.WAIT]: getWaitEditPath,
};

/** Where the trainer window edits the step; nothing for a step without a form. */
export function getStepEditPath(step: TrainerStep, stepIndex: StepIndex): string | undefined {
  // On a device a text goes in by other means than in a page.
  const isMobileText = step.stepType === StepType.ENTER_TEXT && isVornStepAdapter(step);
  if (isMobileText) return getMobileTextEditPath(stepIndex);
  return isCustomFind(step) ? getCustomFindEditPath(stepIndex) : editPaths[step.stepType]?.(stepIndex);
}
