/*
 * Pairs the description of an attribute with the factory that builds its locator, so that other
 * code can get from an attribute to a way of finding elements by it. The records are gathered into
 * one list, from which those with identifier-like ids are filtered into a second. Two ready-made
 * locators by XPath, one of them with the tag added, close the module. All of this is set up once
 * on import, except the records for other attributes, which are made on demand.
 */
import { CompleteLocator } from '../locate/composite-locators.ts';
import { INVISIBLE_DECORATOR } from '../locate/decorators.ts';
import type { LocatorDetails } from '../types.ts';
import * as create from './locator-factories.ts';

/**
 * Reads the properties that a factory function carries. No locator is built here; that happens
 * when somebody calls locatorCreator, with decorators if wanted.
 */
function locatorDetails(locatorCreator: create.LocatorFactory): LocatorDetails {
  const { attributeDetails, canOnlyMatch } = locatorCreator;
  // The details are spread into a new flat object, so the shared attributeDetails stay unchanged.
  return { ...attributeDetails, locatorCreator, canOnlyMatch };
}

/**
 * The lists further down read these constants while the module loads, so a record has to be
 * declared above them. The order among the constants themselves means nothing; reports follow the
 * order of the list.
 */
export const ID_LOCATOR_DETAILS = locatorDetails(create.createIdLocator);
export const XPATH_LOCATOR_DETAILS = locatorDetails(create.createXpathLocator);
export const RELATIVE_XPATH_LOCATOR_DETAILS = locatorDetails(create.createRelativeXpathLocator);
/**
 * The default model never expects href or src in its consistent phase. In the exact phase it can,
 * if nothing names the element.
 */
export const HREF_LOCATOR_DETAILS = locatorDetails(create.createHrefLocator);
/**
 * Not exported: other modules get it through ALL_LOCATOR_CREATORS, where it is the entry for an
 * element's text.
 */
const ANY_TEXT_LOCATOR_DETAILS = locatorDetails(create.createAllTextAndTagTypeLocator);
/**
 * The records for short and long text are left out of ALL_LOCATOR_CREATORS, which has the one for
 * any text instead. Whoever needs the distinction has to import them by name.
 */
export const SHORT_TEXT_LOCATOR_DETAILS = locatorDetails(create.createShortTextAndTagTypeLocator);
export const LONG_TEXT_LOCATOR_DETAILS = locatorDetails(create.createLongTextAndTagTypeLocator);
export const SLOT_TEXT_LOCATOR_DETAILS = locatorDetails(create.createSlotTextAndTagTypeLocator);
export const NAME_LOCATOR_DETAILS = locatorDetails(create.createNameAndTagTypeLocator);
export const ALT_LOCATOR_DETAILS = locatorDetails(create.createAltAndTagTypeLocator);
export const CLASS_LOCATOR_DETAILS = locatorDetails(create.createClassNameAndTagTypeLocator);
export const INPUT_LABEL_LOCATOR_DETAILS = locatorDetails(create.createInputByLabelLocator);
export const FOR_ATTR_LOCATOR_DETAILS = locatorDetails(create.createForAttrAndTagTypeLocator);
export const FORM_LOCATOR_DETAILS = locatorDetails(create.createFormAndTagTypeLocator);
export const TYPE_LOCATOR_DETAILS = locatorDetails(create.createInputElementTypeAndTagTypeLocator);
export const PLACEHOLDER_LOCATOR_DETAILS = locatorDetails(create.createPlaceholderAndTagTypeLocator);
export const SRC_LOCATOR_DETAILS = locatorDetails(create.createSrcAndTagTypeLocator);
/**
 * The selector of a password field has no value to look for, since elementToSelector deletes it.
 */
export const VALUE_LOCATOR_DETAILS = locatorDetails(create.createValueAndTagTypeLocator);
export const VISIBLE_LOCATOR_DETAILS = locatorDetails(create.createVisibleLocator);
export const CLICKABLE_LOCATOR_DETAILS = locatorDetails(create.createClickableLocator);
/**
 * elementToSelector stores the box as strings of whole pixels, measured from the viewport.
 * Scrolling can therefore change x and y while width and height stay the same.
 */
