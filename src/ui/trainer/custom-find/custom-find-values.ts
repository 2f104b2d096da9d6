/*
 * Translates between a stored step and the flat values of the custom find form, and validates
 * those values. On opening, a step is spread into form fields; on saving, the values become a find
 * descriptor, a variable record or the item of an action. The descriptor is shared by these paths
 * and decides whether the query still stands for the element found before. Whether the find type
 * counts elements runs through all of it, because a set of elements offers a number where a single
 * one offers properties.
 */
import {
  ALL_ATTR_PROPS_OPTIONS,
  ALLOWED_ASSERTABLE_CSS_PROPS,
  addUserNamespace,
  FindType,
  LegacyVariableSource,
  uuidV4,
  VariableType,
} from '../../../model/page/index.ts';
import { type CreateVariableStep, deepCopy, type FlowItem, StepType } from '../../../model/steps/index.ts';
import type { SelectionTarget } from '../../../trainer/store/slices/selections.ts';
import type { VariableRecord } from '../../../trainer/store/slices/variables.ts';
import { invalid } from '../../kit/form.tsx';
import type { SelectOption } from '../../kit/types.ts';
import {
  type AssertionInputs,
  type AssertionValues,
  startingValues,
  validateComparison,
} from '../assertion/assertion-values.ts';
import {
  type ActionInputs,
  startingActionInputs,
  validateActionInputs,
  withAction,
} from '../find-one/find-one-values.ts';
import type { EditedStep } from '../forms/edited-step.ts';
import type { NameOfProperty } from '../forms/property-options.ts';
import { wrongVariableName } from '../forms/variable-name.ts';
import { keysOfString, toKeyString } from '../key-press/key-strings.ts';

/** What the step does, and what the recorder calls it. */
export interface CustomFindAction extends SelectOption {
  value: string;
  /**
   * Absent for the check and the variable, which are built by other means. actionItem writes it as
   * both the action and the listener of the step.
   */
  action?: string;
}

/**
 * Holds the fields of all actions at once, whichever is chosen. The action type decides which of
 * them are validated and saved, so what was typed for one action can remain while another is
 * selected.
 */
export interface CustomFindValues extends AssertionValues, ActionInputs {
  findType: SelectOption;
  selectorType: SelectOption;
  selectorPattern: string;
  actionType: CustomFindAction;
  keyString: string;
  variableName: string;
  /**
   * Comes from an edited assertion. The variable that a step creates is not kept here but in
   * variableName and elementAttrProp.
   */
  variable?: VariableRecord | undefined;
}

/** The property of an assertion or a variable that is no property of any element. */
const COUNT = 'count';

export const countsElements = (findType: string): boolean => findType === FindType.FIND_ALL;
export const createsVariable = (actionType: string): boolean => actionType === StepType.CREATE_VARIABLE;

/** What an assertion on found elements can be about: nobody knows yet what the page says. */
export function targetOfFind(findType: string): SelectionTarget {
  // The property names matter and their values are left blank. A list of CSS names becomes an
  // object with those names as keys, the shape that a target picked on the page has too.
  return countsElements(findType)
    ? { selectionType: 'elements', availableAttrProps: { [COUNT]: '' } }
    : {
        selectionType: 'element',
        availableAttrProps: ALL_ATTR_PROPS_OPTIONS,
        availableCssProps: Object.fromEntries(ALLOWED_ASSERTABLE_CSS_PROPS.map(name => [name, ''])),
      };
}

interface Choices {
  findTypes: readonly SelectOption[];
  selectorTypes: readonly SelectOption[];
  /** By the value of the find type. */
  actions: Readonly<Record<string, readonly CustomFindAction[]>>;
}

/**
 * Works without a step as well: the first find type, the first action offered for it, a CSS query
 * and empty texts. A saved choice that is not among the options falls back in the same way.
 */
export function customFindInitialValues(
  step: EditedStep | undefined,
  { findTypes, selectorTypes, actions }: Choices,
  assertion: AssertionInputs,
  nameOf: NameOfProperty,
): CustomFindValues {
  const { type, primarySelectors = {} } = step?.findDescriptor ?? {};
  const findType = findTypes.find(({ value }) => value === type) ?? findTypes[0]!;
  const offered = actions[findType.value] ?? [];
  // The CSS query wins if both are present. With an XPath alone, XPath is selected; with neither,
  // CSS is, with an empty pattern.
  const { css_query, xpath } = primarySelectors;
  const made =
    step?.stepType === StepType.CREATE_VARIABLE ? (step as CreateVariableStep).variable : undefined;
  // Spread after the starting values of the assertion, so a created variable's property replaces
  // the default that they set for elementAttrProp.
  const property: string | undefined = made?.property;
  return {
    ...startingValues(assertion),
    ...startingActionInputs(step),
    ...(property && { elementAttrProp: { value: property, text: nameOf(property) } }),
    ...(step?.stepType === StepType.ASSERTION && { variable: step.variable }),
    findType,
    selectorType: selectorTypes.find(({ value }) => value === (css_query || !xpath ? 'css_query' : 'xpath'))!,
    selectorPattern: css_query ?? xpath ?? '',
    actionType: offered.find(({ value }) => value === step?.stepType) ?? offered[0]!,
    keyString: toKeyString(step?.keyInfoArray ?? []),
    variableName: made?.humanizedName ?? '',
  };
}

