/*
 * Describes the attributes that elements are found by and translates between their two names: the
 * canonical id, which a find model uses, and the key under which a selector holds the value. Two
 * small helpers build the entries as the module loads, so they have to stand above the constants.
 * The constants are gathered in one list for the lookup by id, and a few of them also form the
 * ranking by which the text attribute of a find model is chosen.
 */
import type { AttributeDetails, FindModel, FindModelAttribute } from '../types.ts';

/** An attribute written in the page's markup; its id is its name. */
const markup = (name: string, selectorKey = name.replaceAll('-', '_')): AttributeDetails => ({
  attributeCanonicalId: name,
  selectorKey,
  attributeName: name,
});

/** A value that the engine works out from the live element. */
const computed = (selectorKey: string): AttributeDetails => ({
  attributeCanonicalId: `selector_${selectorKey}`,
  selectorKey,
});

/**
 * With one argument, the id, the selector key and the attribute name are all the same, except that
 * hyphens become underscores in the key.
 */
export const NAME_ATTRIBUTE_DETAILS = markup('name');
export const ALT_ATTRIBUTE_DETAILS = markup('alt');
/**
 * A second argument sets the selector key apart from the attribute: the id `class` leads to the
 * key `class_name`.
 */
export const CLASS_ATTRIBUTE_DETAILS = markup('class', 'class_name');
export const FOR_ATTRIBUTE_DETAILS = markup('for', 'for_attr');
export const FORM_ATTRIBUTE_DETAILS = markup('form');
export const TYPE_ATTRIBUTE_DETAILS = markup('type', 'inputElementType');
export const PLACEHOLDER_ATTRIBUTE_DETAILS = markup('placeholder');
export const SRC_ATTRIBUTE_DETAILS = markup('src');
export const VALUE_ATTRIBUTE_DETAILS = markup('value');
/**
 * Computed entries have no attributeName, and their id has a prefix: the key `visible` belongs to
 * the id `selector_visible`.
 */
export const VISIBLE_ATTRIBUTE_DETAILS = computed('visible');
export const CLICKABLE_ATTRIBUTE_DETAILS = computed('clickable');
export const BOUNDING_X_ATTRIBUTE_DETAILS = computed('bounding_x');
export const BOUNDING_Y_ATTRIBUTE_DETAILS = computed('bounding_y');
export const BOUNDING_WIDTH_ATTRIBUTE_DETAILS = computed('bounding_width');
export const BOUNDING_HEIGHT_ATTRIBUTE_DETAILS = computed('bounding_height');
/**
 * The attribute as written in the markup, with the id `width`; the measured width is a separate
 * entry with the id `selector_bounding_width`.
 */
export const WIDTH_ATTRIBUTE_DETAILS = markup('width');
export const HEIGHT_ATTRIBUTE_DETAILS = markup('height');
export const STYLE_ATTRIBUTE_DETAILS = markup('style');
export const TARGET_ATTRIBUTE_DETAILS = markup('target');
export const OBJECT_ID_ATTRIBUTE_DETAILS = markup('objectid');
export const ICON_ID_ATTRIBUTE_DETAILS = markup('icon-id');
export const AUTOMATION_ID_ATTRIBUTE_DETAILS = markup('automationid');
export const DATA_VERAZUD_ELEMENT_ID_ATTRIBUTE_DETAILS = markup('data-verazud-element-id');
export const DATA_AUTOMATION_ID_ATTRIBUTE_DETAILS = markup('data-automation-id');
export const DATA_TEST_ID_ATTRIBUTE_DETAILS = markup('data-test-id');
/**
 * Not the same as the entry above: this one has the key `data_testid`, the other `data_test_id`. A
 * value stored under one key is not found under the other.
 */