export const BOUNDING_X_LOCATOR_DETAILS = locatorDetails(create.createBoundingXLocator);
export const BOUNDING_Y_LOCATOR_DETAILS = locatorDetails(create.createBoundingYLocator);
export const BOUNDING_WIDTH_LOCATOR_DETAILS = locatorDetails(create.createBoundingWidthLocator);
export const BOUNDING_HEIGHT_LOCATOR_DETAILS = locatorDetails(create.createBoundingHeightLocator);
/**
 * Width and height have records apart from those of the bounding box, and both pairs are listed.
 */
export const WIDTH_LOCATOR_DETAILS = locatorDetails(create.createWidthLocator);
export const HEIGHT_LOCATOR_DETAILS = locatorDetails(create.createHeightLocator);
export const STYLE_LOCATOR_DETAILS = locatorDetails(create.createStyleLocator);
/**
 * Separate from DATA_TARGET_LOCATOR_DETAILS: of the two names, only "data-target" is among the
 * identifier-like ids.
 */
export const TARGET_LOCATOR_DETAILS = locatorDetails(create.createTargetLocator);
export const DATA_AUTOMATION_ID_LOCATOR_DETAILS = locatorDetails(
  create.createDataAutomationIdAndTagTypeLocator,
);
export const OBJECT_ID_ATTRIBUTE_LOCATOR_DETAILS = locatorDetails(create.createObjectIdAndTagTypeLocator);
/**
 * An icon id plays two parts: it is among the identifier-like ids below, and the default model
 * accepts it as something that names an element.
 */
export const ICON_ID_ATTRIBUTE_LOCATOR_DETAILS = locatorDetails(create.createIconIdAndTagTypeLocator);
export const AUTOMATION_ID_LOCATOR_DETAILS = locatorDetails(create.createAutomationIdAndTagTypeLocator);
export const DATA_VERAZUD_ELEMENT_ID_LOCATOR_DETAILS = locatorDetails(
  create.createDataVerazudElementIdAndTagTypeLocator,
);
/**
 * The spellings data-test-id, data-testid and test-id are different attributes. Each needs its own
 * record, because an element may carry one without the others.
 */
export const DATA_TEST_ID_LOCATOR_DETAILS = locatorDetails(create.createDataTestIdAndTagTypeLocator);
export const DATA_TESTID_LOCATOR_DETAILS = locatorDetails(create.createDataTestidAndTagTypeLocator);
export const TEST_ID_LOCATOR_DETAILS = locatorDetails(create.createTestIdAndTagTypeLocator);
/**
 * Holds words meant for people, so the default model takes it as a name, and it is not among the
 * identifier-like ids.
 */
export const ARIA_LABEL_LOCATOR_DETAILS = locatorDetails(create.createAriaLabelAndTagTypeLocator);
/**
 * Concerns the element's own title attribute. The title field that elementToSelector fills in is
 * the title of the document.
 */
export const TITLE_LOCATOR_DETAILS = locatorDetails(create.createTitleAttrAndTagTypeLocator);
export const LABEL_LOCATOR_DETAILS = locatorDetails(create.createLabelAttrAndTagTypeLocator);
export const DATA_TRACKING_LOCATOR_DETAILS = locatorDetails(create.createDataTrackingAndTagTypeLocator);
export const NG_MODEL_LOCATOR_DETAILS = locatorDetails(create.createNgModelAndTagTypeLocator);
export const NG_SHOW_LOCATOR_DETAILS = locatorDetails(create.createNgShowAndTagTypeLocator);
/**
 * The values of aria-owns, aria-labelledby and aria-controls are ids of other elements and change
 * when those do. The default model does not expect them in its consistent phase.
 */
