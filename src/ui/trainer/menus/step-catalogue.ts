import { OverlayHighlightType } from '../../../mobile/shared/vocabulary.ts';
import { ElseStep, EndStep } from '../../../model/steps/index.ts';
import type { KeyAfter } from '../../../shell/channels/text-keys.ts';
import { GENERATIVE_AI } from '../../../trainer/store/account-features.ts';
import type { StoreAction, Thunk } from '../../../trainer/store/action.ts';
import { addAccessibilityCheckStep } from '../../../trainer/store/actions/accessibility.ts';
import { addAssertionStep } from '../../../trainer/store/actions/assertions.ts';
import { addEnterAuthCodeStep } from '../../../trainer/store/actions/auth-codes.ts';
import {
  insertRemoveCookieStep,
  insertSetCookieStep,
  saveClearCookiesStep,
} from '../../../trainer/store/actions/cookies.ts';
import { launchDatabaseQueryEditor } from '../../../trainer/store/actions/database-queries.ts';
import { addEchoStep } from '../../../trainer/store/actions/echo.ts';
import { addFindStep } from '../../../trainer/store/actions/finds.ts';
import { launchRequestEditor } from '../../../trainer/store/actions/http-steps.ts';
import { openInboxViewer, showVariablesView } from '../../../trainer/store/actions/secondary-windows.ts';
import { addSetFilesStep } from '../../../trainer/store/actions/set-files.ts';
import {
  addUseVariableStep,
  selectTargetElementForVariable,
} from '../../../trainer/store/actions/use-variables.ts';
import { addCreateVariableStep } from '../../../trainer/store/actions/variables.ts';
import * as paths from '../../../trainer/store/navigation.ts';
import { recordFlowItem } from '../../../trainer/store/requests/recording.ts';
import {
  saveElseConditionalStep,
  saveEndConditionalStep,
} from '../../../trainer/store/slices/recording-state/conditionals.ts';
import type { IconName } from '../../kit/icons.ts';
import { createFlowToName } from '../steps/new-flow.ts';

/** What the session allows now. */
export interface AddStepFlags {
  /** A replay runs. */
  disableEdit: boolean;
  /** There is no test browser in which an element could be picked. */
  editInApp: boolean;
  /** The service finds elements by a description: nobody has to pick them. */
  findsByLooks: boolean;
  useVariableActive: boolean;
  startFlowActive: boolean;
  insertFlowActive: boolean;
}

export interface AddStepTools {
  dispatch: (action: StoreAction | Thunk<unknown>) => void;
  handleClose: () => void;
  showImportFlows: () => void;
  /** The session's credentials have one-time codes. */
  hasOneTimeCodes: boolean;
}

/** A step that people add without doing it in the page. Its words are the texts "trainer.add.<id>". */
export interface CatalogueStep {
  id: Exclude<KeyAfter<'trainer.add.'>, `${string}.description${string}`>;
  /** Where its form is; it is offered once there is one. */
  path?: () => string;
  action?: (tools: AddStepTools) => void;
  isActive?: (flags: AddStepFlags) => boolean;
  /** All kinds of tests without it. */
  testTypes?: readonly string[];
  /** Of the account: only the service can say whether it has such a thing. */
  feature?: string;
  icon?: IconName;
  helpDoc?: string;
  options?: readonly CatalogueStep[];
}

const BROWSER = ['browser'];
const MOBILE = ['mobile'];

const opens =
  (open: () => Thunk<unknown> | StoreAction) =>
  ({ dispatch }: AddStepTools) =>
    dispatch(open());
/** By the name under which it is registered. */
const form = (name: string) => {
  const path = () => paths.getFormCreationPath(name);
  return { path, action: opens(() => paths.trainerNavigation(path())) };
};
const picksElement = ({ editInApp }: AddStepFlags) => !editInApp;

/** Steps without anything to choose are recorded at once. */
const recordBranch =
  (track: () => StoreAction, Step: typeof ElseStep | typeof EndStep) =>
  ({ dispatch, handleClose }: AddStepTools) => {
    dispatch(track());
    dispatch(recordFlowItem({ listener: Step.getStepType() }));
    dispatch(paths.trainerNavigation(paths.getRootPath()));
    handleClose();
  };

const variables: CatalogueStep = {
  id: 'variable',
  icon: 'variable',
  helpDoc: 'adding-variables',
  options: [
    { id: 'variable.create', path: paths.getVariablesCreationPath, action: opens(addCreateVariableStep) },
    {
      id: 'variable.use',
      path: paths.getUseVariablePath,
      action: opens(addUseVariableStep),
      isActive: flags => flags.useVariableActive,
    },
    { id: 'variable.view', path: paths.getVariablesViewInProgressPath, action: opens(showVariablesView) },
  ],
};

const conditions: CatalogueStep = {
  id: 'conditions',
  icon: 'condition',
  helpDoc: 'conditional-steps',
  options: [
    { id: 'if', ...form('conditional-if') },
    { id: 'else.if', ...form('conditional-else-if') },
    // Of no use to anybody who can't begin a condition.
    {
      id: 'else',
      path: paths.getConditionalIfCreationPath,
      action: recordBranch(saveElseConditionalStep, ElseStep),
    },
    {
      id: 'end',
      path: paths.getConditionalIfCreationPath,
      action: recordBranch(saveEndConditionalStep, EndStep),
    },
  ],
};

