import {
  createXpathFromPathArrayForShadowDom,
  getChildrenShadowRoots,
  getElementInShadowRootByXpath,
  getFoundTargetSelector,
  getPathForElement,
} from '../../../find/index.ts';
import { findAllByQuery, getElementByXpath } from '../../../model/page/dom/index.ts';
import {
  type CustomFindDescriptor,
  type ElementSelector,
  FindType,
  isCustomFindDescriptor,
} from '../../../model/page/index.ts';
import type { SelectionTarget } from '../../../trainer/store/slices/selections.ts';

export function getElementMatchingSelectionTarget({
  findDescriptor,
}: SelectionTarget): Element | Element[] | undefined {
  if (!findDescriptor) return undefined;
  if (findDescriptor.primarySelectors) return findByType(findDescriptor);
  const xpath = getFoundTargetSelector(findDescriptor)?.xpath;
  const { shadowParents } = findDescriptor;
  if (!shadowParents?.length) return (xpath && getElementByXpath(xpath)) || undefined;
  const root = findShadowRoot(shadowParents);
  return xpath && root ? getElementInShadowRootByXpath(xpath, root) : undefined;
}

function findByType(descriptor: CustomFindDescriptor): Element | Element[] | undefined {
  if (!isCustomFindDescriptor(descriptor)) return undefined;
  const found = findAllByQuery(descriptor.primarySelectors);
  const wanted: Record<string, () => Element | Element[] | undefined> = {
    [FindType.FIND_FIRST]: () => found[0],
    [FindType.FIND_LAST]: () => found.at(-1),
    [FindType.FIND_ALL]: () => found,
  };
  return wanted[descriptor.type]?.();
}

/** From the document inwards, one host at a time. */
function findShadowRoot(shadowParents: readonly ElementSelector[]): ShadowRoot | undefined {
  let host: Element | undefined;
  for (const { xpath } of shadowParents) {
    host = getChildrenShadowRoots(host).find(
      candidate => createXpathFromPathArrayForShadowDom(getPathForElement(candidate)) === xpath,
    );
    if (!host) return undefined;
  }
  return host?.shadowRoot ?? undefined;
}
