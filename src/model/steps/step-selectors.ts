import type { ElementSelectorStore } from '../../find/selectors/index.ts';
import { type ElementSelector, type FindDescriptor, fieldsOf } from '../page/index.ts';
import { deepCopy } from './copy.ts';

/** A value of more characters says nothing that would help to find an element. */
const MAX_SELECTOR_ATTRIBUTE_LENGTH = 10_000;

/** Selector keys that are kept however long they are. */
const FIND_DESCRIPTOR_PROPERTIES_IGNORED_FOR_SANITIZATION: readonly string[] = [
  'css_query',
  'innerText',
  'other_attributes',
  'relative_xpath',
  'xpath',
];

/** Makes the selectors of a step that was not recorded known to the recording. */
export function addStepSelectors(step: object, store: ElementSelectorStore): void {
  store.addSelector(elementSelectorsOf((step as { findDescriptor?: unknown }).findDescriptor));
}

function elementSelectorsOf(descriptor: unknown): ElementSelector[] {
  const { selector, shadowParents, auxiliaryDescriptors, foundElementSelectors } = fieldsOf(descriptor);
  return [
    ...(selector ? [selector] : []),
    ...(shadowParents ?? []),
    // Copies: the store takes their type off, which belongs to the step's line.
    ...[foundElementSelectors ?? []].flat().map(found => ({ ...found })),
    ...(auxiliaryDescriptors ?? []).flatMap(elementSelectorsOf),
  ];
}

/** The find without what was recorded of the page and without overlong values. */
function recursivelySanitizeSelectorsInDescriptor<T extends Partial<FindDescriptor>>(descriptor: T): T {
  const auxiliaryDescriptors = descriptor.auxiliaryDescriptors?.map(recursivelySanitizeSelectorsInDescriptor);
  if (!descriptor.selector) return descriptor;
  const selector = Object.fromEntries(
    Object.entries(descriptor.selector).filter(([key, value]) => {
      const isOverlong = typeof value === 'string' && value.length > MAX_SELECTOR_ATTRIBUTE_LENGTH;
      const isKept = FIND_DESCRIPTOR_PROPERTIES_IGNORED_FOR_SANITIZATION.includes(key);
      return key !== 'app_state' && (!isOverlong || isKept);
    }),
  );
  return { ...descriptor, ...(auxiliaryDescriptors && { auxiliaryDescriptors }), selector };
}

/** For hosts that store steps themselves. */
export function sanitizeSelectors<T extends { findDescriptor?: Partial<FindDescriptor> }>(
  steps: readonly T[],
): T[] {
  const copies = deepCopy([...steps]);
  for (const step of copies) {
    if (!step.findDescriptor?.selector) continue;
    step.findDescriptor = recursivelySanitizeSelectorsInDescriptor(step.findDescriptor);
  }
  return copies;
}
