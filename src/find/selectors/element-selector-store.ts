import {
  areSelectorsEqual,
  type ElementSelector,
  ignoreValueAttribute,
  isMobileElementSelector,
  PROTOTYPE_TO_SELECTOR_ATTRIBUTE_MAP as keysByField,
  type MobileElementSelector,
  SELECTOR_EQUIVALENCE_IGNORED_KEYS,
  type SelectorPrototype,
  type SelectorPrototypeField,
  SelectorStore,
  type StoredSelector,
} from '../../model/page/index.ts';
import type { ElementSelectorInput, FoundElementSelectors } from './types.ts';

type AnyElementSelector = ElementSelector | MobileElementSelector;

type Stored = StoredSelector<AnyElementSelector>;

const pathOf = (selector: AnyElementSelector) =>
  isMobileElementSelector(selector) ? undefined : selector.xpath;

/** The selectors of each store by path. They stand beside the stores, which are copied and sent as plain data. */
const indices = new WeakMap<object, Map<string | undefined, Stored[]>>();

/** The selectors of one recording: steps on the same element share one selector and its uuid. */
export class ElementSelectorStore extends SelectorStore<AnyElementSelector, ElementSelectorInput> {
  override buildSelector(input: ElementSelectorInput): FoundElementSelectors | MobileElementSelector {
    if ('elementSelectors' in input && input.elementSelectors) return input.elementSelectors;
    if (isMobileElementSelector(input)) return input;
    return selectorPrototypeToSelector(input as SelectorPrototype);
  }

  /** Paths nearly always tell elements apart, and a store of a long test holds thousands of selectors. */
  override selectorFor(selector: AnyElementSelector, context?: unknown): AnyElementSelector | undefined {
    return this.index
      .get(pathOf(selector))
      ?.find(stored => stored.context === context && this.matchingSelector(selector, stored.holder.selector))
      ?.holder.selector;
  }

  /** Under its old identity, but as it is now: what stands around it may have changed since. */
  protected override takeAgain(known: AnyElementSelector, selector: AnyElementSelector): AnyElementSelector {
    return isMobileElementSelector(selector)
      ? known
      : { ...selector, ...(known.uuid && { uuid: known.uuid }) };
  }

  private get index(): Map<string | undefined, Stored[]> {
    let index = indices.get(this.selectors);
    if (!index) {
      index = Map.groupBy(Object.values(this.selectors), ({ holder }) => pathOf(holder.selector));
      indices.set(this.selectors, index);
    }
    return index;
  }

  protected override keep(uuid: string, stored: Stored): void {
    const index = indices.get(this.selectors);
    const path = pathOf(stored.holder.selector);
    if (Object.hasOwn(this.selectors, uuid)) indices.delete(this.selectors);
    else if (index?.has(path)) index.get(path)!.push(stored);
    else index?.set(path, [stored]);
    super.keep(uuid, stored);
  }

  override matchingSelector(a: AnyElementSelector, b: AnyElementSelector): boolean {
    if (isMobileElementSelector(a) && isMobileElementSelector(b)) {
      return a.android ? isSameData(a.android, b.android) : isSameData(a.iOS, b.iOS);
    }
    if (isMobileElementSelector(a) || isMobileElementSelector(b)) return false;
    return a.xpath === b.xpath && areSelectorsEqual(a, b, true, SELECTOR_EQUIVALENCE_IGNORED_KEYS);
  }
}

/** Carries over what the page read of an element; what the user typed into it does not identify it. */
export function selectorPrototypeToSelector(
  prototype: Partial<SelectorPrototype> | undefined,
  dropIgnoredValue = true,
): ElementSelector {
  const selector: ElementSelector = { uuid: '' };
  for (const field in prototype) {
    const key = Object.hasOwn(keysByField, field) && keysByField[field as SelectorPrototypeField];
    const value = key && prototype[field as SelectorPrototypeField];
    if (key && typeof value === 'string' && value) selector[key] = value;
  }
  if (prototype?.appState) selector.app_state = prototype.appState;
  if (prototype?.otherAttributes) selector.other_attributes = prototype.otherAttributes;
  if (dropIgnoredValue && ignoreValueAttribute(selector)) delete selector.value;
  return selector;
}

function isSameData(a: unknown, b: unknown): boolean {
  if (Object.is(a, b)) return true;
  if (typeof a !== 'object' || typeof b !== 'object' || !a || !b) return false;
  if (Array.isArray(a) !== Array.isArray(b)) return false;
  const keys = Object.keys(a);
  return (
    keys.length === Object.keys(b).length &&
    keys.every(key => Object.hasOwn(b, key) && isSameData(Reflect.get(a, key), Reflect.get(b, key)))
  );
}
