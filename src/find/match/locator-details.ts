import { CompleteLocator } from '../locate/composite-locators.ts';
import { INVISIBLE_DECORATOR } from '../locate/decorators.ts';
import type { AttributeDetails, LocatorDetails } from '../types.ts';
import * as attributes from './attribute-details.ts';
import * as factories from './locator-factories.ts';

function locatorDetails(
  details: AttributeDetails,
  locatorCreator: LocatorDetails['locatorCreator'],
  canOnlyMatch = false,
): LocatorDetails {
  return { ...details, locatorCreator, canOnlyMatch };
}

export const ID_LOCATOR_DETAILS = locatorDetails(attributes.ID_ATTRIBUTE_DETAILS, factories.createIdLocator);
export const XPATH_LOCATOR_DETAILS = locatorDetails(
  attributes.XPATH_ATTRIBUTE_DETAILS,
  factories.createXpathLocator,
);
export const RELATIVE_XPATH_LOCATOR_DETAILS = locatorDetails(
  attributes.RELATIVE_XPATH_ATTRIBUTE_DETAILS,
  factories.createRelativeXpathLocator,
);
export const HREF_LOCATOR_DETAILS = locatorDetails(
  attributes.HREF_ATTRIBUTE_DETAILS,
  factories.createHrefLocator,
);
export const ANY_TEXT_LOCATOR_DETAILS = locatorDetails(
  attributes.SELECTOR_TEXT_ATTRIBUTE_DETAILS,
  factories.createAllTextAndTagTypeLocator,
);
export const SHORT_TEXT_LOCATOR_DETAILS = locatorDetails(
  attributes.SELECTOR_TEXT_ATTRIBUTE_DETAILS,
  factories.createShortTextAndTagTypeLocator,
);
export const LONG_TEXT_LOCATOR_DETAILS = locatorDetails(
  attributes.SELECTOR_TEXT_ATTRIBUTE_DETAILS,
  factories.createLongTextAndTagTypeLocator,
);
export const SLOT_TEXT_LOCATOR_DETAILS = locatorDetails(
  attributes.SLOT_TEXT_ATTRIBUTE_DETAILS,
  factories.createSlotTextAndTagTypeLocator,
);
export const NAME_LOCATOR_DETAILS = locatorDetails(
  attributes.NAME_ATTRIBUTE_DETAILS,
  factories.createNameAndTagTypeLocator,
);
export const ALT_LOCATOR_DETAILS = locatorDetails(
  attributes.ALT_ATTRIBUTE_DETAILS,
  factories.createAltAndTagTypeLocator,
);
export const CLASS_LOCATOR_DETAILS = locatorDetails(
  attributes.CLASS_ATTRIBUTE_DETAILS,
  factories.createClassNameAndTagTypeLocator,
);
export const INPUT_LABEL_LOCATOR_DETAILS = locatorDetails(
  attributes.INPUT_LABEL_ATTRIBUTE_DETAILS,
  factories.createInputByLabelLocator,
);
export const FOR_ATTR_LOCATOR_DETAILS = locatorDetails(
  attributes.FOR_ATTRIBUTE_DETAILS,
  factories.createForAttrAndTagTypeLocator,
);
export const FORM_LOCATOR_DETAILS = locatorDetails(
  attributes.FORM_ATTRIBUTE_DETAILS,
  factories.createFormAndTagTypeLocator,
);
export const TYPE_LOCATOR_DETAILS = locatorDetails(
  attributes.TYPE_ATTRIBUTE_DETAILS,
  factories.createInputElementTypeAndTagTypeLocator,
);
export const PLACEHOLDER_LOCATOR_DETAILS = locatorDetails(
  attributes.PLACEHOLDER_ATTRIBUTE_DETAILS,
  factories.createPlaceholderAndTagTypeLocator,
);
export const SRC_LOCATOR_DETAILS = locatorDetails(
  attributes.SRC_ATTRIBUTE_DETAILS,
  factories.createSrcAndTagTypeLocator,
);
export const VALUE_LOCATOR_DETAILS = locatorDetails(
  attributes.VALUE_ATTRIBUTE_DETAILS,
  factories.createValueAndTagTypeLocator,
);
export const VISIBLE_LOCATOR_DETAILS = locatorDetails(
  attributes.VISIBLE_ATTRIBUTE_DETAILS,
  factories.createVisibleLocator,
  true,
);
export const CLICKABLE_LOCATOR_DETAILS = locatorDetails(
  attributes.CLICKABLE_ATTRIBUTE_DETAILS,
  factories.createClickableLocator,
  true,
);
export const BOUNDING_X_LOCATOR_DETAILS = locatorDetails(
  attributes.BOUNDING_X_ATTRIBUTE_DETAILS,
  factories.createBoundingXLocator,
  true,
);
export const BOUNDING_Y_LOCATOR_DETAILS = locatorDetails(
  attributes.BOUNDING_Y_ATTRIBUTE_DETAILS,
  factories.createBoundingYLocator,
  true,
);
export const BOUNDING_WIDTH_LOCATOR_DETAILS = locatorDetails(
  attributes.BOUNDING_WIDTH_ATTRIBUTE_DETAILS,
  factories.createBoundingWidthLocator,
  true,
);
export const BOUNDING_HEIGHT_LOCATOR_DETAILS = locatorDetails(
  attributes.BOUNDING_HEIGHT_ATTRIBUTE_DETAILS,
  factories.createBoundingHeightLocator,
  true,
);
export const WIDTH_LOCATOR_DETAILS = locatorDetails(
  attributes.WIDTH_ATTRIBUTE_DETAILS,
  factories.createWidthLocator,
  true,
);
export const HEIGHT_LOCATOR_DETAILS = locatorDetails(
  attributes.HEIGHT_ATTRIBUTE_DETAILS,
  factories.createHeightLocator,
  true,
);
export const STYLE_LOCATOR_DETAILS = locatorDetails(
  attributes.STYLE_ATTRIBUTE_DETAILS,
  factories.createStyleLocator,
  true,
);
export const TARGET_LOCATOR_DETAILS = locatorDetails(
  attributes.TARGET_ATTRIBUTE_DETAILS,
  factories.createTargetLocator,
  true,
);
export const DATA_AUTOMATION_ID_LOCATOR_DETAILS = locatorDetails(
  attributes.DATA_AUTOMATION_ID_ATTRIBUTE_DETAILS,
  factories.createDataAutomationIdAndTagTypeLocator,
);
export const OBJECT_ID_ATTRIBUTE_LOCATOR_DETAILS = locatorDetails(
  attributes.OBJECT_ID_ATTRIBUTE_DETAILS,
  factories.createObjectIdAndTagTypeLocator,
);
export const ICON_ID_ATTRIBUTE_LOCATOR_DETAILS = locatorDetails(
  attributes.ICON_ID_ATTRIBUTE_DETAILS,
  factories.createIconIdAndTagTypeLocator,
);
export const AUTOMATION_ID_LOCATOR_DETAILS = locatorDetails(
  attributes.AUTOMATION_ID_ATTRIBUTE_DETAILS,
  factories.createAutomationIdAndTagTypeLocator,
);
export const DATA_VERAZUD_ELEMENT_ID_LOCATOR_DETAILS = locatorDetails(
  attributes.DATA_VERAZUD_ELEMENT_ID_ATTRIBUTE_DETAILS,
  factories.createDataVerazudElementIdAndTagTypeLocator,
);
export const DATA_TEST_ID_LOCATOR_DETAILS = locatorDetails(
  attributes.DATA_TEST_ID_ATTRIBUTE_DETAILS,
  factories.createDataTestIdAndTagTypeLocator,
);
export const DATA_TESTID_LOCATOR_DETAILS = locatorDetails(
  attributes.DATA_TESTID_ATTRIBUTE_DETAILS,
  factories.createDataTestidAndTagTypeLocator,
);
export const TEST_ID_LOCATOR_DETAILS = locatorDetails(
  attributes.TEST_ID_ATTRIBUTE_DETAILS,
  factories.createTestIdAndTagTypeLocator,
);
export const ARIA_LABEL_LOCATOR_DETAILS = locatorDetails(
  attributes.ARIA_LABEL_ATTRIBUTE_DETAILS,
  factories.createAriaLabelAndTagTypeLocator,
);
export const TITLE_LOCATOR_DETAILS = locatorDetails(
  attributes.TITLE_ATTRIBUTE_DETAILS,
  factories.createTitleAttrAndTagTypeLocator,
);
export const LABEL_LOCATOR_DETAILS = locatorDetails(
  attributes.LABEL_ATTRIBUTE_DETAILS,
  factories.createLabelAttrAndTagTypeLocator,
);
export const DATA_TRACKING_LOCATOR_DETAILS = locatorDetails(
  attributes.DATA_TRACKING_ATTRIBUTE_DETAILS,
  factories.createDataTrackingAndTagTypeLocator,
);
export const NG_MODEL_LOCATOR_DETAILS = locatorDetails(
  attributes.NG_MODEL_ATTRIBUTE_DETAILS,
  factories.createNgModelAndTagTypeLocator,
);
export const NG_SHOW_LOCATOR_DETAILS = locatorDetails(
  attributes.NG_SHOW_ATTRIBUTE_DETAILS,
  factories.createNgShowAndTagTypeLocator,
);
export const ARIA_OWNS_LOCATOR_DETAILS = locatorDetails(
  attributes.ARIA_OWNS_ATTRIBUTE_DETAILS,
  factories.createAriaOwnsAndTagTypeLocator,
);
export const ARIA_LABELLED_BY_LOCATOR_DETAILS = locatorDetails(
  attributes.ARIA_LABELLED_BY_ATTRIBUTE_DETAILS,
  factories.createAriaLabelledbyAndTagTypeLocator,
);
export const NG_CLASS_LOCATOR_DETAILS = locatorDetails(
  attributes.NG_CLASS_ATTRIBUTE_DETAILS,
  factories.createNgClassAndTagTypeLocator,
);
export const ARIA_CONTROLS_LOCATOR_DETAILS = locatorDetails(
  attributes.ARIA_CONTROLS_ATTRIBUTE_DETAILS,
  factories.createAriaControlsAndTagTypeLocator,
);
export const TABINDEX_LOCATOR_DETAILS = locatorDetails(
  attributes.TABINDEX_ATTRIBUTE_DETAILS,
  factories.createTabindexAndTagTypeLocator,
);
export const ROLE_LOCATOR_DETAILS = locatorDetails(
  attributes.ROLE_ATTRIBUTE_DETAILS,
  factories.createRoleAndTagTypeLocator,
);
export const MAXLENGTH_LOCATOR_DETAILS = locatorDetails(
  attributes.MAXLENGTH_ATTRIBUTE_DETAILS,
  factories.createMaxlengthAndTagTypeLocator,
);
export const AUTOCOMPLETE_LOCATOR_DETAILS = locatorDetails(
  attributes.AUTOCOMPLETE_ATTRIBUTE_DETAILS,
  factories.createAutocompleteAndTagTypeLocator,
);
export const DATA_TARGET_LOCATOR_DETAILS = locatorDetails(
  attributes.DATA_TARGET_ATTRIBUTE_DETAILS,
  factories.createDataTargetAndTagTypeLocator,
);
export const DATA_VALUE_LOCATOR_DETAILS = locatorDetails(
  attributes.DATA_VALUE_ATTRIBUTE_DETAILS,
  factories.createDataValueAndTagTypeLocator,
);
export const DATA_ID_LOCATOR_DETAILS = locatorDetails(
  attributes.DATA_ID_ATTRIBUTE_DETAILS,
  factories.createDataIdAndTagTypeLocator,
);
export const DATA_NAME_LOCATOR_DETAILS = locatorDetails(
  attributes.DATA_NAME_ATTRIBUTE_DETAILS,
  factories.createDataNameAndTagTypeLocator,
);
export const DATA_PROP_LOCATOR_DETAILS = locatorDetails(
  attributes.DATA_PROP_ATTRIBUTE_DETAILS,
  factories.createDataPropAndTagTypeLocator,
);
export const INDEX_LOCATOR_DETAILS = locatorDetails(
  attributes.INDEX_ATTRIBUTE_DETAILS,
  factories.createIndexAndTagTypeLocator,
);
export const ITEM_LOCATOR_DETAILS = locatorDetails(
  attributes.ITEM_ATTRIBUTE_DETAILS,
  factories.createItemAndTagTypeLocator,
);
export const TAG_NAME_LOCATOR_DETAILS = locatorDetails(
  attributes.TAG_NAME_ATTRIBUTE_DETAILS,
  factories.createAnyByTagTypeLocator,
);

/** For an attribute that has no details of its own; its value stands among a selector's other attributes. */
export function createOtherAttributeLocatorDetails(attributeName: string): LocatorDetails {
  const details = { attributeCanonicalId: attributeName, attributeName };
  return locatorDetails(details, factories.attributeLocatorCreator(details));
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
  factories.createXpathLocator([INVISIBLE_DECORATOR]),
  factories.createRelativeXpathLocator([INVISIBLE_DECORATOR]),
]);

/** Shared by all: whoever decorates it takes a copy. */
export const XPATH_OR_TAG_LOCATOR = new CompleteLocator([
  factories.createXpathLocator([INVISIBLE_DECORATOR]),
  factories.createRelativeXpathLocator([INVISIBLE_DECORATOR]),
  factories.createAnyByTagTypeLocator([INVISIBLE_DECORATOR], true, 1),
]);
