/*
 * Makes the functions that create element locators. The constants are built once, when the module
 * loads, and each is a function that also carries its attribute details and a canOnlyMatch flag,
 * so both can be read without creating a locator. A call constructs a fresh locator, passes on
 * limitByTag where the locator takes it, and returns what decorate gives for the list of
 * decorators. Factories for values that only serve matching skip the last two steps and return a
 * bare SelectorMatchingLocator.
 */
import {
  AnyByTagTypeLocator,
  AttributeAndTagTypeLocator,
  HrefLocator,
  IdLocator,
  SelectorMatchingLocator,
  SrcLocator,
} from '../locate/attribute-locators.ts';
import { DEFAULT_DECORATORS } from '../locate/decorators.ts';
import { InputByLabelLocator } from '../locate/label-locator.ts';
import { SlotTextAndTagTypeLocator, TextAndTagTypeLocator } from '../locate/text-locators.ts';
import { RelativeXpathLocator, XpathLocator } from '../locate/xpath-locators.ts';
import type { AttributeDetails, ElementLocator, LocatorDecorator, LocatorDetails } from '../types.ts';
import {
  ALT_ATTRIBUTE_DETAILS,
  ARIA_CONTROLS_ATTRIBUTE_DETAILS,
  ARIA_LABEL_ATTRIBUTE_DETAILS,
  ARIA_LABELLED_BY_ATTRIBUTE_DETAILS,
  ARIA_OWNS_ATTRIBUTE_DETAILS,
  AUTOCOMPLETE_ATTRIBUTE_DETAILS,
  AUTOMATION_ID_ATTRIBUTE_DETAILS,
  BOUNDING_HEIGHT_ATTRIBUTE_DETAILS,
  BOUNDING_WIDTH_ATTRIBUTE_DETAILS,
  BOUNDING_X_ATTRIBUTE_DETAILS,
  BOUNDING_Y_ATTRIBUTE_DETAILS,
  CLASS_ATTRIBUTE_DETAILS,
  CLICKABLE_ATTRIBUTE_DETAILS,
  DATA_AUTOMATION_ID_ATTRIBUTE_DETAILS,
  DATA_ID_ATTRIBUTE_DETAILS,
  DATA_NAME_ATTRIBUTE_DETAILS,
  DATA_PROP_ATTRIBUTE_DETAILS,
  DATA_TARGET_ATTRIBUTE_DETAILS,
  DATA_TEST_ID_ATTRIBUTE_DETAILS,
  DATA_TESTID_ATTRIBUTE_DETAILS,
  DATA_TRACKING_ATTRIBUTE_DETAILS,
  DATA_VALUE_ATTRIBUTE_DETAILS,
  DATA_VERAZUD_ELEMENT_ID_ATTRIBUTE_DETAILS,
  FOR_ATTRIBUTE_DETAILS,
  FORM_ATTRIBUTE_DETAILS,
  HEIGHT_ATTRIBUTE_DETAILS,
  HREF_ATTRIBUTE_DETAILS,
  ICON_ID_ATTRIBUTE_DETAILS,
  ID_ATTRIBUTE_DETAILS,
  INDEX_ATTRIBUTE_DETAILS,
  INPUT_LABEL_ATTRIBUTE_DETAILS,
  ITEM_ATTRIBUTE_DETAILS,
  LABEL_ATTRIBUTE_DETAILS,
  MAXLENGTH_ATTRIBUTE_DETAILS,
  NAME_ATTRIBUTE_DETAILS,
  NG_CLASS_ATTRIBUTE_DETAILS,
  NG_MODEL_ATTRIBUTE_DETAILS,
  NG_SHOW_ATTRIBUTE_DETAILS,
  OBJECT_ID_ATTRIBUTE_DETAILS,
  PLACEHOLDER_ATTRIBUTE_DETAILS,
  RELATIVE_XPATH_ATTRIBUTE_DETAILS,
  ROLE_ATTRIBUTE_DETAILS,
  SELECTOR_TEXT_ATTRIBUTE_DETAILS,
  SLOT_TEXT_ATTRIBUTE_DETAILS,
  SRC_ATTRIBUTE_DETAILS,
  STYLE_ATTRIBUTE_DETAILS,
  TABINDEX_ATTRIBUTE_DETAILS,
  TAG_NAME_ATTRIBUTE_DETAILS,
  TARGET_ATTRIBUTE_DETAILS,
  TEST_ID_ATTRIBUTE_DETAILS,
  TITLE_ATTRIBUTE_DETAILS,
  TYPE_ATTRIBUTE_DETAILS,
  VALUE_ATTRIBUTE_DETAILS,
  VISIBLE_ATTRIBUTE_DETAILS,
  WIDTH_ATTRIBUTE_DETAILS,
  XPATH_ATTRIBUTE_DETAILS,
} from './attribute-details.ts';

