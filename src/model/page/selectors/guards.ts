import { isNestableElement } from '../text/template-patterns.ts';
import type { ElementSelector, EmailSelector, MobileElementSelector, TabSelector } from './types.ts';

type Fields = Record<string, unknown>;

/** An empty text counts as present. */
export function has(value: unknown, field: string): value is Fields {
  return isNestableElement(value) && (value as Fields)[field] != null;
}

export function isSimpleElementSelector(selector: unknown): selector is ElementSelector & { uuid: string } {
  return has(selector, 'uuid') && ['xpath', 'css_query', 'tag_name'].some(field => has(selector, field));
}

export function isStandardSelector(
  selector: unknown,
): selector is ElementSelector & { uuid: string; xpath: string } {
  return has(selector, 'uuid') && has(selector, 'xpath');
}

export function isTabSelector(selector: unknown): selector is TabSelector & { url: string } {
  return has(selector, 'url') && selector.selector_type === 'tab';
}

export function isEmailSelector(selector: unknown): selector is EmailSelector {
  return has(selector, 'selector_type') && selector.selector_type === 'email';
}

/** Everything that tells mobile from web data goes through this. */
export function isMobileElementSelector(selector: unknown): selector is MobileElementSelector {
  return has(selector, 'android') || has(selector, 'iOS');
}

const uncommonKeys: readonly string[] = [
  'css_query',
  'repeat_xpaths',
  'selector_type',
  'tag_name',
  'uuid',
  'xpath',
  'app_state',
  'bystanders',
  'drawing_class',
  'drawn_words',
  'other_attributes',
  'namesakes',
  'only_kind',
  'own_area',
  'own_form',
  'own_mark',
  'own_column',
  'own_name',
  'caption',
  'own_row',
  'own_section',
  'stands_by',
  'stood_between',
  'page_language',
  'place_in_row',
  'lone_row',
  'value_in_page',
  'value_of',
  'row_codes',
  'row_linkage',
  'row_of',
  'shadow_path',
  'shown_by',
  'spoken_kind',
  'spoken_name',
  'spoken_owner',
  'spoken_place',
  'spoken_row',
  'spoken_value',
  'text_after',
  'text_before',
  'unique_attributes',
];

/** A key whose value a user may require or wait for. */
export function isSimpleElementSelectorCommonKeys(key: unknown): key is string {
  return typeof key === 'string' && !uncommonKeys.includes(key);
}
