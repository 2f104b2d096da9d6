import {
  ALL_ATTR_PROPS_OPTIONS,
  ALLOWED_ASSERTABLE_CSS_PROPS,
  convertToNormalizedFindEmailDescriptor,
  isEmailFindDescriptor,
  textOf,
} from '../../../model/page/index.ts';
import { literalText } from '../../../model/page/template/index.ts';
import {
  type AnyFind,
  type AssertStep,
  AssertVariableStep,
  type FlowItem,
  isCustomFind,
  type StepIndex,
  type TrainerStep,
} from '../../../model/steps/index.ts';
import { ExtractType } from '../../../model/steps/script/index.ts';
import type { StoreAction, Thunk } from '../action.ts';
import { request } from '../background-requests.ts';
import {
  getAssertionCreationPath,
  getAssertionEditPath,
  getCustomFindEditPath,
  getRootPath,
  trainerNavigation,
} from '../navigation.ts';
import { type GivenAssertion, recordSelection } from '../requests/recording.ts';
import { getTrainingTestType, isMobileTrainingSession } from '../selectors.ts';
import { cancelConditionalStep, saveIfConditionalStep } from '../slices/recording-state/conditionals.ts';
import {
  activateSelection,
  cancelSelection,
  type PageCookie,
  type SelectionTarget,
  setSelectionTarget,
  setSelectionTargetBackground,
} from '../slices/selections.ts';
import { leaveForm, openForm, tracked } from './forms.ts';
import { clearMobileElementHighlight } from './mobile.ts';

const listeners: Record<string, string> = {
  email: 'assert-email',
  cookie: 'assert-cookie',
  location: 'location',
};

/** Who records what an assertion form saves; a variable has no find at all. */
function getListenerFromFindDescriptor(findDescriptor: AnyFind): string {
  if (!findDescriptor) return AssertVariableStep.getStepType();
  return listeners[findDescriptor.type] ?? 'mouse-select';
}

/** A variable has no element; the other fields are the same. */
type Assertion = TrainerStep &
  Partial<
    Pick<
      AssertStep,
      | 'elementAttrProp'
      | 'expectedValue'
      | 'extractionType'
      | 'findDescriptor'
      | 'findOptions'
      | 'selectionType'
    >
  >;

const determineNavigationPath = (step: Assertion, stepIndex: StepIndex): string =>
  isCustomFind(step) ? getCustomFindEditPath(stepIndex) : getAssertionEditPath(stepIndex);

function targetOfStep({
  elementAttrProp,
  expectedValue,
  findDescriptor,
  findOptions,
  selectionType,
  extractionType,
}: Assertion): SelectionTarget {
  const checked = elementAttrProp ? { [elementAttrProp]: expectedValue } : {};
  const isPrompt = extractionType === ExtractType.EXTRACT_PROMPT;
  const isStyle = extractionType === ExtractType.EXTRACT_CSS_PROPERTIES;
  const { url } = (findDescriptor ?? {}) as { url?: string };
  return {
    listener: getListenerFromFindDescriptor(findDescriptor),
    findDescriptor,
    findOptions,
    selectionType,
    ...(isStyle && { availableCssProps: checked }),
    ...(!isStyle && !isPrompt && { availableAttrProps: checked }),
    ...(url !== undefined && { url }),
  };
}

/** Opens an existing assertion in its form. */
export const editAssertionStep =
  (stepIndex: StepIndex, step: Assertion): Thunk =>
  dispatch => {
    dispatch(setSelectionTargetBackground(targetOfStep(step)));
    const path = determineNavigationPath(step, stepIndex);
    dispatch(openForm(path, tracked('EDIT_ASSERTION_STEP', 'Razarevo Assertion Edited')));
  };

/** An assertion about what another step has found: everything can be checked, and nothing is known of it yet. */
export function createAssertionAgainstFindDescriptor(given: AnyFind): Thunk {
  const findDescriptor = isEmailFindDescriptor(given) ? convertToNormalizedFindEmailDescriptor(given) : given;
  const { selector_type, tag_name } = findDescriptor?.selector ?? {};
  const target: SelectionTarget = {
    listener: getListenerFromFindDescriptor(findDescriptor),
    findDescriptor,
    selectionType: (selector_type ?? tag_name) ? 'element' : undefined,
    availableAttrProps: ALL_ATTR_PROPS_OPTIONS,
    availableCssProps: Object.fromEntries(ALLOWED_ASSERTABLE_CSS_PROPS.map(name => [name, ''])),
  };
  return dispatch => {
    dispatch(setSelectionTargetBackground(target));
    const event = 'Razarevo Assertion Create From Existing Step';
    const action = tracked('CREATE_ASSERTION_STEP_FROM_ANOTHER_STEP', event);
    dispatch(openForm(getAssertionCreationPath(), action));
  };
}

