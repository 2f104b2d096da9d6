import { elementAtOwnPath, getTextFromElement, membersOf } from '../../model/page/dom/index.ts';
import {
  compareStrings,
  type ElementSelector,
  type FindDescriptor,
  isChosenByUser,
} from '../../model/page/index.ts';
import { elementToSelector } from '../match/element-to-selector.ts';
import { getLatestSelector } from '../match/selector-variants.ts';
import type { Root } from '../recognition/element/relatives.ts';
import { findValue, isValueOfOther, saysOther } from '../recognition/values.ts';
import { getNowInMillis, sleep } from '../selectors/clock.ts';
import type { FindResult } from '../types.ts';
import type { FindExecutionConfiguration } from './execution-configuration.ts';
import { toFailedResult, toFoundResult } from './find-results.ts';

/** Pages show "Loading", or an old value, for a moment. */
const steadyMs = 300;
const pollMs = 50;
/** The page has work of its own: looking takes a tenth of its time at most. */
const timesAsLong = 10;

const pauseSince = (start: number): number => Math.max(pollMs, timesAsLong * (getNowInMillis() - start));

/** What somebody wants to know of an element: what it says or how it looks, or only whether it is there. */
export type Question = 'value' | 'presence';

/**
 * Who checks the status of an order means what stands behind "Status", whatever it says, and no "Paid" elsewhere.
 * `look`: the usual find, which knows an element by its words.
 */
export async function findAskedFor(
  question: Question,
  descriptor: FindDescriptor,
  configuration: FindExecutionConfiguration,
  look: () => Promise<FindResult>,
): Promise<FindResult> {
  const { auxiliaryDescriptors = [] } = descriptor;
  if ([descriptor, ...auxiliaryDescriptors].some(isChosenByUser)) return look();
  const recorded = getLatestSelector(descriptor);
  const isOther = ({ foundElement: found }: FindResult) =>
    found !== undefined &&
    ((question === 'presence' && saysOther(recorded, found)) || isValueOfOther(recorded, found));
  const usual = (async () => {
    for (;;) {
      const result = await look();
      const start = getNowInMillis();
      if (!isOther(result)) return result;
      if (!configuration.waitTimeRemainingMs()) return toFailedResult(result.strategyId, descriptor);
      await sleep(pauseSince(start));
    }
  })();
  // The page may be as broken as it likes: then the usual find says what is wrong with it.
  const value = awaitValue(descriptor, configuration, question).catch(() => usual);
  const found = await Promise.race([value, usual]);
  configuration.giveUp();
  return found ?? usual;
}

/** Nothing where the time is over, or somebody else has found it. */
async function awaitValue(
  descriptor: FindDescriptor,
  configuration: FindExecutionConfiguration,
  question: Question,
): Promise<FindResult | undefined> {
  const recorded = getLatestSelector(descriptor);
  let seen: { element: Element; text: string; since: number } | undefined;
  while (configuration.waitTimeRemainingMs()) {
    const start = getNowInMillis();
    const root = rootOf(descriptor);
    const element = root && findValue(recorded, root)?.element;
    const text = element && getTextFromElement(element);
    const now = getNowInMillis();
    if (element !== seen?.element || text !== seen?.text)
      seen = element && { element, text: text!, since: now };
    const isSteady = () => question === 'value' && now - seen!.since >= steadyMs;
    if (seen && (compareStrings(seen.text, recorded.text) || isSteady())) {
      return toValueResult(descriptor, seen.element);
    }
    await sleep(pauseSince(start));
  }
  return undefined;
}

/** Absent where the web component that holds the element stands elsewhere by now, which earlier recordings can't tell. */
function rootOf({ shadowParents = [], selector }: FindDescriptor): Root | undefined {
  if ((selector as ElementSelector).value_in_page !== undefined) return document;
  let root: Root | undefined = document;
  for (const { xpath = '' } of shadowParents) {
    const host: Element | undefined = root && elementAtOwnPath(xpath, root);
    root = host && (membersOf(host).shadowRoot ?? undefined);
  }
  return root;
}

/** It is no other element than the recorded one, whatever it says. */
function toValueResult(descriptor: FindDescriptor, element: Element): FindResult {
  const { uuid = '' } = descriptor.selector;
  const attributes = elementToSelector(element, undefined, uuid, false);
  const candidate = {
    candidate: element,
    score: 0,
    xpath: attributes.xpath ?? '',
    attributes,
    selectorVariantId: uuid,
  };
  const evaluated = { validCandidates: [candidate], invalidCandidates: [], minimumScore: 0 };
  return { ...toFoundResult('ValueFindStrategy', descriptor, evaluated, candidate), isHeal: false };
}
