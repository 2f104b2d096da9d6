/*
 * Finds an element by the attributes that a learned model expects to match. The abstract base
 * turns the model into required matchers and a timeout, and repeats the search until a candidate
 * carries them; a phase record tells it which flag and which timeout of the model to read. Two
 * concrete strategies supply that record and a limit on locator results. The exact one also
 * decides which locators to ask, whether to look at the whole page, and when a find counts as
 * proof, for which it compares names and rows.
 */
import { textIn } from '../../model/page/dom/index.ts';
import {
  descriptorHasIntendedProperties,
  descriptorHasOrdinalPreference,
  type FindDescriptor,
  isChosenByUser,
} from '../../model/page/index.ts';
import type { FindExecutionConfiguration } from '../action/execution-configuration.ts';
import { withElementConstraints } from '../locate/decorators.ts';
import { VISIBLE_ATTRIBUTE_DETAILS } from '../match/attribute-details.ts';
import {
  DEFAULT_POLL_PERIOD,
  DEFAULT_WAIT_TIME,
  MAX_SELECTORS_QUICK_FIND,
  MODEL_CONSISTENT_MAX_LOCATOR_RESULTS,
  MODEL_EXACT_MAX_LOCATOR_RESULTS,
} from '../match/constants.ts';
import { isDefaultModel, isMadeUpAnew, NAMING_ATTRIBUTE_IDS } from '../match/default-model.ts';
import { type FindLevel, isElementNode } from '../match/selector-variants.ts';
import { MODEL_FULL_WEIGHTED_LOCATORS } from '../match/weight-tables.ts';
import { isBystander } from '../recognition/bystanders.ts';
import { compareRows } from '../recognition/rows/compare-rows.ts';
import { humanizeSelector } from '../selectors/index.ts';
import type {
  ElementLocator,
  EvaluatedCandidates,
  FindModelAttribute,
  LocatorDecorator,
  Matcher,
  ScoredCandidate,
} from '../types.ts';
import { isUnmistakable } from './recorded-element.ts';
import { WeightedLocatorFindStrategy } from './weighted-locator-find-strategy.ts';

/**
 * Made once and shared by the instances that are built without decorators of their own; the two
 * differ only in how many results they allow.
 */
const MODEL_EXACT_DECORATOR = withElementConstraints(false, MODEL_EXACT_MAX_LOCATOR_RESULTS);
const MODEL_CONSISTENT_DECORATOR = withElementConstraints(false, MODEL_CONSISTENT_MAX_LOCATOR_RESULTS);

/** What tells the two phases apart: what the model says of them, and how strict they are to the user. */
interface ModelPhase {
  strategyId: string;
  isExpected: 'is_expected_exact_phase' | 'is_expected_consistent_phase';
  timeoutMs: 'exact_phase_timeout_ms' | 'consistent_phase_timeout_ms';
  match: string;
}

const exactPhase: ModelPhase = {
  strategyId: 'ModelExactFindStrategy',
  isExpected: 'is_expected_exact_phase',
  timeoutMs: 'exact_phase_timeout_ms',
  match: 'an exact match',
};

const consistentPhase: ModelPhase = {
  strategyId: 'ModelConsistentFindStrategy',
  isExpected: 'is_expected_consistent_phase',
  timeoutMs: 'consistent_phase_timeout_ms',
  match: 'a strong match',
};

/** Accepts only an element on which every attribute matches that the model expects in this phase of the find. */
abstract class BaseModelFindStrategy extends WeightedLocatorFindStrategy {
  constructor(
    private readonly phase: ModelPhase,
    pollPeriod: number,
    decorators: LocatorDecorator[],
  ) {
    const table = MODEL_FULL_WEIGHTED_LOCATORS;
    // The parameter is read instead of this.phase, which is assigned only once super has returned.
    super(table, 0, DEFAULT_WAIT_TIME, 0, pollPeriod, decorators, phase.strategyId);
    this.setMaxSelectorAttempts(MAX_SELECTORS_QUICK_FIND);
  }

  getExpectedAttributeIds({ findModel }: FindDescriptor): Set<string> {
    // Without a learned model the set is empty, which makes isApplicable answer false.
    const attributes: FindModelAttribute[] = findModel?.attributes ?? [];
    const expected = attributes.filter(attribute => attribute[this.phase.isExpected]);
    return new Set(expected.map(attribute => attribute.attribute_id));
  }

  /**
   * Stays out when the descriptor carries intended properties or an ordinal preference, since the
   * element meant that way may differ from the one the model describes.
   */
  override isApplicable(descriptor: FindDescriptor, _configuration: FindExecutionConfiguration): boolean {
    return (
      this.getExpectedAttributeIds(descriptor).size > 0 &&
      !descriptorHasIntendedProperties(descriptor) &&
      !descriptorHasOrdinalPreference(descriptor)
    );
  }

  override getWaitTimeout(descriptor: FindDescriptor, _configuration: FindExecutionConfiguration): number {
    // A learned timeout of 0 is kept, as ?? replaces only null and undefined.
    return descriptor.findModel?.[this.phase.timeoutMs] ?? this.waitTimeout;
  }