/** Builds a new locator each time, and knows the attribute that it locates by. */
export interface LocatorFactory extends Pick<LocatorDetails, 'canOnlyMatch'> {
  /**
   * An omitted or undefined list means the default decorators, whereas an empty list is passed on
   * as it is. The matcher-only factories ignore both arguments.
   */
  (decorators?: readonly LocatorDecorator[], limitByTag?: boolean): ElementLocator;
  /**
   * Does not identify a factory: the three for selector text below share one details object.
   */
  readonly attributeDetails: AttributeDetails;
}

/** Recorded texts up to this length are often shared by several elements, so they are weighed apart. */
const maxShortTextLength = 6;

/** What a locator gets that is created without a list of decorators. */
function getDecorators(): readonly LocatorDecorator[] {
  return DEFAULT_DECORATORS;
}

/**
 * Turns a constructor call into a factory. The callback gets only limitByTag, so a further
 * argument has to be bound inside it, as the short and long text factories do.
 * createAnyByTagTypeLocator is put together by hand because its maxElements comes from the caller.
 */
function factory(
  attributeDetails: AttributeDetails,
  create: (limitByTag?: boolean) => ElementLocator,
): LocatorFactory {
  // Decorating comes last and its result is what the caller gets. To combine the default
  // decorators with a tag limit, a caller passes undefined first: build(undefined, true).
  const build = (decorators = getDecorators(), limitByTag?: boolean) =>
    create(limitByTag).decorate(decorators);
  return Object.assign(build, { attributeDetails, canOnlyMatch: false });
}

/** For attributes that are found by their markup. */
export function attributeLocatorFactory(details: AttributeDetails, locatorType?: string): LocatorFactory {
  // Without a locatorType the constructor receives undefined in that place; of the factories
  // below, only those for name and class pass one.
  return factory(details, limitByTag => new AttributeAndTagTypeLocator(details, locatorType, limitByTag));
}

/** For recorded values that only tell how well a candidate matches. */
function matcherOnlyFactory(details: AttributeDetails): LocatorFactory {
  // Takes no parameters, so decorators and limitByTag have no effect here and the locator stays
  // undecorated. The assertion on selectorKey only satisfies the compiler: it is up to the caller
  // to pass details that have one.
  const build = () => new SelectorMatchingLocator(details, details.selectorKey!);
  // A function with fewer parameters still fits LocatorFactory, so the flag is what tells these
  // factories from the others without a call.
  return Object.assign(build, { attributeDetails: details, canOnlyMatch: true });
}

export const createIdLocator = factory(ID_ATTRIBUTE_DETAILS, limitByTag => new IdLocator(limitByTag));
export const createHrefLocator = factory(HREF_ATTRIBUTE_DETAILS, limitByTag => new HrefLocator(limitByTag));
export const createAllTextAndTagTypeLocator = factory(
  SELECTOR_TEXT_ATTRIBUTE_DETAILS,
  limitByTag => new TextAndTagTypeLocator(limitByTag),
);
/**
 * The bounds are 1 and 6: a recorded 'Submit' with its 6 characters belongs here, an empty text
 * neither here nor to the next factory.
 */
export const createShortTextAndTagTypeLocator = factory(
  SELECTOR_TEXT_ATTRIBUTE_DETAILS,
  limitByTag => new TextAndTagTypeLocator(limitByTag, 1, maxShortTextLength),
);
/**
 * Starts at 6 + 1 = 7 and has no upper bound, so 'Continue' with 8 characters belongs here.
 * Deriving the bound from the constant keeps the two ranges adjacent, without overlap or gap, when
 * the constant changes.
 */