/** The element that was found with the same query is kept. */
export function findDescriptorOf(values: CustomFindValues, step?: EditedStep) {
  const { findType, selectorType, selectorPattern } = values;
  const before = step?.findDescriptor;
  // Both the find type and the query under the chosen selector type must match. Changing '.open'
  // from first to last therefore gives a new descriptor with a new uuid, while saving without such
  // a change returns the old object with its found element. For a changed query each call makes
  // another uuid, so a caller that needs one identity should call once.
  const primarySelectors = { [selectorType.value]: selectorPattern };
  const isSame =
    before?.type === findType.value && before.primarySelectors?.[selectorType.value] === selectorPattern;
  return isSame
    ? before
    : { type: findType.value, primarySelectors, foundElementSelectors: { uuid: uuidV4() } };
}

export function variableOf(values: CustomFindValues, target: SelectionTarget): VariableRecord {
  // The typed name stays in humanizedName, which is what the form reads back, while name carries
  // the user namespace. A count has no property; a single element falls back to innerText, the
  // same default the property field shows.
  const { variableName, elementAttrProp, findType } = values;
  return {
    name: addUserNamespace(variableName),
    humanizedName: variableName,
    value: '',
    target,
    ...(countsElements(findType.value)
      ? { variableType: VariableType.ELEMENT_COUNT, source: LegacyVariableSource.ELEMENT_COUNT }
      : {
          variableType: VariableType.ELEMENT_PROPERTY,
          source: LegacyVariableSource.ELEMENT_PROP,
          property: elementAttrProp?.value || 'innerText',
        }),
  };
}

/** The item of a step that acts on the found element. */
export function actionItem(values: CustomFindValues, step?: EditedStep): EditedStep & FlowItem {
  const { actionType, keyString } = values;
  // Copied deeply because the assignment below would otherwise write into the step that came from
  // the store. Fields not named there are kept from the old step.
  const copy = deepCopy(step ?? {}) as EditedStep & FlowItem;
  Object.assign(copy, {
    stepType: actionType.value,
    action: actionType.action,
    listener: actionType.action,
    findDescriptor: findDescriptorOf(values, step),
    ...(actionType.value === StepType.KEYPRESS && {
      keyInfoArray: keysOfString(keyString, step?.keyInfoArray ?? []),
    }),
  });
  return withAction(copy, actionType.value, values);
}

/**
 * An empty object means that nothing is wrong.
 */
type Errors = Partial<Record<keyof CustomFindValues, string>>;

const problem = (name: string) => invalid(`trainer:custom.find.${name}`);

/**
 * Looks only at the chosen action, so a leftover in the field of another action cannot block
 * saving.
 */
function validateAction(values: CustomFindValues, savedValue?: string): Errors {
  const { actionType, variableName, keyString } = values;
  if (createsVariable(actionType.value)) {
    if (!variableName) return { variableName: problem('variable.name.required') };
    const message = wrongVariableName(variableName);
    return message ? { variableName: message } : {};
  }
  if (actionType.value === StepType.ASSERTION) return validateComparison(values, savedValue);
  if (actionType.value === StepType.KEYPRESS && !keyString) return { keyString: invalid('required') };
  return validateActionInputs(actionType.value, values);
}

/** What a variable brings into a query is known only when the step runs. */
function isReadable({ selectorType, selectorPattern: query }: CustomFindValues): boolean {
  if (query.includes('{{')) return true;
  try {
    // The browser's own parsers decide, without searching the page: an XPath is compiled but not
    // evaluated, and a selector runs on an empty fragment. 'table .open' finds nothing there and
    // passes, while 'div[' throws and is reported.
    if (selectorType.value === 'xpath') document.createExpression(query);
    else document.createDocumentFragment().querySelector(query);
    return true;
  } catch {
    return false;
  }
}

const wrongQuery = (values: CustomFindValues): string | undefined => {
  // Checked first so that a query of nothing but spaces is reported as missing and not as invalid.
  if (!values.selectorPattern.trim()) return problem('selector.pattern.required');
  return isReadable(values) ? undefined : problem('selector.pattern.invalid');
};

/**
 * Query and action are checked independently, so both messages can show at once. A correct query
 * adds no key at all.
 */
export const validateCustomFind = (values: CustomFindValues, savedValue?: string): Errors => ({
  ...(wrongQuery(values) && { selectorPattern: wrongQuery(values)! }),
  ...validateAction(values, savedValue),
});
