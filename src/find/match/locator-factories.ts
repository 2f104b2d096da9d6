import {
  AnyByTagTypeLocator,
  AttributeAndTagTypeLocator,
  HrefLocator,
  IdLocator,
  SelectorMatchingLocator,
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
  ICON_ID_ATTRIBUTE_DETAILS,
  INDEX_ATTRIBUTE_DETAILS,
  ITEM_ATTRIBUTE_DETAILS,
  LABEL_ATTRIBUTE_DETAILS,
  MAXLENGTH_ATTRIBUTE_DETAILS,
  NAME_ATTRIBUTE_DETAILS,
  NG_CLASS_ATTRIBUTE_DETAILS,
  NG_MODEL_ATTRIBUTE_DETAILS,
  NG_SHOW_ATTRIBUTE_DETAILS,
  OBJECT_ID_ATTRIBUTE_DETAILS,
  PLACEHOLDER_ATTRIBUTE_DETAILS,
  ROLE_ATTRIBUTE_DETAILS,
  SRC_ATTRIBUTE_DETAILS,
  STYLE_ATTRIBUTE_DETAILS,
  TABINDEX_ATTRIBUTE_DETAILS,
  TARGET_ATTRIBUTE_DETAILS,
  TEST_ID_ATTRIBUTE_DETAILS,
  TITLE_ATTRIBUTE_DETAILS,
  TYPE_ATTRIBUTE_DETAILS,
  VALUE_ATTRIBUTE_DETAILS,
  VISIBLE_ATTRIBUTE_DETAILS,
  WIDTH_ATTRIBUTE_DETAILS,
} from './attribute-details.ts';

type LocatorCreator = LocatorDetails['locatorCreator'];

/** Recorded texts up to this length are often shared by several elements, so they are weighed apart. */
const maxShortTextLength = 6;

/** What a locator gets that is created without a list of decorators. */
export function getDecorators(): readonly LocatorDecorator[] {
  return DEFAULT_DECORATORS;
}

function creator(create: (limitByTag?: boolean) => ElementLocator): LocatorCreator {
  return (decorators = getDecorators(), limitByTag) => create(limitByTag).decorate(decorators);
}

/** For attributes that are found by their markup. */
export function attributeLocatorCreator(details: AttributeDetails, locatorType?: string): LocatorCreator {
  return creator(limitByTag => new AttributeAndTagTypeLocator(details, locatorType, limitByTag));
}

/** For recorded values that only tell how well a candidate matches. */
function matcherOnlyCreator(details: AttributeDetails): () => ElementLocator {
  return () => new SelectorMatchingLocator(details, details.selectorKey!);
}

export const createIdLocator = creator(limitByTag => new IdLocator(limitByTag));
export const createHrefLocator = creator(limitByTag => new HrefLocator(limitByTag));
export const createAllTextAndTagTypeLocator = creator(limitByTag => new TextAndTagTypeLocator(limitByTag));
export const createShortTextAndTagTypeLocator = creator(
  limitByTag => new TextAndTagTypeLocator(limitByTag, 1, maxShortTextLength),
);
export const createLongTextAndTagTypeLocator = creator(
  limitByTag => new TextAndTagTypeLocator(limitByTag, maxShortTextLength + 1),
);
export const createSlotTextAndTagTypeLocator = creator(
  limitByTag => new SlotTextAndTagTypeLocator(limitByTag),
);
export const createInputByLabelLocator = creator(() => new InputByLabelLocator());
export const createXpathLocator = creator(() => new XpathLocator());
export const createRelativeXpathLocator = creator(() => new RelativeXpathLocator());

/** Only a tag that at most `maxElements` elements have locates them. */
export function createAnyByTagTypeLocator(
  decorators: readonly LocatorDecorator[] = getDecorators(),
  _limitByTag?: boolean,
  maxElements?: number,
): ElementLocator {
  return new AnyByTagTypeLocator(maxElements).decorate(decorators);
}

export const createVisibleLocator = matcherOnlyCreator(VISIBLE_ATTRIBUTE_DETAILS);
export const createClickableLocator = matcherOnlyCreator(CLICKABLE_ATTRIBUTE_DETAILS);
export const createBoundingXLocator = matcherOnlyCreator(BOUNDING_X_ATTRIBUTE_DETAILS);
export const createBoundingYLocator = matcherOnlyCreator(BOUNDING_Y_ATTRIBUTE_DETAILS);
export const createBoundingWidthLocator = matcherOnlyCreator(BOUNDING_WIDTH_ATTRIBUTE_DETAILS);
export const createBoundingHeightLocator = matcherOnlyCreator(BOUNDING_HEIGHT_ATTRIBUTE_DETAILS);
export const createWidthLocator = matcherOnlyCreator(WIDTH_ATTRIBUTE_DETAILS);
export const createHeightLocator = matcherOnlyCreator(HEIGHT_ATTRIBUTE_DETAILS);
export const createStyleLocator = matcherOnlyCreator(STYLE_ATTRIBUTE_DETAILS);
export const createTargetLocator = matcherOnlyCreator(TARGET_ATTRIBUTE_DETAILS);

