/*
 * Lists the elements that the user may have meant along with the picked one, each with a selector
 * of its own and a flag for the picked one. If the target has repeats itself, their paths are
 * looked up directly. Otherwise the repeats of its ancestor are walked, and in each of them the
 * counterpart of the target is searched. Both ways start from recorded paths, so elements that are
 * no longer found drop out.
 */
import {
  createCoreLocatorsStrategy,
  elementToSelector,
  FindExecutionConfiguration,
  type FoundElementSelectors,
  findByPlace,
  getAncestorSelector,
  getElementInShadowRootByXpath,
  getTargetSelector,
  SELECTOR_CONTEXT_NODE_PROPERTY,
  toFindOneDescriptor,
} from '../../../find/index.ts';
import { getAttributePropertyMap, getElementByXpath } from '../../../model/page/dom/index.ts';
import { type ElementSelector, uuidV4 } from '../../../model/page/index.ts';
import type { SelectionRepeat } from '../../../trainer/store/find-configuration/search-result.ts';
import { withoutTypedValue } from '../records/element-description.ts';

/** Like the picked one, it is told by its row. */
const describe = (element: Element, { row_of, place_in_row }: ElementSelector): ElementSelector => ({
  ...withoutTypedValue(elementToSelector(element, undefined, uuidV4(), false)),
  ...(row_of && { row_of }),
  ...(place_in_row && { place_in_row }),
});

/** Paths in the order in which their elements stand: "li[2]" before "li[10]". */
const compareXpaths = (a = '', b = ''): number => a.localeCompare(b, 'en', { numeric: true });

/** The elements that repeat the picked one, by themselves or with the ancestor that they lie in. */
export async function getSelectionRepeats(
  elementSelector: FoundElementSelectors,
  shadowRoot?: ShadowRoot,
): Promise<SelectionRepeat[]> {
  // Paths from inside a shadow tree mean nothing to the document and are looked up from its root.
  const find = (xpath: string) =>
    (shadowRoot ? getElementInShadowRootByXpath(xpath, shadowRoot) : getElementByXpath(xpath)) ?? undefined;
  const target = getTargetSelector(elementSelector);
  const ancestor = getAncestorSelector(elementSelector);
  // Repeats of the target win over those of the ancestor. With neither, the list is empty, and
  // nothing is offered.
  if (target?.repeat_xpaths) return repeatsOfTarget(target, ancestor, find);
  return target && ancestor?.repeat_xpaths ? repeatsOfAncestor(target, ancestor, find) : [];
}

type Find = (xpath: string) => Element | undefined;

/**
 * Puts the picked element's own path in its place among the others. The spread makes a new array,
 * so sorting leaves the selector as it is.
 */
const pathsOf = ({ repeat_xpaths = [], xpath = '' }: ElementSelector): string[] =>
  [...repeat_xpaths, xpath].sort(compareXpaths);

function repeatsOfTarget(
  target: ElementSelector,
  ancestorSelector: ElementSelector | undefined,
  find: Find,
): SelectionRepeat[] {
  // The index counts paths, not elements found: if the second of three is gone, the others keep 0
  // and 2.
  return pathsOf(target).flatMap((xpath, index) => {
    const element = find(xpath);
    if (!element) return [];
    const chosen = xpath === target.xpath;
    return {
      ancestorSelector,
      availableAttrProps: getAttributePropertyMap(element),
      chosen,
      groupSelectorRole: 'target' as const,
      index,
      targetSelector: describe(element, target),
    };
  });
}

async function repeatsOfAncestor(
  target: ElementSelector,
  ancestor: ElementSelector,
  find: Find,
): Promise<SelectionRepeat[]> {
  // Keyed by the path of the element found, since two containers may lead to the same one. The
  // first in document order is kept.
  const byTarget = new Map<string, Omit<SelectionRepeat, 'index'>>();
  for (const xpath of pathsOf(ancestor)) {
    const container = find(xpath);
    const element = container && (await findInside(container, target, ancestor));
    if (!element) continue;
    const targetSelector = describe(element, target);
    const path = targetSelector.xpath ?? '';
    if (byTarget.has(path)) continue;
    // The index is left out until all are known and sorted.
    byTarget.set(path, {
      ancestorSelector: describe(container, ancestor),
      availableAttrProps: getAttributePropertyMap(element),
      chosen: xpath === ancestor.xpath,
      groupSelectorRole: 'ancestor',
      targetSelector,
    });
  }
  // Sorted again by the elements' own paths, as the map follows the order of the containers. The
  // numbers then run from 0 without gaps.
  return [...byTarget.entries()]
    .sort(([a], [b]) => compareXpaths(a, b))
    .map(([, repeat], index) => ({ ...repeat, index }));
}

/** As a run finds it in a row that the user has chosen: there it is another one than the picked one. */
async function findInside(
  container: Element,
  target: ElementSelector,
  ancestor: ElementSelector,
): Promise<Element | undefined> {
  // A known place in the row is enough, and no search is needed.
  if (target.place_in_row) return findByPlace(target, container);
  // The container becomes the context of the search, in place of the whole document.
  const descriptor = toFindOneDescriptor({ ...target, [SELECTOR_CONTEXT_NODE_PROPERTY]: container });
  const configuration = { ordinalPreference: { position: 1 } };
  // The ancestor is asked for as the first of its kind; its count among all rows would not fit
  // within a single one.
  descriptor.auxiliaryDescriptors = [{ selector: ancestor, configuration }];
  const found = await createCoreLocatorsStrategy(0).find(descriptor, new FindExecutionConfiguration());
  // A row without a counterpart is no error: the caller skips it.
  return found.success ? found.foundElement : undefined;
}