const flows: CatalogueStep = {
  id: 'flows',
  icon: 'flow',
  helpDoc: 'using-reusable-flows-in-the-trainer',
  options: [
    {
      id: 'flow.start',
      isActive: flags => flags.startFlowActive,
      action: ({ dispatch, handleClose }) => {
        dispatch(createFlowToName());
        handleClose();
      },
    },
    {
      id: 'flow.insert',
      isActive: flags => flags.insertFlowActive,
      action: ({ showImportFlows }) => showImportFlows(),
    },
  ],
};

const cookies: CatalogueStep = {
  id: 'cookies',
  icon: 'cookie-bite',
  testTypes: BROWSER,
  options: [
    { id: 'cookie.set', path: paths.getSetCookieCreationPath, action: opens(insertSetCookieStep) },
    { id: 'cookie.remove', path: paths.getRemoveCookieCreationPath, action: opens(insertRemoveCookieStep) },
    {
      id: 'cookie.clear',
      action: ({ dispatch, handleClose }) => {
        dispatch(saveClearCookiesStep());
        handleClose();
      },
    },
  ],
};

const emails: CatalogueStep = {
  id: 'emails',
  icon: 'mail',
  helpDoc: 'testing-emails',
  options: [
    { id: 'email.create', ...form('email') },
    {
      id: 'email.use',
      path: paths.getUseEmailPath,
      isActive: picksElement,
      action: ({ dispatch }) => {
        dispatch(selectTargetElementForVariable(OverlayHighlightType.TextFields));
        dispatch(paths.trainerNavigation(paths.getUseEmailPath()));
      },
    },
    { id: 'email.inbox', path: paths.getInboxViewerInProgressPath, action: opens(openInboxViewer) },
  ],
};

/** In the order in which they are shown, by the headings above them. */
export const stepCatalogue: readonly { group: string; steps: readonly CatalogueStep[] }[] = [
  {
    group: 'check',
    steps: [
      {
        id: 'assertion',
        icon: 'assertion',
        helpDoc: 'adding-assertions',
        path: paths.getAssertionCreationPath,
        action: opens(addAssertionStep),
        isActive: picksElement,
      },
      {
        id: 'accessibility',
        icon: 'accessibility',
        testTypes: BROWSER,
        path: paths.getAccessibilityCheckCreationPath,
        action: opens(addAccessibilityCheckStep),
      },
    ],
  },
  {
    group: 'page',
    steps: [
      { id: 'visit', icon: 'browser', testTypes: BROWSER, ...form('visit-url') },
      { id: 'viewport', icon: 'monitor', testTypes: BROWSER, ...form('viewport') },
      {
        id: 'find',
        icon: 'find',
        testTypes: BROWSER,
        path: paths.getCustomFindCreationPath,
        action: opens(addFindStep),
      },
      {
        id: 'tap',
        icon: 'click',
        testTypes: MOBILE,
        ...form('tap'),
        isActive: flags => picksElement(flags) || flags.findsByLooks,
      },
      { id: 'scroll', icon: 'drag', testTypes: MOBILE, ...form('scroll') },
      { id: 'deep.link', icon: 'link', testTypes: MOBILE, ...form('deep-link') },
      { id: 'push.file', icon: 'file_upload', testTypes: MOBILE, ...form('push-file') },
      {
        id: 'files',
        icon: 'file_upload',
        testTypes: BROWSER,
        path: paths.getFileUploadCreationPath,
        action: opens(addSetFilesStep),
        isActive: picksElement,
      },
      {
        id: 'auth.code',
        icon: 'one_time_code',
        path: paths.getEnterAuthCodeCreationPath,
        action: ({ dispatch, hasOneTimeCodes }) => dispatch(addEnterAuthCodeStep(hasOneTimeCodes)),
        isActive: picksElement,
      },
      cookies,
    ],
  },
  {
    group: 'order',
    steps: [
      {
        id: 'waits',
        icon: 'clock',
        options: [
          { id: 'wait', ...form('wait') },
          { id: 'wait.until', ...form('wait-until'), isActive: picksElement },
        ],
      },
      conditions,
      flows,
      { id: 'prompt', icon: 'ai_stars_gradient', feature: GENERATIVE_AI.id, ...form('generated-steps') },
      { id: 'echo', icon: 'message', path: paths.getEchoCreationPath, action: opens(addEchoStep) },
    ],
  },
  {
    group: 'data',
    steps: [
      variables,
      emails,
      {
        id: 'request',
        icon: 'send',
        path: paths.getHttpRequestEditorCreationPath,
        action: opens(() => launchRequestEditor()),
      },
      {
        id: 'query',
        icon: 'database',
        path: paths.getDatabaseQueryCreationPath,
        action: opens(() => launchDatabaseQueryEditor()),
      },
      { id: 'javascript', icon: 'code', testTypes: BROWSER, ...form('snippet') },
    ],
  },
];

/** Also at the top of the menu. */
export const favoriteSteps: readonly string[] = ['assertion', 'visit', 'tap', 'javascript', 'request'];