export const ARIA_OWNS_LOCATOR_DETAILS = locatorDetails(create.createAriaOwnsAndTagTypeLocator);
export const ARIA_LABELLED_BY_LOCATOR_DETAILS = locatorDetails(create.createAriaLabelledbyAndTagTypeLocator);
export const NG_CLASS_LOCATOR_DETAILS = locatorDetails(create.createNgClassAndTagTypeLocator);
export const ARIA_CONTROLS_LOCATOR_DETAILS = locatorDetails(create.createAriaControlsAndTagTypeLocator);
export const TABINDEX_LOCATOR_DETAILS = locatorDetails(create.createTabindexAndTagTypeLocator);
export const ROLE_LOCATOR_DETAILS = locatorDetails(create.createRoleAndTagTypeLocator);
export const MAXLENGTH_LOCATOR_DETAILS = locatorDetails(create.createMaxlengthAndTagTypeLocator);
export const AUTOCOMPLETE_LOCATOR_DETAILS = locatorDetails(create.createAutocompleteAndTagTypeLocator);
export const DATA_TARGET_LOCATOR_DETAILS = locatorDetails(create.createDataTargetAndTagTypeLocator);
export const DATA_VALUE_LOCATOR_DETAILS = locatorDetails(create.createDataValueAndTagTypeLocator);
export const DATA_ID_LOCATOR_DETAILS = locatorDetails(create.createDataIdAndTagTypeLocator);
export const DATA_NAME_LOCATOR_DETAILS = locatorDetails(create.createDataNameAndTagTypeLocator);
export const DATA_PROP_LOCATOR_DETAILS = locatorDetails(create.createDataPropAndTagTypeLocator);
export const INDEX_LOCATOR_DETAILS = locatorDetails(create.createIndexAndTagTypeLocator);
export const ITEM_LOCATOR_DETAILS = locatorDetails(create.createItemAndTagTypeLocator);
/**
 * Uses the same factory as the last entry of XPATH_OR_TAG_LOCATOR, there called with a decorator
 * and further arguments.
 */
export const TAG_NAME_LOCATOR_DETAILS = locatorDetails(create.createAnyByTagTypeLocator);

/** For an attribute that has no details of its own; its value stands among a selector's other attributes. */
export function createOtherAttributeLocatorDetails(attributeName: string): LocatorDetails {
  // The name doubles as the canonical id: "data-a" gives "data-a" for both. No selectorKey is set,
  // as the selector has no field for it.
  const details = { attributeCanonicalId: attributeName, attributeName };
  // Each call returns a new record, even for the same name, so compare such records by
  // attributeCanonicalId and not by identity.
  return locatorDetails(create.attributeLocatorFactory(details));
}

