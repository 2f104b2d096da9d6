import { getFoundTargetSelector } from '../../../find/selectors/index.ts';
import {
  ALL_ATTR_PROPS_OPTIONS,
  ALLOWED_ASSERTABLE_CSS_PROPS,
  getVariableNameFromLoneVariablePattern,
  isMobileElementSelector,
} from '../../../model/page/index.ts';
import {
  type AssertStep,
  EMAIL_SELECTOR_ATTRIBUTES,
  explainUnchangingCheck,
  type TrainerStep,
} from '../../../model/steps/index.ts';
import { ExtractType } from '../../../model/steps/script/index.ts';
import { COOKIE_ATTRIBUTES } from '../../../trainer/store/actions/assertions.ts';
import type { SelectionTarget } from '../../../trainer/store/slices/selections.ts';
import type { VariableRecord } from '../../../trainer/store/slices/variables.ts';
import {
  type NameOfProperty,
  type PropertyOption,
  tellingProperties,
  toPropertyOptions,
  withoutValues,
} from '../forms/property-options.ts';
import type { AssertedThing, AssertionInputs } from './assertion-values.ts';

const locationProperties = 'href protocol host hostname port pathname search hash username password'.split(
  ' ',
);
const elementProperties = Object.keys(ALL_ATTR_PROPS_OPTIONS);

/** What there is to check, also where a saved step knows only its own property and the page is not at hand. */
const knownProperties: Partial<Record<AssertedThing, readonly string[]>> = {
  element: elementProperties,
  elements: elementProperties,
  location: locationProperties,
  cookie: COOKIE_ATTRIBUTES,
  email: EMAIL_SELECTOR_ATTRIBUTES,
};
/** The values are those of the page now, not those that a saved step expects. */
export const isFresh = (step: TrainerStep | undefined, { contextInfo }: SelectionTarget): boolean =>
  !step || contextInfo !== undefined;

/** Under which name an element's selector keeps what can be checked of it. */
const recordedProperties = {
  innerText: 'text',
  value: 'value',
  href: 'href',
  placeholder: 'placeholder',
  title: 'title_attr',
  alt: 'alt',
  className: 'class_name',
  id: 'id',
  name: 'name',
} as const;

/** What the element said when it was recorded, for whoever has no page at hand. */
function recordedValues({ findDescriptor }: SelectionTarget): Record<string, string> {
  const selector = findDescriptor && getFoundTargetSelector(findDescriptor);
  if (!selector || isMobileElementSelector(selector)) return {};
  const recorded = Object.entries(recordedProperties).flatMap(([property, key]) =>
    selector[key] ? [[property, selector[key]]] : [],
  );
  return { ...Object.fromEntries(recorded), tagName: selector.tag_name?.toUpperCase() ?? '' };
}

/** What the step finds its mail by is true of it in any case. */
const openAttributeOf = ({ findDescriptor }: SelectionTarget): string | undefined => {
  const { selector = findDescriptor?.emailSelector } = findDescriptor ?? {};
  return ['subject', 'body_text', 'from'].find(name => !selector?.[name]);
};

/** What people choose between. Of a mail, and in older steps, a property is read in a way of its own. */
const waysToRead: readonly string[] = [ExtractType.EXTRACT_CSS_PROPERTIES, ExtractType.EXTRACT_PROMPT];

/** What the form starts from: the step that is edited, and what the page says of the element. */
export function readAssertionInputs(
  step: TrainerStep | undefined,
  target: SelectionTarget,
  isMobile: boolean,
  nameOf: NameOfProperty,
  variables: readonly VariableRecord[] = [],
): AssertionInputs {
  const thing = (target.selectionType ?? 'element') as AssertedThing;
  const isElement = thing === 'element' || thing === 'elements';
  // Of a page it is the address itself, and not that of a link.
  const nameOfPart: NameOfProperty = name =>
    nameOf(thing === 'location' && name === 'href' ? 'address' : name);
  const isOpen = !isFresh(step, target) && !isMobile;
  const available = {
    availableAttributesProperties: toPropertyOptions(
      {
        ...withoutValues(isOpen ? knownProperties[thing] : []),
        ...(isOpen && isElement && recordedValues(target)),
        ...target.availableAttrProps,
      },
      nameOfPart,
    ),
    availableCssProperties: toPropertyOptions(
      {
        ...withoutValues(isOpen && isElement ? ALLOWED_ASSERTABLE_CSS_PROPS : []),
        ...target.availableCssProps,
      },
      name => name,
    ),
    selectionType: thing,
    isMobile,
  };
  if (!step) {
    const { availableAttributesProperties: options } = available;
    const telling = ['innerText', 'value', ...tellingProperties(options)];
    const says = options.some(({ value, attrValue }) => telling.includes(value) && attrValue);
    return {
      ...available,
      editingAssertion: false,
      assertType: isElement && !says ? 'present' : 'equals',
      expectedElementAttribute: thing === 'email' ? openAttributeOf(target) : undefined,
    };
  }
  const { aiPrompt, ...edited } = step as AssertStep;
  const selector = target.findDescriptor && getFoundTargetSelector(target.findDescriptor);
  // Another pick is what was asked for, and proposes what can change.
  const isUnchanging =
    !isOpen && explainUnchangingCheck(selector as never, edited.elementAttrProp, edited.assertionType);
  const { onlyFindByXPath, waitUntil } = edited.findOptions ?? {};
  // A script has the variable that somebody has chosen as a text that is nothing else.
  const expectedName = getVariableNameFromLoneVariablePattern(edited.expectedValue ?? '');
  const chosen = variables.find(({ humanizedName, name }) => (humanizedName ?? name) === expectedName);
  const withExpected = (options: readonly PropertyOption[]) =>
    options.map(option =>
      isOpen && option.value === edited.elementAttrProp
        ? { ...option, expected: edited.expectedValue }
        : option,
    );
  return {
    ...available,
    availableAttributesProperties: withExpected(available.availableAttributesProperties),
    availableCssProperties: withExpected(available.availableCssProperties),
    editingAssertion: true,
    assertType: edited.assertionType,
    assertTarget: chosen ? 'variable' : edited.assertionTarget,
    expectedElementAttribute: isUnchanging ? undefined : edited.elementAttrProp,
    expectedValue: isUnchanging ? undefined : (edited.expectedValue ?? ''),
    variable: chosen ?? (edited.variable as AssertionInputs['variable']),
    extractionType: waysToRead.includes(edited.extractionType)
      ? edited.extractionType
      : ExtractType.EXTRACT_ATTRIBUTE,
    caseInsensitive: edited.caseInsensitive,
    onFailure: edited.onFailure,
    elementScreenshot: edited.elementScreenshot,
    onlyFindByXPath,
    ...(waitUntil?.timeoutSeconds !== undefined && { waitSeconds: String(waitUntil.timeoutSeconds) }),
    userPrompt: aiPrompt?.userPrompt,
    metaPrompt: aiPrompt?.metaPrompt,
    criteria: aiPrompt?.criteria,
  };
}
