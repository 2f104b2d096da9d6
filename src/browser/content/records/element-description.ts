import {
  createFindOneSelector,
  type ElementFullSelectorCache,
  elementToSelector,
  Logger,
  type SelectorSearchResult,
  withSigns,
} from '../../../find/index.ts';
import { createXPathFromElement, getClassNameFromElement, membersOf } from '../../../model/page/dom/index.ts';
import { type ElementSelector, type FindOptions, ignoreValueAttribute } from '../../../model/page/index.ts';
import { readWithoutPointer } from '../pointer-classes.ts';
import type { SpokenNames } from './given-names.ts';
import { spokenNamesOf } from './spoken-names.ts';
import { spokenValueOf } from './spoken-values.ts';

/** How steps will find an element again: by itself, or by itself and the ancestor that tells it from those like it. */
export interface ElementDescription {
  elementSelectors: ElementSelector | ElementSelector[];
  findOptions?: FindOptions;
}

type Role = 'target' | 'ancestor';

/** Which elements repeat others, by the uuid under which a cache knows how one of them is found. */
const repeating = new WeakMap<ElementFullSelectorCache, Map<string, Role>>();

/** Without the state of the page, which no step keeps. */
const readElement = (element: Element): ElementSelector =>
  elementToSelector(element, undefined, undefined, false);

/** For somebody who picks an element and may mean its place in a list, however long that is. */
export const searchSelector = (element: Element): SelectorSearchResult =>
  readWithoutPointer(element, () =>
    createFindOneSelector(element, new Logger(), readElement, undefined, undefined, true),
  );

/** An element that was described before, and still looks the same, keeps its selectors. */
export function describeElement(
  element: Element,
  cache: ElementFullSelectorCache,
  latestSearch?: SelectorSearchResult,
): ElementDescription {
  const isRested = !latestSearch && rested?.element === element && rested.at > lastDeed;
  if (isRested && (isAsItWas(rested!) || hasTipIn(rested!))) return rested!.description;
  return readWithoutPointer(element, () => describeNow(element, cache, latestSearch));
}

function describeNow(
  element: Element,
  cache: ElementFullSelectorCache,
  latestSearch?: SelectorSearchResult,
): ElementDescription {
  const logger = new Logger();
  const known = cache.fullSelectorForElement(element, logger);
  if (known)
    return toDescription(element, refresh(known, element, cache), repeating.get(cache)?.get(known[0]!.uuid!));

  const search = latestSearch ?? createFindOneSelector(element, logger, readElement);
  const chosen = [search.chosenElementSelectorCandidate.selector].flat().map(withoutTypedValue);
  const chain = cache.addFullSelector(chosen)!;
  readAt.set(element, performance.now());
  const role = repeatingRole(search);
  if (role) {
    const roles = repeating.get(cache) ?? new Map<string, Role>();
    repeating.set(cache, roles.set(chain[0]!.uuid!, role));
  }
  return toDescription(element, chain, role, search.timeTakenMillis);
}

interface Rested {
  element: Element;
  description: ElementDescription;
  parts: readonly Element[];
  /** What is written in it, with the nodes that hold it. */
  texts: Map<Node, string>;
  /** Where it stands, and how. */
  state: string;
  at: number;
}

let rested: Rested | undefined;

/** As the pointer comes to it: what a page shows under the pointer will not be there when a step looks for it. */
export function describeAtRest(element: Element, cache: ElementFullSelectorCache): void {
  const description = describeElement(element, cache);
  if (rested?.element === element && rested.description === description) return;
  rested = {
    element,
    description,
    parts: [...element.children],
    texts: textsIn(element),
    state: stateOf(element),
    at: performance.now(),
  };
}

const stateOf = (element: Element): string =>
  [
    createXPathFromElement(element),
    ...[...membersOf(element).attributes].map(({ name, value }) => `${name}=${value}`),
    membersOf(element).textContent,
  ].join('\n');

const isAsItWas = ({ element, at, state }: Rested): boolean =>
  performance.now() - at < freshMs && stateOf(element) === state;

/** Nothing but more text, as of a tip: a page that goes on with its work takes away what stood there. */
function hasTipIn({ element, parts, texts }: Rested): boolean {
  const now = textsIn(element);
  const isWhole = parts.every(part => part.parentNode === element);
  return isWhole && now.size > texts.size && [...texts].every(([node, text]) => now.get(node) === text);
}

function textsIn(element: Element): Map<Node, string> {
  const found = new Map<Node, string>();
  const walker = document.createTreeWalker(element, NodeFilter.SHOW_TEXT);
  for (let node = walker.nextNode(); node; node = walker.nextNode()) {
    const { data } = node as Text;
    if (data.trim()) found.set(node, data);
  }
  return found;
}

/** The press follows when the pointer has rested: nothing around the element is read twice for it. */
const freshMs = 1_000;
const readAt = new WeakMap<Element, number>();
let lastDeed = 0;

/** Somebody has done something: the page may look different by now. */
export function readAgain(): void {
  lastDeed = performance.now();
}

/** The element looks the same, but other things may stand around it by now. */
function refresh(
  known: ElementSelector[],
  element: Element,
  cache: ElementFullSelectorCache,
): ElementSelector[] {
  const now = performance.now();
  if ((readAt.get(element) ?? Number.NEGATIVE_INFINITY) > Math.max(lastDeed, now - freshMs)) return known;
  readAt.set(element, now);
  const [{ class_name: _, ...target }, ...ancestors] = known as [ElementSelector];
  const className = getClassNameFromElement(element);
  const chain = [
    withSigns({ ...target, ...(className && { class_name: className }) }, element),
    ...ancestors,
  ];
  cache.fullSelectorsByUuid.set(target.uuid!, chain);
  return chain;
}

/** What somebody has typed into a field does not tell which field it is. */
export function withoutTypedValue(selector: ElementSelector): ElementSelector {
  if (!ignoreValueAttribute(selector)) return selector;
  const { value: _, ...own } = selector;
  return own;
}

/** Which part of the selector the page has several of. */
export function repeatingRole({
  chosenGroupSelectorCandidate: group,
}: SelectorSearchResult): Role | undefined {
  if (!group) return undefined;
  return group.ancestorSelector?.repeat_xpaths ? 'ancestor' : 'target';
}

type Selectors = ElementSelector | ElementSelector[];

/** With what people call the element, for the sentence of its step. */
export const withSpokenNames = (element: Element, selectors: Selectors): Selectors =>
  withNames(selectors, target => spokenNamesOf(element, target));

/** Of one that was picked: a step may be about what it says. */
export const withValueNames = (element: Element, selectors: Selectors): Selectors =>
  readWithoutPointer(element, () =>
    withNames(selectors, target => ({
      ...spokenNamesOf(element, target),
      ...spokenValueOf(element, target),
    })),
  );

function withNames(selectors: Selectors, namesOf: (target: ElementSelector) => SpokenNames): Selectors {
  const [target, ...ancestors] = [selectors].flat();
  const own = { ...target!, ...namesOf(target!) };
  return ancestors.length ? [own, ...ancestors] : own;
}

function toDescription(
  element: Element,
  selectors: ElementSelector[],
  role: Role | undefined,
  milliseconds?: number,
): ElementDescription {
  const trainingHints = {
    ...(milliseconds && { selectorEvalMillis: milliseconds }),
    ...(role && { repeatedElementDetected: [role] }),
  };
  return {
    elementSelectors: withSpokenNames(element, selectors),
    ...(Object.keys(trainingHints).length > 0 && { findOptions: { trainingHints } }),
  };
}