export const createLongTextAndTagTypeLocator = factory(
  SELECTOR_TEXT_ATTRIBUTE_DETAILS,
  limitByTag => new TextAndTagTypeLocator(limitByTag, maxShortTextLength + 1),
);
export const createSlotTextAndTagTypeLocator = factory(
  SLOT_TEXT_ATTRIBUTE_DETAILS,
  limitByTag => new SlotTextAndTagTypeLocator(limitByTag),
);
/**
 * The callback takes no parameter, so a tag limit from the caller has no effect here, nor in the
 * two xpath factories below.
 */
export const createInputByLabelLocator = factory(
  INPUT_LABEL_ATTRIBUTE_DETAILS,
  () => new InputByLabelLocator(),
);
export const createXpathLocator = factory(XPATH_ATTRIBUTE_DETAILS, () => new XpathLocator());
export const createRelativeXpathLocator = factory(
  RELATIVE_XPATH_ATTRIBUTE_DETAILS,
  () => new RelativeXpathLocator(),
);

/** Only a tag that at most `maxElements` elements have locates them. */
export const createAnyByTagTypeLocator = Object.assign(
  (decorators = getDecorators(), _limitByTag?: boolean, maxElements?: number): ElementLocator =>
    new AnyByTagTypeLocator(maxElements).decorate(decorators),
  { attributeDetails: TAG_NAME_ATTRIBUTE_DETAILS, canOnlyMatch: false },
);

/**
 * This and the next nine factories have canOnlyMatch set and return undecorated locators. Moving
 * one of them to attributeLocatorFactory would change both, and with them how code that goes by
 * the flag treats it.
 */
export const createVisibleLocator = matcherOnlyFactory(VISIBLE_ATTRIBUTE_DETAILS);
export const createClickableLocator = matcherOnlyFactory(CLICKABLE_ATTRIBUTE_DETAILS);
export const createBoundingXLocator = matcherOnlyFactory(BOUNDING_X_ATTRIBUTE_DETAILS);
export const createBoundingYLocator = matcherOnlyFactory(BOUNDING_Y_ATTRIBUTE_DETAILS);
export const createBoundingWidthLocator = matcherOnlyFactory(BOUNDING_WIDTH_ATTRIBUTE_DETAILS);
export const createBoundingHeightLocator = matcherOnlyFactory(BOUNDING_HEIGHT_ATTRIBUTE_DETAILS);
export const createWidthLocator = matcherOnlyFactory(WIDTH_ATTRIBUTE_DETAILS);
export const createHeightLocator = matcherOnlyFactory(HEIGHT_ATTRIBUTE_DETAILS);
export const createStyleLocator = matcherOnlyFactory(STYLE_ATTRIBUTE_DETAILS);
export const createTargetLocator = matcherOnlyFactory(TARGET_ATTRIBUTE_DETAILS);

/**
 * The locatorType is a plain string, which does not follow when this constant is renamed.
 */
export const createNameAndTagTypeLocator = attributeLocatorFactory(
  NAME_ATTRIBUTE_DETAILS,
  'NameAndTagTypeLocator',
);
export const createAltAndTagTypeLocator = attributeLocatorFactory(ALT_ATTRIBUTE_DETAILS);
/**
 * Here the locatorType has another form than the constant's name, so neither can be derived from
 * the other.
 */
export const createClassNameAndTagTypeLocator = attributeLocatorFactory(
  CLASS_ATTRIBUTE_DETAILS,
  'ClassAndTagNameLocator',
);
export const createForAttrAndTagTypeLocator = attributeLocatorFactory(FOR_ATTRIBUTE_DETAILS);
export const createFormAndTagTypeLocator = attributeLocatorFactory(FORM_ATTRIBUTE_DETAILS);
export const createInputElementTypeAndTagTypeLocator = attributeLocatorFactory(TYPE_ATTRIBUTE_DETAILS);
export const createPlaceholderAndTagTypeLocator = attributeLocatorFactory(PLACEHOLDER_ATTRIBUTE_DETAILS);
/**
 * Goes through factory because it builds a SrcLocator in place of the AttributeAndTagTypeLocator
 * that its neighbours use.
 */
