import {
  type ElementSelector,
  type FindDescriptor,
  validateAndSortSelectorOverrides,
} from '../../model/page/index.ts';

/** The key under which a selector names, in memory only, the node that a find runs in. */
export const SELECTOR_CONTEXT_NODE_PROPERTY = 'currentContextNode';

/** What a strategy speaks of when it describes its attempt. */
export const FindLevel = {
  Element: 'element',
  Ancestor: 'ancestor',
  ShadowParent: 'shadow parent',
} as const;
export type FindLevel = (typeof FindLevel)[keyof typeof FindLevel];

const IDENTIFYING_PROPERTIES_EXCEPT_TEXT = [
  'tag_name',
  'href',
  'src',
  'alt',
  'value',
  'name',
  'inputElementType',
  'label',
  'form',
  'for_attr',
] as const;

export const IDENTIFYING_PROPERTIES = [...IDENTIFYING_PROPERTIES_EXCEPT_TEXT, 'text'] as const;

export const BOUNDING_BOX_PROPERTIES = [
  'bounding_x',
  'bounding_y',
  'bounding_height',
  'bounding_width',
] as const;

/** The node that the selector is looked up in; without one, the page's document. */
export function getSelectorContextNode(selector: ElementSelector | undefined): Node {
  return selector?.[SELECTOR_CONTEXT_NODE_PROPERTY] || document;
}

/** False for a document or a shadow root, from which no relative XPath is written. */
export function isElementNode(node: Node | undefined): node is Element {
  return node?.nodeType === 1;
}

export function getLatestOverrideSelector(descriptor: FindDescriptor): ElementSelector | undefined {
  return validateAndSortSelectorOverrides(descriptor.overrides ?? [])[0]?.selector;
}

export function getLatestSelector(descriptor: FindDescriptor): ElementSelector {
  return getLatestOverrideSelector(descriptor) ?? descriptor.selector;
}

/** The recorded selector, or the accepted override that the id names. */
export function getSelectorVariant(descriptor: FindDescriptor, selectorVariantId?: string): ElementSelector {
  if (selectorVariantId === undefined || selectorVariantId === descriptor.selector.uuid) {
    return descriptor.originalSelector ?? descriptor.selector;
  }
  const overrides = validateAndSortSelectorOverrides(descriptor.overrides ?? []);
  const override = overrides.find(entry => entry.selector_variant_id === selectorVariantId);
  return override?.selector ?? getLatestSelector(descriptor);
}