export const DATA_TESTID_ATTRIBUTE_DETAILS = markup('data-testid');
export const TEST_ID_ATTRIBUTE_DETAILS = markup('test-id');
export const ARIA_LABEL_ATTRIBUTE_DETAILS = markup('aria-label');
/** The tooltip; the selector's `title` is the title of the page. */
export const TITLE_ATTRIBUTE_DETAILS = markup('title', 'title_attr');
/** The markup attribute; the text of an input's label is `INPUT_LABEL_ATTRIBUTE_DETAILS`. */
export const LABEL_ATTRIBUTE_DETAILS = markup('label', 'label_attr');
export const DATA_TRACKING_ATTRIBUTE_DETAILS = markup('data-tracking');
export const NG_MODEL_ATTRIBUTE_DETAILS = markup('ng-model');
export const NG_SHOW_ATTRIBUTE_DETAILS = markup('ng-show');
export const ARIA_OWNS_ATTRIBUTE_DETAILS = markup('aria-owns');
export const ARIA_LABELLED_BY_ATTRIBUTE_DETAILS = markup('aria-labelledby');
export const NG_CLASS_ATTRIBUTE_DETAILS = markup('ng-class');
export const ARIA_CONTROLS_ATTRIBUTE_DETAILS = markup('aria-controls');
export const TABINDEX_ATTRIBUTE_DETAILS = markup('tabindex');
export const ROLE_ATTRIBUTE_DETAILS = markup('role');
export const MAXLENGTH_ATTRIBUTE_DETAILS = markup('maxlength');
export const AUTOCOMPLETE_ATTRIBUTE_DETAILS = markup('autocomplete');
export const DATA_TARGET_ATTRIBUTE_DETAILS = markup('data-target');
export const DATA_VALUE_ATTRIBUTE_DETAILS = markup('data-value');
export const DATA_ID_ATTRIBUTE_DETAILS = markup('data-id');
export const DATA_NAME_ATTRIBUTE_DETAILS = markup('data-name');
export const DATA_PROP_ATTRIBUTE_DETAILS = markup('data-prop');
export const INDEX_ATTRIBUTE_DETAILS = markup('index');
export const ITEM_ATTRIBUTE_DETAILS = markup('item');
/**
 * innerText is a property of the live element and not an attribute in the markup, but the entry
 * has the same form: id and attribute name are `innerText`, the key is `text`.
 */
export const SELECTOR_TEXT_ATTRIBUTE_DETAILS = markup('innerText', 'text');
/**
 * Its id is `selector_label` and its key `label`. The markup attribute has these the other way
 * about, with the id `label` and the key `label_attr`, so an id must not be used as a key without
 * the lookup.
 */
export const INPUT_LABEL_ATTRIBUTE_DETAILS = computed('label');
export const ID_ATTRIBUTE_DETAILS = markup('id');
export const TAG_NAME_ATTRIBUTE_DETAILS = markup('tagName', 'tag_name');
export const RELATIVE_XPATH_ATTRIBUTE_DETAILS = computed('relative_xpath');
export const SLOT_TEXT_ATTRIBUTE_DETAILS = markup('slotText', 'slot_text');
export const HREF_ATTRIBUTE_DETAILS = markup('href');
/**
 * The key `xpath` is also the one under which XpathLocator registers its query, so the two have to
 * change together.
 */
export const XPATH_ATTRIBUTE_DETAILS = computed('xpath');

/**
 * A new constant has to be added here too, or the lookup returns undefined for its id. The order
 * has no effect as long as the ids differ. The list must stay below the constants, which are read
 * while the module loads.
 */
