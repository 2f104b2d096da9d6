/*
 * Scores how well a candidate's selector fits a recorded one, by text, number, set of words or
 * xpath. The matchers extend BaseMatcher and override similarity, which here gives a value from 0
 * to 1. Those for texts and relative paths also narrow canMatchBy and ask it first, so a recorded
 * selector that they cannot judge scores 0. Preferences bear on the recorded side, which may have
 * its value replaced. No state is kept between calls, and a selector is copied before a path in it
 * is changed.
 */
import { createXPathFromElement, getParentElements } from '../../model/page/dom/index.ts';
import {
  computeRelativeXpath,
  type ElementSelector,
  getComparator,
  getEffectiveSelectorValue,
  PropertyComparator,
} from '../../model/page/index.ts';
import type { AttributeDetails, PropertyPreferences, ScoredCandidate } from '../types.ts';
import { RELATIVE_XPATH_ATTRIBUTE_DETAILS, XPATH_ATTRIBUTE_DETAILS } from './attribute-details.ts';
import { BaseMatcher } from './base-matcher.ts';
import {
  areMatchedCaseSensitive,
  areMatchedNormalized,
  normalizeTextForMatching,
  normalizeXPath,
} from './matching.ts';
import { isElementNode, SELECTOR_CONTEXT_NODE_PROPERTY } from './selector-variants.ts';

/** Compares texts without regard to case and white space; it may be bound to short or to long recorded texts. */
export class NormalizedTextMatcher extends BaseMatcher {
  constructor(
    attributeDetails: AttributeDetails,
    readonly primaryPropertyKey: string,
    readonly minimumLength?: number,
    readonly maximumLength?: number,
  ) {
    super(attributeDetails, [primaryPropertyKey]);
  }

  override canMatchBy(recorded: ElementSelector | undefined, preferences?: PropertyPreferences): boolean {
    // Has to come first, because the next line asserts that there is a recorded selector.
    if (!super.canMatchBy(recorded, preferences)) return false;
    const { length } = getEffectiveSelectorValue(this.primaryPropertyKey, recorded!, preferences) ?? '';
    // Both bounds are inclusive, and 0 or undefined means no bound. With 1 and 6 a recorded
    // 'Continue' of 8 characters is refused; the candidate's length plays no part.
    return length >= (this.minimumLength || 0) && length <= (this.maximumLength || Number.MAX_SAFE_INTEGER);
  }

  override similarity(
    recorded: ElementSelector | undefined,
    candidate: ElementSelector | undefined,
    preferences?: PropertyPreferences,
  ): number {
    return this.canMatchBy(recorded, preferences) &&
      areMatchedNormalized(recorded, candidate, this.properties, preferences)
      ? 1
      : 0;
  }

  /** A text that is found on an element and again on its wrappers counts once. */
  override getMatchedCandidatesCount(
    recorded: ElementSelector,
    candidates: readonly ScoredCandidate[],
    preferences?: PropertyPreferences,
  ): number {
    const matched = this.getMatchedCandidates(recorded, candidates, preferences);
    const elements = new Set(matched.map(({ candidate }) => candidate));
    // Drops an element when one of its parents matched as well, so the outermost one remains. A
    // button and the span inside it that both read 'Save' count as 1, two separate buttons as 2.
    return matched.filter(
      ({ candidate }) => !getParentElements(candidate).some(parent => elements.has(parent)),
    ).length;
  }

  override getMatcherId(): string {
    return super.getMatcherId() + this.getTextLengthSuffix();
  }

  /** For example `{1-6}` or `{7-inf}`. */
  getTextLengthSuffix(): string {
    const hasMaximum = Boolean(this.maximumLength) && this.maximumLength !== Number.MAX_SAFE_INTEGER;
    if (!this.minimumLength && !hasMaximum) return '';
    return `{${this.minimumLength || 0}-${hasMaximum ? this.maximumLength : 'inf'}}`;
  }
}

/** The similarity falls evenly from equal numbers to a difference at which it is 0. */
export class NumberMatcher extends BaseMatcher {
  /**
   * The last argument is a divisor in similarity and must be above 0. With the defaults, a
   * similarity of 0.95 corresponds to a difference of 5.
   */
  constructor(
    attributeDetails: AttributeDetails,
    readonly property: string,
    matchSimilarityThreshold = 0.95,
    readonly zeroSimilarityDifferenceThreshold = 100,
  ) {
    super(attributeDetails, [property], [PropertyComparator.EQUALS], matchSimilarityThreshold);
  }

  override similarity(
    recorded: ElementSelector | undefined,
    candidate: ElementSelector | undefined,
    preferences?: PropertyPreferences,
  ): number {
    if (!recorded || !candidate) return 0;
    // parseFloat reads the leading number, so '12px' counts as 12, while a missing value or 'auto'
    // becomes NaN and is caught after the subtraction.
    const expected = Number.parseFloat(getEffectiveSelectorValue(this.property, recorded, preferences) ?? '');
    const actual = Number.parseFloat(getEffectiveSelectorValue(this.property, candidate) ?? '');
    const difference = Math.abs(expected - actual);
    if (Number.isNaN(difference)) return 0;
    const limit = this.zeroSimilarityDifferenceThreshold;
    // 12 and 15 give 1 - 3/100 = 0.97. The cap keeps the result from falling below 0: for 10 and
    // 200 the difference of 190 counts as 100.
    return 1 - Math.min(limit, difference) / limit;
  }
}

/** A set of words: how many of them both values share. */
export class SetMatcher extends BaseMatcher {
  constructor(
    attributeDetails: AttributeDetails,
    readonly property: string,
    readonly delimeter: string,
  ) {
    super(attributeDetails, [property]);
  }

