import { CompleteLocator } from '../locate/composite-locators.ts';
import { INVISIBLE_DECORATOR } from '../locate/decorators.ts';
import type { LocatorDetails } from '../types.ts';
import {
  attributeLocatorFactory,
  createAllTextAndTagTypeLocator,
  createAltAndTagTypeLocator,
  createAnyByTagTypeLocator,
  createAriaControlsAndTagTypeLocator,
  createAriaLabelAndTagTypeLocator,
  createAriaLabelledbyAndTagTypeLocator,
  createAriaOwnsAndTagTypeLocator,
  createAutocompleteAndTagTypeLocator,
  createAutomationIdAndTagTypeLocator,
  createBoundingHeightLocator,
  createBoundingWidthLocator,
  createBoundingXLocator,
  createBoundingYLocator,
  createClassNameAndTagTypeLocator,
  createClickableLocator,
  createDataAutomationIdAndTagTypeLocator,
  createDataIdAndTagTypeLocator,
  createDataNameAndTagTypeLocator,
  createDataPropAndTagTypeLocator,
  createDataTargetAndTagTypeLocator,
  createDataTestIdAndTagTypeLocator,
  createDataTestidAndTagTypeLocator,
  createDataTrackingAndTagTypeLocator,
  createDataValueAndTagTypeLocator,
  createDataVerazudElementIdAndTagTypeLocator,
  createForAttrAndTagTypeLocator,
  createFormAndTagTypeLocator,
  createHeightLocator,
  createHrefLocator,
  createIconIdAndTagTypeLocator,
  createIdLocator,
  createIndexAndTagTypeLocator,
  createInputByLabelLocator,
  createInputElementTypeAndTagTypeLocator,
  createItemAndTagTypeLocator,
  createLabelAttrAndTagTypeLocator,
  createLongTextAndTagTypeLocator,
  createMaxlengthAndTagTypeLocator,
  createNameAndTagTypeLocator,
  createNgClassAndTagTypeLocator,
  createNgModelAndTagTypeLocator,
  createNgShowAndTagTypeLocator,
  createObjectIdAndTagTypeLocator,
  createPlaceholderAndTagTypeLocator,
  createRelativeXpathLocator,
  createRoleAndTagTypeLocator,
  createShortTextAndTagTypeLocator,
  createSlotTextAndTagTypeLocator,
  createSrcAndTagTypeLocator,
  createStyleLocator,
  createTabindexAndTagTypeLocator,
  createTargetLocator,
  createTestIdAndTagTypeLocator,
  createTitleAttrAndTagTypeLocator,
  createValueAndTagTypeLocator,
  createVisibleLocator,
  createWidthLocator,
  createXpathLocator,
  type LocatorFactory,
} from './locator-factories.ts';

function locatorDetails(locatorCreator: LocatorFactory): LocatorDetails {
  const { attributeDetails, canOnlyMatch } = locatorCreator;
  return { ...attributeDetails, locatorCreator, canOnlyMatch };
}

