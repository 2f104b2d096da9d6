import { isElementInShadowRoot } from '../../model/page/dom/index.ts';
import { ignoreValueAttribute } from '../../model/page/index.ts';
import {
  createFindOneSelector,
  createUnifiedExecutionStrategy,
  elementToSelector,
  evaluateShadowParentFindability,
  FindAction,
  FindExecutionConfiguration,
  findAskedFor,
  getNowInMillis,
  Logger,
  type Question,
  toFindOneDescriptor,
  withSigns,
} from '../index.ts';

/** What a step keeps of a click on the element. */
export function record(element: Element) {
  const { selector } = createFindOneSelector(element, new Logger()).chosenElementSelectorCandidate;
  const descriptor = toFindOneDescriptor(structuredClone(selector));
  if (ignoreValueAttribute(descriptor.selector)) delete descriptor.selector.value;
  if ((element as HTMLElement).isContentEditable) {
    const { text: _, ...untold } = descriptor.selector;
    descriptor.selector = withSigns(untold, element);
  }
  const hosts = isElementInShadowRoot(element) ? evaluateShadowParentFindability(element) : [];
  if (!hosts.length) return descriptor;
  const shadowParents = hosts.map(({ target, xpath }) => ({ ...elementToSelector(target), xpath }));
  return { ...descriptor, shadowParents };
}

/** Looks at once, and then as late in a find, when nothing waits any more for the page to become what it was. */
export async function replay(descriptor: ReturnType<typeof record>, patienceMs = 5200, pastMs = 5000) {
  const atOnce = await find(descriptor, 100, 0);
  return atOnce.foundElement ? atOnce : find(descriptor, patienceMs, pastMs);
}

function find(descriptor: ReturnType<typeof record>, patienceMs: number, pastMs: number) {
  const configuration = new FindExecutionConfiguration(patienceMs, getNowInMillis() - pastMs);
  const strategy = createUnifiedExecutionStrategy(undefined, descriptor);
  return new FindAction(strategy, 30_000).execute(descriptor, configuration, true);
}

/** As whoever checks what the element says, or whether it is there. */
export function ask(question: Question, descriptor: ReturnType<typeof record>, patienceMs = 5000) {
  const configuration = new FindExecutionConfiguration(patienceMs);
  const strategy = createUnifiedExecutionStrategy(undefined, descriptor);
  const look = () => new FindAction(strategy, 30_000).execute(descriptor, configuration, true);
  return findAskedFor(question, descriptor, configuration, look);
}