export const createNameAndTagTypeLocator = attributeLocatorCreator(
  NAME_ATTRIBUTE_DETAILS,
  'NameAndTagTypeLocator',
);
export const createAltAndTagTypeLocator = attributeLocatorCreator(ALT_ATTRIBUTE_DETAILS);
export const createClassNameAndTagTypeLocator = attributeLocatorCreator(
  CLASS_ATTRIBUTE_DETAILS,
  'ClassAndTagNameLocator',
);
export const createForAttrAndTagTypeLocator = attributeLocatorCreator(FOR_ATTRIBUTE_DETAILS);
export const createFormAndTagTypeLocator = attributeLocatorCreator(FORM_ATTRIBUTE_DETAILS);
export const createInputElementTypeAndTagTypeLocator = attributeLocatorCreator(TYPE_ATTRIBUTE_DETAILS);
export const createPlaceholderAndTagTypeLocator = attributeLocatorCreator(PLACEHOLDER_ATTRIBUTE_DETAILS);
export const createSrcAndTagTypeLocator = attributeLocatorCreator(SRC_ATTRIBUTE_DETAILS);
export const createValueAndTagTypeLocator = attributeLocatorCreator(VALUE_ATTRIBUTE_DETAILS);
export const createDataAutomationIdAndTagTypeLocator = attributeLocatorCreator(
  DATA_AUTOMATION_ID_ATTRIBUTE_DETAILS,
);
export const createObjectIdAndTagTypeLocator = attributeLocatorCreator(OBJECT_ID_ATTRIBUTE_DETAILS);
export const createIconIdAndTagTypeLocator = attributeLocatorCreator(ICON_ID_ATTRIBUTE_DETAILS);
export const createAutomationIdAndTagTypeLocator = attributeLocatorCreator(AUTOMATION_ID_ATTRIBUTE_DETAILS);
export const createDataVerazudElementIdAndTagTypeLocator = attributeLocatorCreator(
  DATA_VERAZUD_ELEMENT_ID_ATTRIBUTE_DETAILS,
);
export const createDataTestIdAndTagTypeLocator = attributeLocatorCreator(DATA_TEST_ID_ATTRIBUTE_DETAILS);
export const createDataTestidAndTagTypeLocator = attributeLocatorCreator(DATA_TESTID_ATTRIBUTE_DETAILS);
export const createTestIdAndTagTypeLocator = attributeLocatorCreator(TEST_ID_ATTRIBUTE_DETAILS);
export const createAriaLabelAndTagTypeLocator = attributeLocatorCreator(ARIA_LABEL_ATTRIBUTE_DETAILS);
export const createTitleAttrAndTagTypeLocator = attributeLocatorCreator(TITLE_ATTRIBUTE_DETAILS);
export const createLabelAttrAndTagTypeLocator = attributeLocatorCreator(LABEL_ATTRIBUTE_DETAILS);
export const createDataTrackingAndTagTypeLocator = attributeLocatorCreator(DATA_TRACKING_ATTRIBUTE_DETAILS);
export const createNgModelAndTagTypeLocator = attributeLocatorCreator(NG_MODEL_ATTRIBUTE_DETAILS);
export const createNgShowAndTagTypeLocator = attributeLocatorCreator(NG_SHOW_ATTRIBUTE_DETAILS);
export const createAriaOwnsAndTagTypeLocator = attributeLocatorCreator(ARIA_OWNS_ATTRIBUTE_DETAILS);
export const createAriaLabelledbyAndTagTypeLocator = attributeLocatorCreator(
  ARIA_LABELLED_BY_ATTRIBUTE_DETAILS,
);
export const createNgClassAndTagTypeLocator = attributeLocatorCreator(NG_CLASS_ATTRIBUTE_DETAILS);
export const createAriaControlsAndTagTypeLocator = attributeLocatorCreator(ARIA_CONTROLS_ATTRIBUTE_DETAILS);
export const createTabindexAndTagTypeLocator = attributeLocatorCreator(TABINDEX_ATTRIBUTE_DETAILS);
export const createRoleAndTagTypeLocator = attributeLocatorCreator(ROLE_ATTRIBUTE_DETAILS);
export const createMaxlengthAndTagTypeLocator = attributeLocatorCreator(MAXLENGTH_ATTRIBUTE_DETAILS);
export const createAutocompleteAndTagTypeLocator = attributeLocatorCreator(AUTOCOMPLETE_ATTRIBUTE_DETAILS);
export const createDataTargetAndTagTypeLocator = attributeLocatorCreator(DATA_TARGET_ATTRIBUTE_DETAILS);
export const createDataValueAndTagTypeLocator = attributeLocatorCreator(DATA_VALUE_ATTRIBUTE_DETAILS);
export const createDataIdAndTagTypeLocator = attributeLocatorCreator(DATA_ID_ATTRIBUTE_DETAILS);
export const createDataNameAndTagTypeLocator = attributeLocatorCreator(DATA_NAME_ATTRIBUTE_DETAILS);
export const createDataPropAndTagTypeLocator = attributeLocatorCreator(DATA_PROP_ATTRIBUTE_DETAILS);
export const createIndexAndTagTypeLocator = attributeLocatorCreator(INDEX_ATTRIBUTE_DETAILS);
export const createItemAndTagTypeLocator = attributeLocatorCreator(ITEM_ATTRIBUTE_DETAILS);
