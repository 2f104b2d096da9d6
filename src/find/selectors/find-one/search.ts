import { getAppState } from '../../../model/page/dom/index.ts';
import type { AppStateAttribute, ElementSelector } from '../../../model/page/index.ts';
import { elementToSelector } from '../../match/element-to-selector.ts';
import type { SelectorCache } from '../../match/selector-evaluator.ts';
import type { Logger } from '../../report/logger.ts';
import { getNowInMillis } from '../clock.ts';
import type { ElementSelectorCandidate } from './types.ts';

/** The longest a list of candidates gets. */
const MAXIMUM_SELECTOR_CANDIDATES = 10;

type SelectorBuilder = (element: Element) => ElementSelector;

/** What one search for a selector carries along. The page cannot change before it is over. */
export class SelectorSearch {
  /** Elements that are compared more than once are read once. */
  readonly selectorCache: SelectorCache = new Map();
  private readonly timeStartedMillis = getNowInMillis();

  constructor(
    readonly toSelector: SelectorBuilder,
    readonly logger: Logger,
    private readonly findTimeoutSeconds: number,
  ) {}

  get timeTakenMillis(): number {
    return getNowInMillis() - this.timeStartedMillis;
  }

  get hasExpired(): boolean {
    return this.timeTakenMillis > 1000 * this.findTimeoutSeconds;
  }
}

/** Reads elements whole; what it tells of the page around them, it reads once. */
export function createSelectorBuilder(): SelectorBuilder {
  let appState: AppStateAttribute[] | undefined;
  return element => {
    appState ??= getAppState();
    return { ...elementToSelector(element, undefined, undefined, false), app_state: appState };
  };
}

/** The list with the candidate in its place: the most findable first, equal ones as they came. */
export function insertCandidate<Candidate extends ElementSelectorCandidate>(
  candidates: readonly Candidate[],
  candidate: Candidate,
): Candidate[] {
  const at = candidates.findIndex(
    ({ findability }) => !findability || findability < (candidate.findability ?? 0),
  );
  const place = at < 0 ? candidates.length : at;
  return candidates.toSpliced(place, 0, candidate).slice(0, MAXIMUM_SELECTOR_CANDIDATES);
}
