import {
  getTagNameFromElement,
  maybeGetRootNode,
  membersOf,
  parentElementOf,
  xpathElement,
} from '../../model/page/dom/index.ts';
import type { ElementSelector, PropertyComparator } from '../../model/page/index.ts';
import { FindResultLogSeverity, FindResultLogType } from '../match/constants.ts';
import { getSelectorContextNode, SELECTOR_CONTEXT_NODE_PROPERTY } from '../match/selector-variants.ts';
import type { FindLog } from '../types.ts';
import { createTextTest } from './text-search.ts';
import { xpathToCss } from './xpath-to-css.ts';

/** A starting node or a shadow host, with the hosts found directly in its tree. */
interface ShadowTreeNode {
  element: Node;
  shadowChildren: ShadowTreeNode[];
  /** Empty for the starting node; `-0-2` for the third host inside its first one. */
  locationId: string;
}

type ShadowMap = Map<string, Node>;

const maxShadowParents = 10;

function isShadowRoot(node: Node | null | undefined): node is ShadowRoot {
  return node?.nodeName === '#document-fragment';
}

/** Fills the map with the nodes of the tree, each after the hosts inside it. */
function getShadowsRootInNode(
  shadowMap: ShadowMap,
  node?: Node,
  locationId = '',
  addSelf = true,
): ShadowTreeNode {
  const treeNode: ShadowTreeNode = { element: node ?? document, shadowChildren: [], locationId };
  const searchRoot = isShadowRoot(node)
    ? node
    : ((node && membersOf(node as Element).shadowRoot) ?? document);
  for (const element of membersOf(searchRoot).querySelectorAll('*')) {
    if (!membersOf(element).shadowRoot) continue;
    const childId = `${locationId}-${treeNode.shadowChildren.length}`;
    treeNode.shadowChildren.push(getShadowsRootInNode(shadowMap, element, childId));
  }
  if (node && addSelf) shadowMap.set(locationId, node);
  return treeNode;
}

export function getShadowRootsForContext(contextNode?: Node): {
  shadowMap: ShadowMap;
  shadowTree: ShadowTreeNode;
} {
  const shadowMap: ShadowMap = new Map();
  return { shadowTree: getShadowsRootInNode(shadowMap, contextNode), shadowMap };
}

/** Every host beneath the node, nested ones before their own host; without a shadow tree, those of the document. */
export function getChildrenShadowRoots(node?: Node): Element[] {
  const shadowMap: ShadowMap = new Map();
  getShadowsRootInNode(shadowMap, node, undefined, false);
  return [...shadowMap.values()] as Element[];
}

/** The hosts that enclose the element, innermost first. */
export function getShadowParents(element?: Element): Element[] {
  const hosts: Element[] = [];
  let host = element && maybeGetShadowRootHostFromElement(element);
  while (host && hosts.length < maxShadowParents) {
    hosts.push(host);
    host = maybeGetShadowRootHostFromElement(host);
  }
  return hosts;
}

export function maybeGetShadowRootAsDocumentFragment(element: Element): ShadowRoot | undefined {
  const root = maybeGetRootNode(element);
  return isShadowRoot(root) ? root : undefined;
}

function maybeGetShadowRootHostFromElement(element: Element): Element | undefined {
  return maybeGetShadowRootAsDocumentFragment(element)?.host;
}

/** The element and its parents, up to the top of its tree. */
export function getPathForElement(element: Element): Element[] {
  const path = [element];
  for (let parent = parentElementOf(element); parent; parent = parentElementOf(parent)) path.push(parent);
  return path;
}

/** The path from the document, or from the shadow root that the path ends in. */
export function createXpathFromPathArrayForShadowDom(path: readonly Element[]): string {
  const top = path.at(-1)!;
  const shadowRoot = maybeGetShadowRootAsDocumentFragment(top);
  const steps = path.slice(0, -1).map((element, at) => xpathElement(element, path[at + 1]!));
  if (shadowRoot) steps.push(`//${xpathElement(top, shadowRoot)}`);
  else if (getTagNameFromElement(top) === 'html') steps.push('//html[1]');
  return steps.reverse().join('/');
}

/** A find without a context node runs in the document. */
export function isCurrentContextInShadowRoot(selector: ElementSelector, logger?: FindLog): boolean {
  try {
    return isShadowRoot(maybeGetRootNode(selector[SELECTOR_CONTEXT_NODE_PROPERTY]));
  } catch (error) {
    const message = `Error trying to determine if context for selector was within a shadow root.${error}`;
    if (logger) logger.logInternal('ShadowDom', FindResultLogType.Error, FindResultLogSeverity.Warn, message);
    else console.warn(message);
    return false;
  }
}

/**
 * Elements that show the text, or hold it in theirs, case and white space aside. An element beneath a host inside the
 * context is listed once for each of the two.
 */
export function getAllElementsByTextAcrossShadowDoms(
  contextNode: Node,
  text: string,
  extractText: (element: Element) => string | undefined,
  tagName?: string,
  comparator?: PropertyComparator,
): Element[] {
  const isWanted = createTextTest(text, comparator);
  const css = tagName ? CSS.escape(tagName) : '*';
  const { shadowMap } = getShadowRootsForContext(contextNode);
  const elements = [...shadowMap.values()].flatMap(node => [
    ...membersOf(node as ParentNode).querySelectorAll(css),
  ]);
  return elements.filter(
    element =>
      !['script', 'style'].includes(getTagNameFromElement(element)!) && isWanted(extractText(element)),
  );
}

/** Whether the element lies beneath the node, in its tree or in a shadow tree inside it. */
export function isBeneath(element: Element, contextNode: Node): boolean {
  let inside: Element | undefined = element === contextNode ? undefined : element;
  while (inside && !membersOf(contextNode).contains(inside))
    inside = maybeGetShadowRootHostFromElement(inside);
  return inside !== undefined;
}

export function getElementInShadowRootByXpath(
  xpath: string,
  root: ParentNode & Node,
  swallowErrors = true,
): Element | undefined {
  try {
    return findByXPath(xpath, root);
  } catch (error) {
    if (!swallowErrors) throw error;
    console.error(error);
    return undefined;
  }
}

export function getXpathInShadowRoot(
  selector: ElementSelector,
  xpath: string,
  logger: FindLog,
): Element | undefined {
  try {
    const anywhere = xpath.startsWith('//') || xpath.startsWith('html') ? xpath : `//${xpath}`;
    return findByXPath(anywhere, getSelectorContextNode(selector) as ParentNode & Node);
  } catch (error) {
    const message = `Error converting and then locating an element by xpath within a shadow root.${error}`;
    logger.logInternal('locator', FindResultLogType.Error, FindResultLogSeverity.Warn, message);
    return undefined;
  }
}

/** Recorded paths start at a child of the root, so a look-alike further down counts only when there is none. */
function findByXPath(xpath: string, root: ParentNode & Node): Element | undefined {
  const css = xpathToCss(xpath);
  const start = isShadowRoot(root) ? ':host' : ':scope';
  const query = (path: string) => membersOf(root).querySelector(path);
  return query(`${start} > ${css}`) ?? query(css) ?? undefined;
}