  override similarity(
    recorded: ElementSelector | undefined,
    candidate: ElementSelector | undefined,
    preferences?: PropertyPreferences,
  ): number {
    const expected = recorded && getEffectiveSelectorValue(this.property, recorded, preferences);
    const actual = candidate && getEffectiveSelectorValue(this.property, candidate);
    if (expected === undefined || actual === undefined) return 0;
    const expectedWords = this.toWords(expected);
    const actualWords = this.toWords(actual);
    const common = [...expectedWords].filter(word => actualWords.has(word)).length;
    // The number of words that a full match would share: with CONTAINS the recorded ones,
    // otherwise those of both sides with the common ones counted once. 'btn primary' against 'btn
    // btn-lg primary' gives 2 / (2 + 3 - 2) = 2/3, or 2/2 = 1 with CONTAINS.
    const all =
      getComparator(this.property, preferences) === PropertyComparator.CONTAINS
        ? expectedWords.size
        : expectedWords.size + actualWords.size - common;
    // Without words to count, the division would be 0 / 0, which is NaN.
    return all === 0 ? 0 : common / all;
  }

  private toWords(text: string): Set<string> {
    // Normalizing comes before the split, so case does not count and words beyond the normalized
    // length are left out. Empty pieces between delimiters are dropped, and repeated words count
    // once.
    return new Set(normalizeTextForMatching(text).split(this.delimeter).filter(Boolean));
  }
}

/**
 * All or nothing: once normalized, '//html[1]/body[1]/div[1]' and '/HTML/BODY/DIV' are the same
 * path.
 */
export class ExactXPathMatcher extends BaseMatcher {
  constructor() {
    super(XPATH_ATTRIBUTE_DETAILS, ['xpath']);
  }

  override similarity(
    recorded: ElementSelector | undefined,
    candidate: ElementSelector | undefined,
    preferences?: PropertyPreferences,
  ): number {
    return areMatchedCaseSensitive(
      withNormalizedXPath(recorded),
      withNormalizedXPath(candidate),
      ['xpath'],
      preferences,
    )
      ? 1
      : 0;
  }
}

function withNormalizedXPath(selector: ElementSelector | undefined): ElementSelector | undefined {
  // Changes a copy, so that the caller's selector keeps its path; a missing or empty path is left
  // as it is.
  return selector?.xpath ? { ...selector, xpath: normalizeXPath(selector.xpath) } : selector;
}

/** Compares step by step: equal steps count, and one step with another tag halves the whole. */
export class XPathMatcher extends ExactXPathMatcher {
  override similarity(
    recorded: ElementSelector | undefined,
    candidate: ElementSelector | undefined,
    preferences?: PropertyPreferences,
  ): number {
    const expected = toSteps(recorded && getEffectiveSelectorValue('xpath', recorded, preferences));
    const actual = toSteps(candidate?.xpath);
    const { length } = expected;
    // Paths of different depth score 0, and so does an empty one, which would otherwise lead to a
    // division by 0.
    if (length === 0 || length !== actual.length) return 0;
    const equalSteps = expected.filter((step, at) => step === actual[at]).length;
    const equalTags = expected.filter((step, at) => toTag(step) === toTag(actual[at]!)).length;
    // The first factor is 1 when all tags agree, 1/2 when one differs and 0 from two on. With one
    // other tag in four steps it is (2 + 3 - 4) / 2 = 0.5, and 0.5 * 3 equal steps / 4 = 0.375.
    return (Math.max(0, (2 + equalTags - length) / 2) * equalSteps) / length;
  }
}

function toSteps(xpath = ''): string[] {
  // The leading '//' yields empty pieces, which are dropped, so '//a[1]/b[1]' has two steps.
  return xpath
    .split('/')
    .filter(Boolean)
    .map(step => normalizeXPath(step));
}

function toTag(step: string): string {
  return step.split('[', 1)[0]!;
}

/** Compares the path from the node that the find runs in, which the candidate's selector need not carry. */
export class RelativeXPathMatcher extends BaseMatcher {
  constructor() {
    super(RELATIVE_XPATH_ATTRIBUTE_DETAILS, ['relative_xpath']);
  }

  /** Selectors are shared by steps, also by those that look for the element in the whole page. */
  override canMatchBy(selector: ElementSelector | undefined, preferences?: PropertyPreferences): boolean {
    // The recorded selector has to carry the context node itself; without an element there, this
    // matcher takes no part.
    return (
      isElementNode(selector?.[SELECTOR_CONTEXT_NODE_PROPERTY]) && super.canMatchBy(selector, preferences)
    );
  }

  static addRelativeXpathToSelector(candidate: ElementSelector, contextNode?: Node): ElementSelector {
    if (!isElementNode(contextNode)) return candidate;
    const contextXPath = createXPathFromElement(contextNode);
    const relativeXpath = computeRelativeXpath(candidate.xpath ?? '', contextXPath);
    // An earlier relative path may belong to another context node, so it is removed even when no
    // new one can be computed.
    const { relative_xpath: _, ...selector } = candidate;
    return relativeXpath === undefined ? selector : { ...selector, relative_xpath: relativeXpath };
  }

  override similarity(
    recorded: ElementSelector | undefined,
    candidate: ElementSelector | undefined,
    preferences?: PropertyPreferences,
  ): number {
    if (!candidate || !this.canMatchBy(recorded, preferences)) return 0;
    const contextNode = recorded?.[SELECTOR_CONTEXT_NODE_PROPERTY];
    // Worked out anew for each comparison, from the context node of the recorded selector and the
    // candidate's own xpath.
    const relative = RelativeXPathMatcher.addRelativeXpathToSelector(candidate, contextNode);
    return areMatchedCaseSensitive(recorded, relative, ['relative_xpath']) ? 1 : 0;
  }
}