export const createSrcAndTagTypeLocator = factory(
  SRC_ATTRIBUTE_DETAILS,
  limitByTag => new SrcLocator(limitByTag),
);
export const createValueAndTagTypeLocator = attributeLocatorFactory(VALUE_ATTRIBUTE_DETAILS);
export const createDataAutomationIdAndTagTypeLocator = attributeLocatorFactory(
  DATA_AUTOMATION_ID_ATTRIBUTE_DETAILS,
);
export const createObjectIdAndTagTypeLocator = attributeLocatorFactory(OBJECT_ID_ATTRIBUTE_DETAILS);
export const createIconIdAndTagTypeLocator = attributeLocatorFactory(ICON_ID_ATTRIBUTE_DETAILS);
export const createAutomationIdAndTagTypeLocator = attributeLocatorFactory(AUTOMATION_ID_ATTRIBUTE_DETAILS);
export const createDataVerazudElementIdAndTagTypeLocator = attributeLocatorFactory(
  DATA_VERAZUD_ELEMENT_ID_ATTRIBUTE_DETAILS,
);
/**
 * Differs from the next constant only in the case of one letter. Each has its own details, so they
 * are separate factories, and importing one for the other would still compile.
 */
export const createDataTestIdAndTagTypeLocator = attributeLocatorFactory(DATA_TEST_ID_ATTRIBUTE_DETAILS);
export const createDataTestidAndTagTypeLocator = attributeLocatorFactory(DATA_TESTID_ATTRIBUTE_DETAILS);
export const createTestIdAndTagTypeLocator = attributeLocatorFactory(TEST_ID_ATTRIBUTE_DETAILS);
export const createAriaLabelAndTagTypeLocator = attributeLocatorFactory(ARIA_LABEL_ATTRIBUTE_DETAILS);
export const createTitleAttrAndTagTypeLocator = attributeLocatorFactory(TITLE_ATTRIBUTE_DETAILS);
export const createLabelAttrAndTagTypeLocator = attributeLocatorFactory(LABEL_ATTRIBUTE_DETAILS);
export const createDataTrackingAndTagTypeLocator = attributeLocatorFactory(DATA_TRACKING_ATTRIBUTE_DETAILS);
export const createNgModelAndTagTypeLocator = attributeLocatorFactory(NG_MODEL_ATTRIBUTE_DETAILS);
export const createNgShowAndTagTypeLocator = attributeLocatorFactory(NG_SHOW_ATTRIBUTE_DETAILS);
export const createAriaOwnsAndTagTypeLocator = attributeLocatorFactory(ARIA_OWNS_ATTRIBUTE_DETAILS);
export const createAriaLabelledbyAndTagTypeLocator = attributeLocatorFactory(
  ARIA_LABELLED_BY_ATTRIBUTE_DETAILS,
);
export const createNgClassAndTagTypeLocator = attributeLocatorFactory(NG_CLASS_ATTRIBUTE_DETAILS);
export const createAriaControlsAndTagTypeLocator = attributeLocatorFactory(ARIA_CONTROLS_ATTRIBUTE_DETAILS);
export const createTabindexAndTagTypeLocator = attributeLocatorFactory(TABINDEX_ATTRIBUTE_DETAILS);
export const createRoleAndTagTypeLocator = attributeLocatorFactory(ROLE_ATTRIBUTE_DETAILS);
export const createMaxlengthAndTagTypeLocator = attributeLocatorFactory(MAXLENGTH_ATTRIBUTE_DETAILS);
export const createAutocompleteAndTagTypeLocator = attributeLocatorFactory(AUTOCOMPLETE_ATTRIBUTE_DETAILS);
export const createDataTargetAndTagTypeLocator = attributeLocatorFactory(DATA_TARGET_ATTRIBUTE_DETAILS);
export const createDataValueAndTagTypeLocator = attributeLocatorFactory(DATA_VALUE_ATTRIBUTE_DETAILS);
export const createDataIdAndTagTypeLocator = attributeLocatorFactory(DATA_ID_ATTRIBUTE_DETAILS);
export const createDataNameAndTagTypeLocator = attributeLocatorFactory(DATA_NAME_ATTRIBUTE_DETAILS);
export const createDataPropAndTagTypeLocator = attributeLocatorFactory(DATA_PROP_ATTRIBUTE_DETAILS);
export const createIndexAndTagTypeLocator = attributeLocatorFactory(INDEX_ATTRIBUTE_DETAILS);
export const createItemAndTagTypeLocator = attributeLocatorFactory(ITEM_ATTRIBUTE_DETAILS);