/** What the assertion form gives and the step keeps under the same name. */
const assertionFields = [
  'caseInsensitive',
  'onFailure',
  'elementScreenshot',
  'extractionType',
  'wrapInConditional',
  'wrapInConditionalType',
  'metaPrompt',
  'userPrompt',
  'criteria',
] as const;

/** What the form says of the picked element, as it is recorded. */
export const toAssertionItem = (target: SelectionTarget, given: GivenAssertion): FlowItem => ({
  // Devices do not say how an element was picked.
  listener: getListenerFromFindDescriptor(target.findDescriptor),
  ...target,
  expectedValue: given.expectedValue,
  assertedAttrProp: given.elementAttrProp?.value,
  variable: given.variable,
  assertion: {
    ...Object.fromEntries(assertionFields.map(field => [field, given[field]])),
    type: given.assertionType,
    target: given.assertionTarget,
  },
});

/** What the assertion form gives, with the element that it was opened for. */
export const saveAssertionStep =
  (assertion: GivenAssertion, target?: SelectionTarget, stepIndex?: StepIndex): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const state = getState();
    // The form stays until the recording has taken it.
    await dispatch(
      recordSelection({
        target: target ?? state.selections.target,
        index: stepIndex,
        selectionParameters: { assertion },
      }),
    );
    dispatch(trainerNavigation(getRootPath()));
    dispatch(
      assertion.wrapInConditional
        ? saveIfConditionalStep('assertionBased', target && assertion.listener)
        : tracked('SAVE_ASSERTION_STEP', 'Razarevo Assertion Saved'),
    );
    if (isMobileTrainingSession(state)) dispatch(clearMobileElementHighlight());
  };

/** The user picks the element, or chooses something else to check. */
export const addAssertionStep = (): Thunk => (dispatch, getState) => {
  dispatch(openForm(getAssertionCreationPath(), tracked('ADD_ASSERTION_STEP', 'Razarevo Assertion Added')));
  dispatch(activateSelection(getTrainingTestType(getState()), 'assert'));
};

export const cancelAssertionStep = (): Thunk => (dispatch, getState) => {
  dispatch(leaveForm(tracked('CANCEL_ASSERTION_STEP', 'Razarevo Assertion Cancelled')));
  dispatch(cancelSelection());
  dispatch(cancelConditionalStep());
  if (isMobileTrainingSession(getState())) dispatch(clearMobileElementHighlight());
};

/** The address of the page that is shown now. */
export const assertAgainstLocation = request('B_GET_ADDRESS_FOR_ASSERTION');

/** The user chooses among the cookies that the page has now. */
export const assertAgainstCookie = request('B_GET_COOKIES_FOR_ASSERTION');

export const COOKIE_ATTRIBUTES = [
  'value',
  'domain',
  'path',
  'expires',
  'httpOnly',
  'secure',
  'sameSite',
] as const satisfies (keyof PageCookie)[];

/** One of the cookies that the page has now. */
export const assertOnCookie = (cookie: PageCookie): StoreAction =>
  setSelectionTarget({
    selectionType: 'cookie',
    listener: 'assert-cookie',
    findDescriptor: { type: 'cookie', cookieSelector: { name: literalText(cookie.name) } },
    availableAttrProps: Object.fromEntries(COOKIE_ATTRIBUTES.map(name => [name, textOf(cookie[name])])),
  });

/** The page as a whole, which only a model can judge. */
export const assertOnPage = (): StoreAction =>
  setSelectionTarget({
    selectionType: 'viewport',
    listener: 'mouse-select',
    findDescriptor: { type: 'viewport' },
  });

export const assertAgainstVariable = (): StoreAction =>
  setSelectionTarget({
    selectionType: 'variable',
    listener: AssertVariableStep.getStepType(),
  });
