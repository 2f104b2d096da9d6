/*
 * Scores how much the elements of a page look like one recorded element and returns the group that
 * repeats it. Elements become pairs of element and selector; those in line with the reference are
 * scored, with one row per candidate and one column per key of the reference, and those near
 * enough to the best score stay. A second round takes each element found as the reference in its
 * turn. The bar is relative to the best candidate, so the result for one element depends on which
 * others are passed in.
 */
import { createXPathFromElement } from '../../model/page/dom/index.ts';
import type { ElementSelector } from '../../model/page/index.ts';
import type { SimilarityMatrix } from '../report/types.ts';
import { sum } from '../selectors/numbers.ts';
import type { CandidateSet, ElementLocator, Matcher } from '../types.ts';
import {
  BOUNDING_HEIGHT_ATTRIBUTE_DETAILS,
  BOUNDING_WIDTH_ATTRIBUTE_DETAILS,
  BOUNDING_X_ATTRIBUTE_DETAILS,
  BOUNDING_Y_ATTRIBUTE_DETAILS,
  CLASS_ATTRIBUTE_DETAILS,
  HEIGHT_ATTRIBUTE_DETAILS,
  ROLE_ATTRIBUTE_DETAILS,
  SELECTOR_TEXT_ATTRIBUTE_DETAILS,
  WIDTH_ATTRIBUTE_DETAILS,
} from './attribute-details.ts';
import { BaseMatcher } from './base-matcher.ts';
import { BoundingBoxAlignmentMatcher } from './box-matchers.ts';
import { elementToSelector } from './element-to-selector.ts';
import { NumberMatcher, SetMatcher, XPathMatcher } from './matchers.ts';
import { BaseSelectorEvaluator } from './selector-evaluator.ts';

/** An element and what was read from it. */
interface ElementAndSelector {
  element: Element;
  selector: ElementSelector;
}

/**
 * Weights count against one another, not as percentages: the score divides by the sum of those in
 * use.
 */
interface AttributeSimilarity {
  weight: number;
  matcher: Matcher;
}

const sizesAndPlaces = [
  BOUNDING_X_ATTRIBUTE_DETAILS,
  BOUNDING_Y_ATTRIBUTE_DETAILS,
  BOUNDING_HEIGHT_ATTRIBUTE_DETAILS,
  BOUNDING_WIDTH_ATTRIBUTE_DETAILS,
  HEIGHT_ATTRIBUTE_DETAILS,
  WIDTH_ATTRIBUTE_DETAILS,
];

/** What makes two elements repeats of each other, by selector key; every other key has to be equal. */
const attributeSimilarities: Record<string, AttributeSimilarity> = {
  xpath: { weight: 100, matcher: new XPathMatcher() },
  class_name: { weight: 100, matcher: new SetMatcher(CLASS_ATTRIBUTE_DETAILS, 'class_name', ' ') },
  role: { weight: 100, matcher: new BaseMatcher(ROLE_ATTRIBUTE_DETAILS, ['role']) },
  text: { weight: 50, matcher: new SetMatcher(SELECTOR_TEXT_ATTRIBUTE_DETAILS, 'text', ' ') },
  ...Object.fromEntries(
    sizesAndPlaces.map(details => {
      const key = details.selectorKey!;
      return [key, { weight: 50, matcher: new NumberMatcher(details, key, 0.5, 20) }];
    }),
  ),
};

const alignment = new BoundingBoxAlignmentMatcher();

/** Groups the elements that repeat a recorded one, such as the rows of a list or the cells of a grid. */
export class RepeatedElementSelectorEvaluator extends BaseSelectorEvaluator {
  protected override readonly name: string = 'RepeatedElementSelectorEvaluator';

  /**
   * repeatSimilarityPercentage is a fraction of the best score, not a number out of 100.
   * defaultAttributeWeight is for keys that have no entry in the table.
   */
  constructor(
    availableLocators: readonly ElementLocator[],
    availableMatchers: readonly Matcher[],
    readonly defaultAttributeWeight = 50,
    readonly repeatSimilarityPercentage = 0.6,
  ) {
    super(availableLocators, availableMatchers);
  }

  filterToRepeatedElements(elements: CandidateSet, reference: ElementSelector): CandidateSet {
    const candidates = Array.from(elements, element => ({
      element,
      selector: elementToSelector(element, createXPathFromElement(element), reference.uuid, false),
    }));
    return this.filterSelectorsToRepeatedElements(candidates, reference);
  }

  /** The elements that repeat the reference, and those that repeat one of them. */
  filterSelectorsToRepeatedElements(
    candidates: readonly ElementAndSelector[],
    reference: ElementSelector,
  ): CandidateSet {
    const repeats = new Set<Element>();
    // The first result is walked, not the growing set, so the search goes two steps from the
    // reference and no further.
    for (const repeat of this.filterSelectorsByAlignmentAndSimilarity(candidates, reference)) {
      repeats.add(repeat.element);
      // Compared with itself, the repeat could set the highest score and push the bar above its
      // neighbours.
      const others = candidates.filter(({ element }) => element !== repeat.element);
      for (const { element } of this.filterSelectorsByAlignmentAndSimilarity(others, repeat.selector)) {
        repeats.add(element);
      }
    }
    return repeats;
  }

  filterSelectorsByAlignmentAndSimilarity(
    candidates: readonly ElementAndSelector[],
    reference: ElementSelector,
  ): ElementAndSelector[] {
    // Runs before the scoring, so that an element out of line cannot set the highest score.
    const aligned = candidates.filter(({ selector }) => alignment.areMatched(reference, selector));
    const { similarity } = this.toSimilarityMatrix(
      reference,
      aligned.map(({ selector }) => selector),
    );
    // The 0 keeps an empty list from giving -Infinity. Where nobody scores, the bar would be 0 and
    // let all aligned candidates through, hence the early return. With a best score of 0.8 the bar
    // is 0.48: 0.5 stays, 0.4 goes.
    const highest = Math.max(0, ...similarity);
    if (highest === 0) return [];
    return aligned.filter((_, at) => similarity[at]! >= highest * this.repeatSimilarityPercentage);
  }

  toSimilarityMatrix(reference: ElementSelector, selectors: readonly ElementSelector[]): SimilarityMatrix {
    const colKeys = Object.keys(reference).sort();
    return {
      colKeys,
      rowKeys: selectors.map(({ xpath = '' }) => xpath),
      ...this.getAttributeSimilarityMatrix(reference, selectors, colKeys),
    };
  }

  getMatcherForAttribute(key: string): AttributeSimilarity {
    return (
      attributeSimilarities[key] ?? {
        weight: this.defaultAttributeWeight,
        matcher: new BaseMatcher({ attributeCanonicalId: key }, [key]),
      }
    );
  }

  getAttributeSimilarityMatrix(
    reference: ElementSelector,
    selectors: readonly ElementSelector[],
    colKeys: readonly string[],
  ): Pick<SimilarityMatrix, 'matrix' | 'similarity'> {
    const columns = colKeys.map(key => this.getMatcherForAttribute(key));
    const totalWeight = sum(columns.map(({ weight }) => weight));
    const matrix = selectors.map(selector =>
      columns.map(({ matcher }) => Math.round(matcher.similarity(reference, selector) * 1000) / 1000),
    );
    // A weighted mean: similarities of 1 for xpath (100) and 0.5 for text (50) give (100 + 25) /
    // 150, about 0.83. A column that scores 0 still counts in the divisor and so lowers the score.
    const similarity = matrix.map(
      row => sum(row.map((value, at) => value * columns[at]!.weight)) / totalWeight,
    );
    return { matrix, similarity };
  }
}
