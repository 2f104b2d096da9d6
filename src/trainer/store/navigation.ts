import type { StepIndex } from '../../model/steps/index.ts';
import type { StoreAction } from './action.ts';

const TRAINER_NAVIGATION = 'TRAINER_NAVIGATION';

/** Moves the trainer window to one of its paths, whichever process dispatches it. */
export const trainerNavigation = (path: string, search?: string): StoreAction => ({
  type: TRAINER_NAVIGATION,
  navigationRequest: { path, ...(search !== undefined && { search }) },
});

export enum TrainerRootPathOption {
  browser = '/trainer',
  mobile = '/mobileTrainer',
}

let root: string = TrainerRootPathOption.browser;

/** Below this path lie the step list and the forms that this process names. */
export function updateTrainerRootPath(option: TrainerRootPathOption): void {
  root = option;
}

/** The step list. */
export const getRootPath = (): string => root;

/** A step index as one segment of a path. */
const stepIndexToSegment = (index: StepIndex): string => index.join('.');
export const stepIndexFromSegment = (segment: string): StepIndex => segment.split('.').map(Number);

const view = (name: string) => () => `${root}/${name}`;
/** The screen in which steps of a kind are made and edited, under the name by which `registerForm` has it. */
export const getFormCreationPath = (form: string): string => `${root}/${form}/create`;
const creation = (form: string) => () => getFormCreationPath(form);
export const getFormEditPath = (form: string, index: StepIndex): string =>
  `${root}/${form}/edit/${stepIndexToSegment(index)}`;
const edit = (form: string) => (index: StepIndex) => getFormEditPath(form, index);

export const getTestDetailsPath = view('test-details');
export const getNewBranchPath = view('new-branch');
export const getInboxViewerInProgressPath = view('inbox-viewer-in-progress');
export const getVariablesViewInProgressPath = view('variables-view-in-progress');
/** The window of a snippet's code; the step tells which variables there are. */
export const getCodeEditorPath = (index?: StepIndex): string =>
  `${root}/code-editor${index ? `/${stepIndexToSegment(index)}` : ''}`;
export const getDatabaseQueryEditorInProgressPath = view('database-query-editor-in-progress');
export const getHttpRequestEditorInProgressPath = view('http-request-editor-in-progress');
export const getPdfTestPromptPath = view('pdf-test/prompt');
export const getPdfTestPreparingPath = view('pdf-test/preparing');
export const getPdfTestErrorPath = view('pdf-test/error');

export const getAssertionCreationPath = creation('assertion');
export const getAssertionEditPath = edit('assertion');
export const getCustomFindCreationPath = creation('custom-find');
export const getCustomFindEditPath = edit('custom-find');
export const getFindCriteriaEditPath = edit('find-criteria');
export const getVariablesCreationPath = creation('variable');
export const getVariablesEditPath = edit('variable');
export const getUseVariablePath = creation('use-variable');
export const getSnippetCreationPath = creation('snippet');
export const getEchoCreationPath = creation('echo');
export const getEchoEditPath = edit('echo');
export const getEnterAuthCodeCreationPath = creation('auth-code');
export const getEnterAuthCodeEditPath = edit('auth-code');
export const getAccessibilityCheckCreationPath = creation('accessibility-check');
export const getAccessibilityCheckEditPath = edit('accessibility-check');
export const getHttpRequestEditorCreationPath = creation('http-request');
export const getHttpRequestEditorEditPath = edit('http-request');
export const getDatabaseQueryCreationPath = creation('database-query');
export const getDatabaseQueryEditPath = edit('database-query');
export const getSetCookieCreationPath = creation('set-cookie');
export const getRemoveCookieCreationPath = creation('remove-cookie');
export const getConditionalIfCreationPath = creation('conditional-if');
export const getConditionalElseIfCreationPath = creation('conditional-else-if');
export const getFileUploadCreationPath = creation('file-upload');
export const getFileUploadEditPath = edit('file-upload');
export const getDownloadEditPath = edit('download');
export const getWaitCreationPath = creation('wait');
export const getWaitUntilCreationPath = creation('wait-until');
export const getViewportCreationPath = creation('viewport');
export const getVisitUrlCreationPath = creation('visit-url');
export const getStepAnnotationsPath = edit('annotations');
export const getFlowParametersPath = edit('flow-parameters');
export const getAddEmailPath = creation('email');
export const getUseEmailPath = creation('use-email');
export const getEmailStepCreatePath = creation('email-step');
export const getEmailStepEditPath = edit('email-step');

export const getDeepLinkCreatePath = creation('deep-link');
export const getPushFileCreatePath = creation('push-file');
export const getScrollCreatePath = creation('scroll');
export const getTapCreatePath = creation('tap');
