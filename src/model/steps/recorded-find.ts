import {
  type ElementSelectorStore,
  type FoundElementSelectors,
  isInvalidElementSelectors,
  toFindOneDescriptor,
} from '../../find/selectors/index.ts';
import {
  type ConfidenceLevel,
  type ElementSelector,
  type FindDescriptor,
  FindType,
  isCustomFindDescriptor,
  isWebViewFindElementDescriptor,
  type SelectorPrototype,
} from '../page/index.ts';
import { deepCopy } from './copy.ts';
import type { AnyFind, FlowItem } from './flow-item.ts';

const customFindTypes: unknown[] = [FindType.FIND_FIRST, FindType.FIND_LAST, FindType.FIND_ALL];

/** The custom finds that the trainer records. */
export const isCustomFindType = (type: unknown): boolean => customFindTypes.includes(type);

/** The find of a new step, its selectors registered in the recording's store. */
export function createFindDescriptor(item: FlowItem, store: ElementSelectorStore): AnyFind {
  const { elementSelectors, shadowParents } = item;
  const prototype =
    item.selectorPrototype ?? (elementSelectors ? undefined : ({ ...item } as SelectorPrototype));
  const descriptor = deepCopy(item.findDescriptor) ?? {};
  const register = (selector: ElementSelector) =>
    createAndRegisterSelectorAndShadowParents(store, shadowParents, selector, selector).selector;

  if (isWebViewFindElementDescriptor(descriptor)) {
    const inside = descriptor.webView.descriptor.findTarget;
    const webView = descriptor.findTarget as unknown as { selector: ElementSelector };
    webView.selector = register(webView.selector);
    inside.selector = register(inside.selector);
    return descriptor;
  }
  if (isCustomFindType(descriptor.type) || isCustomFindDescriptor(descriptor)) {
    descriptor.foundElementSelectors ??= createAndRegisterSelector(store, elementSelectors, prototype);
    return descriptor;
  }
  const selector = descriptor.selector ?? deepCopy(item.selector);
  if (!selector) {
    return buildFindDescriptor(
      store,
      elementSelectors,
      prototype,
      shadowParents,
      item.shadowParentsFindingConfidence,
    );
  }
  descriptor.type = FindType.FIND_ONE;
  descriptor.selector = register(selector);
  if (shadowParents?.length) descriptor.shadowParents ??= registerShadowParents(store, shadowParents);
  return descriptor;
}

/** The find of a recorded element: itself, under the ancestor and the shadow hosts it was recorded with. */
export function buildFindDescriptor(
  store: ElementSelectorStore,
  elementSelectors: FoundElementSelectors | undefined,
  prototype: SelectorPrototype | undefined,
  shadowParents?: ElementSelector[],
  _confidence?: ConfidenceLevel,
): FindDescriptor {
  const descriptor = toFindOneDescriptor(createAndRegisterSelector(store, elementSelectors, prototype));
  if (shadowParents?.length) descriptor.shadowParents = registerShadowParents(store, shadowParents);
  return descriptor;
}

function createAndRegisterSelectorAndShadowParents(
  store: ElementSelectorStore,
  shadowParents: ElementSelector[] | undefined,
  selector: FoundElementSelectors | undefined,
  prototype: SelectorPrototype | ElementSelector | undefined,
): { selector: ElementSelector } {
  registerShadowParents(store, shadowParents);
  return { selector: createAndRegisterSelector(store, selector, prototype) as ElementSelector };
}

/** The store answers with the record it already holds for the element, or with the new one. */
export function createAndRegisterSelector(
  store: ElementSelectorStore,
  elementSelectors: FoundElementSelectors | undefined,
  prototype?: object,
  context?: unknown,
): FoundElementSelectors {
  const input = { ...prototype, ...(elementSelectors && { elementSelectors }) };
  const selector = store.generateSelector(input, context) as FoundElementSelectors | undefined;
  if (selector && !isInvalidElementSelectors(selector)) return selector;
  const message =
    'Invalid selector generated. Please contact vorn Support if this persists. Additional info:';
  console.error(message, selector);
  throw new Error(`${message}\n${JSON.stringify(selector)}`);
}

function registerShadowParents(
  store: ElementSelectorStore,
  shadowParents: ElementSelector[] | undefined,
): ElementSelector[] {
  return (shadowParents ?? []).map(parent => createAndRegisterSelector(store, parent) as ElementSelector);
}