export const ID_LOCATOR_DETAILS = locatorDetails(createIdLocator);
export const XPATH_LOCATOR_DETAILS = locatorDetails(createXpathLocator);
export const RELATIVE_XPATH_LOCATOR_DETAILS = locatorDetails(createRelativeXpathLocator);
export const HREF_LOCATOR_DETAILS = locatorDetails(createHrefLocator);
export const ANY_TEXT_LOCATOR_DETAILS = locatorDetails(createAllTextAndTagTypeLocator);
export const SHORT_TEXT_LOCATOR_DETAILS = locatorDetails(createShortTextAndTagTypeLocator);
export const LONG_TEXT_LOCATOR_DETAILS = locatorDetails(createLongTextAndTagTypeLocator);
export const SLOT_TEXT_LOCATOR_DETAILS = locatorDetails(createSlotTextAndTagTypeLocator);
export const NAME_LOCATOR_DETAILS = locatorDetails(createNameAndTagTypeLocator);
export const ALT_LOCATOR_DETAILS = locatorDetails(createAltAndTagTypeLocator);
export const CLASS_LOCATOR_DETAILS = locatorDetails(createClassNameAndTagTypeLocator);
export const INPUT_LABEL_LOCATOR_DETAILS = locatorDetails(createInputByLabelLocator);
export const FOR_ATTR_LOCATOR_DETAILS = locatorDetails(createForAttrAndTagTypeLocator);
export const FORM_LOCATOR_DETAILS = locatorDetails(createFormAndTagTypeLocator);
export const TYPE_LOCATOR_DETAILS = locatorDetails(createInputElementTypeAndTagTypeLocator);
export const PLACEHOLDER_LOCATOR_DETAILS = locatorDetails(createPlaceholderAndTagTypeLocator);
export const SRC_LOCATOR_DETAILS = locatorDetails(createSrcAndTagTypeLocator);
export const VALUE_LOCATOR_DETAILS = locatorDetails(createValueAndTagTypeLocator);
export const VISIBLE_LOCATOR_DETAILS = locatorDetails(createVisibleLocator);
export const CLICKABLE_LOCATOR_DETAILS = locatorDetails(createClickableLocator);
export const BOUNDING_X_LOCATOR_DETAILS = locatorDetails(createBoundingXLocator);
export const BOUNDING_Y_LOCATOR_DETAILS = locatorDetails(createBoundingYLocator);
export const BOUNDING_WIDTH_LOCATOR_DETAILS = locatorDetails(createBoundingWidthLocator);
export const BOUNDING_HEIGHT_LOCATOR_DETAILS = locatorDetails(createBoundingHeightLocator);
export const WIDTH_LOCATOR_DETAILS = locatorDetails(createWidthLocator);
export const HEIGHT_LOCATOR_DETAILS = locatorDetails(createHeightLocator);
export const STYLE_LOCATOR_DETAILS = locatorDetails(createStyleLocator);
export const TARGET_LOCATOR_DETAILS = locatorDetails(createTargetLocator);
export const DATA_AUTOMATION_ID_LOCATOR_DETAILS = locatorDetails(createDataAutomationIdAndTagTypeLocator);
export const OBJECT_ID_ATTRIBUTE_LOCATOR_DETAILS = locatorDetails(createObjectIdAndTagTypeLocator);
export const ICON_ID_ATTRIBUTE_LOCATOR_DETAILS = locatorDetails(createIconIdAndTagTypeLocator);
export const AUTOMATION_ID_LOCATOR_DETAILS = locatorDetails(createAutomationIdAndTagTypeLocator);
export const DATA_VERAZUD_ELEMENT_ID_LOCATOR_DETAILS = locatorDetails(
  createDataVerazudElementIdAndTagTypeLocator,
);
export const DATA_TEST_ID_LOCATOR_DETAILS = locatorDetails(createDataTestIdAndTagTypeLocator);
export const DATA_TESTID_LOCATOR_DETAILS = locatorDetails(createDataTestidAndTagTypeLocator);
export const TEST_ID_LOCATOR_DETAILS = locatorDetails(createTestIdAndTagTypeLocator);
export const ARIA_LABEL_LOCATOR_DETAILS = locatorDetails(createAriaLabelAndTagTypeLocator);
export const TITLE_LOCATOR_DETAILS = locatorDetails(createTitleAttrAndTagTypeLocator);
export const LABEL_LOCATOR_DETAILS = locatorDetails(createLabelAttrAndTagTypeLocator);
export const DATA_TRACKING_LOCATOR_DETAILS = locatorDetails(createDataTrackingAndTagTypeLocator);
export const NG_MODEL_LOCATOR_DETAILS = locatorDetails(createNgModelAndTagTypeLocator);
export const NG_SHOW_LOCATOR_DETAILS = locatorDetails(createNgShowAndTagTypeLocator);
export const ARIA_OWNS_LOCATOR_DETAILS = locatorDetails(createAriaOwnsAndTagTypeLocator);
export const ARIA_LABELLED_BY_LOCATOR_DETAILS = locatorDetails(createAriaLabelledbyAndTagTypeLocator);
export const NG_CLASS_LOCATOR_DETAILS = locatorDetails(createNgClassAndTagTypeLocator);
export const ARIA_CONTROLS_LOCATOR_DETAILS = locatorDetails(createAriaControlsAndTagTypeLocator);
export const TABINDEX_LOCATOR_DETAILS = locatorDetails(createTabindexAndTagTypeLocator);
export const ROLE_LOCATOR_DETAILS = locatorDetails(createRoleAndTagTypeLocator);
export const MAXLENGTH_LOCATOR_DETAILS = locatorDetails(createMaxlengthAndTagTypeLocator);
export const AUTOCOMPLETE_LOCATOR_DETAILS = locatorDetails(createAutocompleteAndTagTypeLocator);
export const DATA_TARGET_LOCATOR_DETAILS = locatorDetails(createDataTargetAndTagTypeLocator);
export const DATA_VALUE_LOCATOR_DETAILS = locatorDetails(createDataValueAndTagTypeLocator);
export const DATA_ID_LOCATOR_DETAILS = locatorDetails(createDataIdAndTagTypeLocator);
export const DATA_NAME_LOCATOR_DETAILS = locatorDetails(createDataNameAndTagTypeLocator);
export const DATA_PROP_LOCATOR_DETAILS = locatorDetails(createDataPropAndTagTypeLocator);
export const INDEX_LOCATOR_DETAILS = locatorDetails(createIndexAndTagTypeLocator);
export const ITEM_LOCATOR_DETAILS = locatorDetails(createItemAndTagTypeLocator);
export const TAG_NAME_LOCATOR_DETAILS = locatorDetails(createAnyByTagTypeLocator);

/** For an attribute that has no details of its own; its value stands among a selector's other attributes. */
export function createOtherAttributeLocatorDetails(attributeName: string): LocatorDetails {
  const details = { attributeCanonicalId: attributeName, attributeName };
  return locatorDetails(attributeLocatorFactory(details));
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

export const ADVANCED_ATTRIBUTE_EVALUATION_LOCATOR_CREATORS: readonly LocatorDetails[] =
  ALL_LOCATOR_CREATORS.filter(details => identifierLikeIds.includes(details.attributeCanonicalId));

/** Where a strategy looks that builds no locator of its own. */
export const XPATH_LOCATOR = new CompleteLocator([
  createXpathLocator([INVISIBLE_DECORATOR]),
  createRelativeXpathLocator([INVISIBLE_DECORATOR]),
]);

/** Shared by all: whoever decorates it takes a copy. */
export const XPATH_OR_TAG_LOCATOR = new CompleteLocator([
  createXpathLocator([INVISIBLE_DECORATOR]),
  createRelativeXpathLocator([INVISIBLE_DECORATOR]),
  createAnyByTagTypeLocator([INVISIBLE_DECORATOR], true, 1),
]);