  override getRequiredMatchers(descriptor: FindDescriptor): Matcher[] {
    const { selector, configuration } = descriptor;
    const expected = this.getExpectedAttributeIds(descriptor);
    // The set is new on each call, so adding to it leaves the model as it was. Visibility is asked
    // of an element recorded as visible even if the model does not expect it.
    if (selector.visible === 'true') expected.add(VISIBLE_ATTRIBUTE_DETAILS.attributeCanonicalId);
    // An expected attribute drops out when its matcher cannot match by this selector and its
    // preferences, so fewer may be required than the model names.
    return this.getWeightedConfiguration(descriptor).matchers.filter(
      matcher =>
        expected.has(matcher.getAttributeDetails().attributeCanonicalId) &&
        matcher.canMatchBy(selector, configuration?.propertyPreferences),
    );
  }

  override isValidCandidate(
    descriptor: FindDescriptor,
    candidate: ScoredCandidate,
    requiredMatchers: Matcher[],
  ): boolean {
    const isMadeUp = (matcher: Matcher) =>
      isMadeUpAnew(
        descriptor.selector,
        candidate.attributes,
        matcher.getAttributeDetails().selectorKey ?? '',
      );
    // Values that are made up anew cannot be expected to match again. Of three required matchers
    // with one such value, two stay; if all three are such, all three are still required, because
    // an empty list would demand nothing.
    const lasting = requiredMatchers.filter(matcher => !isMadeUp(matcher));
    return super.isValidCandidate(descriptor, candidate, lasting.length ? lasting : requiredMatchers);
  }

  /** Goes on while elements are there but none of them carries every expected attribute yet. */
  override findValidCandidates(
    descriptor: FindDescriptor,
    useTimeout: boolean,
    configuration: FindExecutionConfiguration,
  ): Promise<EvaluatedCandidates> {
    // An attempt that gives only invalid candidates does not end the repetition; the condition
    // looks at the valid ones alone.
    return this.repeatAttempt(
      () => super.findValidCandidates(descriptor, useTimeout, configuration),
      ({ validCandidates }) => validCandidates.length > 0,
      descriptor,
      useTimeout,
      configuration,
    );
  }

  override getFindLog(descriptor: FindDescriptor, level: FindLevel): string {
    return `Looking for ${humanizeSelector(descriptor, level)} with ${this.phase.match} to the model vorn has learned`;
  }
}

/** A row is told by what it says besides the element; a cell that holds nothing else is known by its place only. */
const saysMore = (ancestor: Element, { candidate }: ScoredCandidate): boolean =>
  textIn(ancestor).trim() !== textIn(candidate).trim();

/**
 * Adds to the shared behaviour the three decisions below, which the consistent strategy leaves to
 * the classes above it.
 */
export class ModelExactFindStrategy extends BaseModelFindStrategy {
  constructor(pollPeriod = DEFAULT_POLL_PERIOD, decorators = [MODEL_EXACT_DECORATOR]) {
    super(exactPhase, pollPeriod, decorators);
  }

  /** Its values find an element that has all of them. */
  protected override getLocatorsToAsk(descriptor: FindDescriptor): ElementLocator[] {
    return this.getUsableLocators(descriptor);
  }

  /** Only who had namesakes may be mistaken by now. */
  protected override looksAtWholePage({ selector }: FindDescriptor): boolean {
    // Three things must hold: namesakes were recorded, the record does not start with 1/1/, and
    // the context node is no element. A record starting with 2/3/ gives true, but the same record
    // inside an ancestor element gives false.
    const { namesakes, currentContextNode: ancestor } = selector;
    return namesakes !== undefined && !namesakes.startsWith('1/1/') && !isElementNode(ancestor);
  }

  /** In its unchanged ancestor, or where it is the only one of its name. A learned model may do without the name. */
  protected override isProof(descriptor: FindDescriptor, evaluated: EvaluatedCandidates): boolean {
    // A learned model that requires no naming attribute could be met by an element with another
    // name, so its match proves nothing.
    if (!isDefaultModel(descriptor.findModel) && !this.asksForName(descriptor)) return false;
    // In a row that the user has chosen, the recorded one proves nothing, and long lists take long to read.
    if (descriptor.auxiliaryDescriptors?.some(isChosenByUser)) return false;
    // One bystander among the valid candidates is enough to spoil the proof.
    if (evaluated.validCandidates.some(({ candidate }) => isBystander(descriptor.selector, candidate)))
      return false;
    const { currentContextNode: ancestor } = descriptor.selector;
    if (isElementNode(ancestor)) {
      // Each valid candidate has to pass both tests. If a row says "Anna Edit" and the candidate
      // "Edit", the texts differ and the rows are compared; if the ancestor says only "Edit", the
      // first test already fails.
      return evaluated.validCandidates.every(
        each => saysMore(ancestor, each) && compareRows(descriptor.selector, each.candidate) === 'same',
      );
    }
    // With no ancestor element to hold the candidates against, the recorded namesakes and the rows
    // in the page decide.
    return isUnmistakable(descriptor, evaluated);
  }

  private asksForName(descriptor: FindDescriptor): boolean {
    return this.getRequiredMatchers(descriptor).some(matcher =>
      NAMING_ATTRIBUTE_IDS.includes(matcher.getAttributeDetails().attributeCanonicalId),
    );
  }
}

/**
 * Takes over the base behaviour unchanged; only its phase record and its limit on results are its
 * own.
 */
export class ModelConsistentFindStrategy extends BaseModelFindStrategy {
  constructor(pollPeriod = DEFAULT_POLL_PERIOD, decorators = [MODEL_CONSISTENT_DECORATOR]) {
    super(consistentPhase, pollPeriod, decorators);
  }
}
