import type { FindDescriptor } from './types.ts';

/** "./span" for an element inside the ancestor; nothing for any other. */
export function computeRelativeXpath(xpath: string, ancestorXpath: string): string | undefined {
  const rest = xpath.startsWith(ancestorXpath) ? xpath.slice(ancestorXpath.length) : '';
  return rest.startsWith('/') ? `.${rest}` : undefined;
}

export function isRelativeXpath(xpath: string, ancestorXpath: string, relativeXpath: string): boolean {
  return ancestorXpath + relativeXpath.slice(1) === xpath;
}

function matchesAncestorXpath(target: FindDescriptor, candidate: FindDescriptor): boolean {
  const { relative_xpath, xpath } = target.selector;
  const ancestorXpath = candidate.selector.xpath;
  return (
    !!relative_xpath && !!xpath && !!ancestorXpath && isRelativeXpath(xpath, ancestorXpath, relative_xpath)
  );
}

export function isAncestor(target: FindDescriptor, candidate: FindDescriptor): boolean {
  const { relative_xpath, findable_ancestor_uuid } = target.selector;
  if (!findable_ancestor_uuid) return !!relative_xpath;
  return findable_ancestor_uuid === candidate.selector.uuid || matchesAncestorXpath(target, candidate);
}

/** The find of the ancestor that scopes the search for the target. */
export function getAncestorDescriptor(target: FindDescriptor): FindDescriptor | undefined {
  const ancestor = target.auxiliaryDescriptors?.find(auxiliary => isAncestor(target, auxiliary));
  if (!ancestor) return undefined;
  const { currentContextNode } = target.selector;
  const isInShadowRoot = currentContextNode?.nodeName === '#document-fragment';
  return {
    ...(target.type && { type: target.type }),
    ...(target.findOptions && { findOptions: target.findOptions }),
    ...ancestor,
    // On a selector of its own: no node of a page may stay behind in a step's descriptor.
    ...(isInShadowRoot && { selector: { ...ancestor.selector, currentContextNode } }),
    auxiliaryDescriptors: target.auxiliaryDescriptors!.filter(auxiliary => auxiliary !== ancestor),
  };
}