/** Every attribute once, as reports list them. */
export const ALL_LOCATOR_CREATORS: readonly LocatorDetails[] = [
  ANY_TEXT_LOCATOR_DETAILS,
  PLACEHOLDER_LOCATOR_DETAILS,
  VALUE_LOCATOR_DETAILS,
  INPUT_LABEL_LOCATOR_DETAILS,
  DATA_VERAZUD_ELEMENT_ID_LOCATOR_DETAILS,
  DATA_AUTOMATION_ID_LOCATOR_DETAILS,
  AUTOMATION_ID_LOCATOR_DETAILS,
  OBJECT_ID_ATTRIBUTE_LOCATOR_DETAILS,
  ICON_ID_ATTRIBUTE_LOCATOR_DETAILS,
  DATA_TEST_ID_LOCATOR_DETAILS,
  DATA_TESTID_LOCATOR_DETAILS,
  TEST_ID_LOCATOR_DETAILS,
  ARIA_LABEL_LOCATOR_DETAILS,
  HREF_LOCATOR_DETAILS,
  SRC_LOCATOR_DETAILS,
  ALT_LOCATOR_DETAILS,
  FOR_ATTR_LOCATOR_DETAILS,
  TITLE_LOCATOR_DETAILS,
  LABEL_LOCATOR_DETAILS,
  ID_LOCATOR_DETAILS,
  NAME_LOCATOR_DETAILS,
  CLASS_LOCATOR_DETAILS,
  FORM_LOCATOR_DETAILS,
  DATA_TRACKING_LOCATOR_DETAILS,
  NG_MODEL_LOCATOR_DETAILS,
  RELATIVE_XPATH_LOCATOR_DETAILS,
  XPATH_LOCATOR_DETAILS,
  TYPE_LOCATOR_DETAILS,
  NG_SHOW_LOCATOR_DETAILS,
  ARIA_OWNS_LOCATOR_DETAILS,
  ARIA_LABELLED_BY_LOCATOR_DETAILS,
  NG_CLASS_LOCATOR_DETAILS,
  ARIA_CONTROLS_LOCATOR_DETAILS,
  TABINDEX_LOCATOR_DETAILS,
  ROLE_LOCATOR_DETAILS,
  MAXLENGTH_LOCATOR_DETAILS,
  AUTOCOMPLETE_LOCATOR_DETAILS,
  TAG_NAME_LOCATOR_DETAILS,
  BOUNDING_X_LOCATOR_DETAILS,
  BOUNDING_Y_LOCATOR_DETAILS,
  BOUNDING_WIDTH_LOCATOR_DETAILS,
  BOUNDING_HEIGHT_LOCATOR_DETAILS,
  WIDTH_LOCATOR_DETAILS,
  HEIGHT_LOCATOR_DETAILS,
  STYLE_LOCATOR_DETAILS,
  TARGET_LOCATOR_DETAILS,
  VISIBLE_LOCATOR_DETAILS,
  CLICKABLE_LOCATOR_DETAILS,
  DATA_TARGET_LOCATOR_DETAILS,
  DATA_VALUE_LOCATOR_DETAILS,
  DATA_ID_LOCATOR_DETAILS,
  DATA_NAME_LOCATOR_DETAILS,
  DATA_PROP_LOCATOR_DETAILS,
  INDEX_LOCATOR_DETAILS,
  ITEM_LOCATOR_DETAILS,
  SLOT_TEXT_LOCATOR_DETAILS,
];

/** Attributes whose values look like identifiers and may or may not mean something; the service judges them. */
const identifierLikeIds = [
  'data-verazud-element-id',
  'data-automation-id',
  'objectid',
  'icon-id',
  'data-test-id',
  'data-testid',
  'test-id',
  'for',
  'title',
  'label',
  'id',
  'name',
  'class',
  'form',
  'data-tracking',
  'ng-model',
  'ng-show',
  'aria-owns',
  'aria-labelledby',
  'ng-class',
  'aria-controls',
  'autocomplete',
  'data-target',
  'data-value',
  'data-id',
  'data-name',
  'data-prop',
  'index',
  'item',
];

/**
 * Filtering keeps the order of ALL_LOCATOR_CREATORS, not that of the ids. An id that no record in
 * that list carries drops out without an error, so a new identifier-like attribute needs an entry
 * in both places.
 */
export const ADVANCED_ATTRIBUTE_EVALUATION_LOCATOR_CREATORS: readonly LocatorDetails[] =
  ALL_LOCATOR_CREATORS.filter(details => identifierLikeIds.includes(details.attributeCanonicalId));

/** Where a strategy looks that builds no locator of its own. */
export const XPATH_LOCATOR = new CompleteLocator([
  create.createXpathLocator([INVISIBLE_DECORATOR]),
  create.createRelativeXpathLocator([INVISIBLE_DECORATOR]),
]);

/** Shared by all: whoever decorates it takes a copy. */
export const XPATH_OR_TAG_LOCATOR = new CompleteLocator([
  create.createXpathLocator([INVISIBLE_DECORATOR]),
  create.createRelativeXpathLocator([INVISIBLE_DECORATOR]),
  create.createAnyByTagTypeLocator([INVISIBLE_DECORATOR], true, 1),
]);
