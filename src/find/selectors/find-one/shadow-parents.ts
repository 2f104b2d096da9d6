/*
 * Builds the chain of shadow hosts that leads to an element. evaluateShadowParentFindability
 * starts with the innermost host and lets HostRating pick the host through which it is found best;
 * if the result is still weak, that host becomes the next one to be found, and the search goes on
 * outwards. Entries are collected from the inside out and reversed at the end. HostRating reads
 * the hosts of the page once, when it is created, and compares against that reading throughout.
 */
import { ConfidenceLevel, type ElementSelector } from '../../../model/page/index.ts';
import {
  createXpathFromPathArrayForShadowDom,
  getChildrenShadowRoots,
  getPathForElement,
  getShadowParents,
} from '../../locate/shadow-dom.ts';
import { DefaultShadowSelectorEvaluator } from '../../match/default-evaluators.ts';
import { elementToSelector } from '../../match/element-to-selector.ts';
import type { SelectorCache } from '../../match/selector-evaluator.ts';
import { Logger } from '../../report/logger.ts';
import { compareNumber } from '../numbers.ts';
import { HIGH_QUALITY_SELECTOR_FINDABILITY } from './create-find-one-selector.ts';
import type { ShadowParentEntry } from './types.ts';

/** From here on a host leads to the element; below it the search goes on outwards. */
export const MINIMUM_QUALITY_SHADOW_TARGET_SELECTOR_FINDABILITY = 0.64;
/** Up to here a host does not stand out among the others. */
export const LOW_SHADOW_TARGET_SELECTOR_FINDABILITY = 0.5;

const maxEntries = 4;

/** How well a host is found through another one. */
interface RatedHost {
  host: Element;
  hostFindability: number;
  targetFindability: number;
  /**
   * The product of the two above. For the closest host itself the first factor is 1, so only the
   * second counts.
   */
  findability: number;
}

/** Chooses the shadow hosts through which an element will be found, the outermost first, and rates each. */
export function evaluateShadowParentFindability(
  element: Element,
  logger = new Logger(),
): ShadowParentEntry[] {
  let candidateHosts = getShadowParents(element);
  let closest = candidateHosts[0];
  if (!closest) return [];
  const rating = new HostRating(logger);
  // The closest host begins with low confidence, which is raised below once a host is found that
  // leads to it.
  const entries = [toEntry(closest, LOW_SHADOW_TARGET_SELECTOR_FINDABILITY)];
  while (closest && candidateHosts.length > 0) {
    const best = rating.findBestHost(candidateHosts, closest);
    const { host, targetFindability, findability } = best;
    const isFinding = targetFindability > MINIMUM_QUALITY_SHADOW_TARGET_SELECTOR_FINDABILITY;
    if (isFinding) {
      // The best host can be the closest one, which already has an entry and must not get a
      // second.
      if (!entries.some(({ target }) => target === host)) entries.push(toEntry(host, best.hostFindability));
      const entry = entries.find(({ target }) => target === closest);
      // Inside this branch the rating is above 0.64, so the confidence becomes high, even if the
      // entry was added with a low one.
      if (entry) entry.confidenceLevel = toConfidenceLevel(targetFindability);
    }
    const isTooWeak = findability < MINIMUM_QUALITY_SHADOW_TARGET_SELECTOR_FINDABILITY;
    // Going on makes sense only while the result is weak and there is room for another entry. Each
    // round adds at most one, so the chain never exceeds maxEntries.
    const canClimb = (isFinding || host === closest) && isTooWeak && entries.length < maxEntries;
    if (!canClimb) break;
    // Keeps just the hosts outside the chosen one. The list shrinks in each round, which ends the
    // loop, and the new closest host is no longer a candidate for itself.
    candidateHosts = candidateHosts.slice(candidateHosts.indexOf(host) + 1);
    closest = host;
  }
  return entries.reverse();
}

function toEntry(target: Element, findability: number): ShadowParentEntry {
  const xpath = createXpathFromPathArrayForShadowDom(getPathForElement(target));
  return { target, xpath, confidenceLevel: toConfidenceLevel(findability) };
}

function toConfidenceLevel(findability: number): ConfidenceLevel {
  return findability <= LOW_SHADOW_TARGET_SELECTOR_FINDABILITY ? ConfidenceLevel.LOW : ConfidenceLevel.HIGH;
}

/** Tells the shadow hosts of the page apart; each is read once. */
class HostRating {
  private readonly evaluator = new DefaultShadowSelectorEvaluator();
  /**
   * Has to stand before selectorCache, whose initial value is built from it.
   */
  private readonly allHosts = new Set(getChildrenShadowRoots(document));
  private readonly selectorCache: SelectorCache = new Map(
    Array.from(this.allHosts, host => [host, elementToSelector(host, 'no-xpath', undefined, false)]),
  );

  constructor(private readonly logger: Logger) {}

  /** Of equally good hosts, the innermost. */
  findBestHost(candidateHosts: readonly Element[], closest: Element): RatedHost {
    const rated: RatedHost[] = [];
    for (const host of candidateHosts) {
      const next = this.rate(host, closest);
      rated.push(next);
      // Hosts further out are not rated once one is good enough, which saves evaluations.
      if (next.findability > HIGH_QUALITY_SELECTOR_FINDABILITY) break;
    }
    // toSorted is stable, so equal hosts keep their order from the inside out. The list of
    // candidates must not be empty, which the loop of the caller ensures.
    return rated.toSorted((a, b) => compareNumber(b.findability, a.findability))[0]!;
  }

  private rate(host: Element, closest: Element): RatedHost {
    // Relies on each candidate being among the hosts collected from the document, as nothing is
    // read later.
    const selector = this.selectorCache.get(host)!;
    const closestSelector = this.selectorCache.get(closest)!;
    const isClosest = host === closest;
    const hostFindability = isClosest ? 1 : this.evaluate(this.allHosts, selector, selector);
    const hostsToTellApart = isClosest ? this.allHosts : new Set(getChildrenShadowRoots(host));
    // A comparison needs at least two hosts. A single one cannot be confused and gives 1; none at
    // all gives 0, since there is nothing to find.
    const targetFindability =
      hostsToTellApart.size > 1
        ? this.evaluate(hostsToTellApart, closestSelector, closestSelector, 'relative to', selector)
        : hostsToTellApart.size;
    return { host, hostFindability, targetFindability, findability: hostFindability * targetFindability };
  }

  private evaluate(hosts: ReadonlySet<Element>, selector: ElementSelector, ...described: unknown[]): number {
    try {
      return this.evaluator.calculateFindability(
        hosts,
        { selector },
        document,
        this.logger,
        this.selectorCache,
      );
    } catch (error) {
      const source = 'calculateShadowedJointFindability';
      this.logger.logTrace(source, 'cannot evaluate findability of', ...described, ':', String(error));
      // A host that cannot be evaluated drops to 0 and loses to the others instead of ending the
      // search.
      return 0;
    }
  }
}