const ALL_ATTRIBUTE_DETAILS: readonly AttributeDetails[] = [
  NAME_ATTRIBUTE_DETAILS,
  ALT_ATTRIBUTE_DETAILS,
  CLASS_ATTRIBUTE_DETAILS,
  FOR_ATTRIBUTE_DETAILS,
  FORM_ATTRIBUTE_DETAILS,
  TYPE_ATTRIBUTE_DETAILS,
  PLACEHOLDER_ATTRIBUTE_DETAILS,
  SRC_ATTRIBUTE_DETAILS,
  VALUE_ATTRIBUTE_DETAILS,
  VISIBLE_ATTRIBUTE_DETAILS,
  CLICKABLE_ATTRIBUTE_DETAILS,
  BOUNDING_X_ATTRIBUTE_DETAILS,
  BOUNDING_Y_ATTRIBUTE_DETAILS,
  BOUNDING_WIDTH_ATTRIBUTE_DETAILS,
  BOUNDING_HEIGHT_ATTRIBUTE_DETAILS,
  WIDTH_ATTRIBUTE_DETAILS,
  HEIGHT_ATTRIBUTE_DETAILS,
  STYLE_ATTRIBUTE_DETAILS,
  TARGET_ATTRIBUTE_DETAILS,
  OBJECT_ID_ATTRIBUTE_DETAILS,
  ICON_ID_ATTRIBUTE_DETAILS,
  AUTOMATION_ID_ATTRIBUTE_DETAILS,
  DATA_VERAZUD_ELEMENT_ID_ATTRIBUTE_DETAILS,
  DATA_AUTOMATION_ID_ATTRIBUTE_DETAILS,
  DATA_TEST_ID_ATTRIBUTE_DETAILS,
  DATA_TESTID_ATTRIBUTE_DETAILS,
  TEST_ID_ATTRIBUTE_DETAILS,
  ARIA_LABEL_ATTRIBUTE_DETAILS,
  TITLE_ATTRIBUTE_DETAILS,
  LABEL_ATTRIBUTE_DETAILS,
  DATA_TRACKING_ATTRIBUTE_DETAILS,
  NG_MODEL_ATTRIBUTE_DETAILS,
  NG_SHOW_ATTRIBUTE_DETAILS,
  ARIA_OWNS_ATTRIBUTE_DETAILS,
  ARIA_LABELLED_BY_ATTRIBUTE_DETAILS,
  NG_CLASS_ATTRIBUTE_DETAILS,
  ARIA_CONTROLS_ATTRIBUTE_DETAILS,
  TABINDEX_ATTRIBUTE_DETAILS,
  ROLE_ATTRIBUTE_DETAILS,
  MAXLENGTH_ATTRIBUTE_DETAILS,
  AUTOCOMPLETE_ATTRIBUTE_DETAILS,
  DATA_TARGET_ATTRIBUTE_DETAILS,
  DATA_VALUE_ATTRIBUTE_DETAILS,
  DATA_ID_ATTRIBUTE_DETAILS,
  DATA_NAME_ATTRIBUTE_DETAILS,
  DATA_PROP_ATTRIBUTE_DETAILS,
  INDEX_ATTRIBUTE_DETAILS,
  ITEM_ATTRIBUTE_DETAILS,
  SELECTOR_TEXT_ATTRIBUTE_DETAILS,
  INPUT_LABEL_ATTRIBUTE_DETAILS,
  ID_ATTRIBUTE_DETAILS,
  TAG_NAME_ATTRIBUTE_DETAILS,
  RELATIVE_XPATH_ATTRIBUTE_DETAILS,
  SLOT_TEXT_ATTRIBUTE_DETAILS,
  HREF_ATTRIBUTE_DETAILS,
  XPATH_ATTRIBUTE_DETAILS,
];

/** The attributes that carry an element's visible or accessible text, the preferred ones first. */
export const PRIMARY_TEXT_ATTRIBUTE_IDS: readonly string[] = [
  SELECTOR_TEXT_ATTRIBUTE_DETAILS,
  INPUT_LABEL_ATTRIBUTE_DETAILS,
  SLOT_TEXT_ATTRIBUTE_DETAILS,
  ARIA_LABEL_ATTRIBUTE_DETAILS,
  ALT_ATTRIBUTE_DETAILS,
  VALUE_ATTRIBUTE_DETAILS,
  PLACEHOLDER_ATTRIBUTE_DETAILS,
].map(details => details.attributeCanonicalId);

/** The share of finds in which a learned text has to stay the same to count as stable. */
const GENAI_ATTRIBUTE_STABILITY_THRESHOLD = 0.75;

/**
 * Turns `class` into `class_name` and `selector_label` into `label`. An unknown id gives
 * undefined, and so does an undefined one, since each entry has an id.
 */
export function getSelectorKeyFromAttributeId(attributeCanonicalId: string | undefined): string | undefined {
  return ALL_ATTRIBUTE_DETAILS.find(details => details.attributeCanonicalId === attributeCanonicalId)
    ?.selectorKey;
}

/** The model's preferred stable text attribute; without a stable one, its preferred text attribute. */
export function getPrimaryTextAttribute(findModel: FindModel | undefined): FindModelAttribute | undefined {
  // Walks through the ranking and not through the model, so the result is in order of preference
  // however the model sorts its attributes. Ids that the model lacks add nothing, and a missing
  // model or attribute list leaves the result empty. If an id occurs twice, the first entry
  // counts.
  const learned = PRIMARY_TEXT_ATTRIBUTE_IDS.flatMap(
    id => findModel?.attributes?.find(attribute => attribute.attribute_id === id) ?? [],
  );
  // Takes the first that is stable enough, not the most stable. With innerText at 0.5, aria-label
  // at 0.75 and alt at 0.9, aria-label is chosen, as the threshold itself suffices. An attribute
  // without a stability counts as 0.
  const stable = learned.find(({ stability = 0 }) => stability >= GENAI_ATTRIBUTE_STABILITY_THRESHOLD);
  // If none in that example reached 0.75, innerText would be returned as the first in the ranking.
  // The result is undefined only if the model has no text attribute at all.
  return stable ?? learned[0];
}
