import { membersOf } from '../../model/page/dom/index.ts';
import {
  compareStrings,
  type ElementSelector,
  type FindDescriptor,
  isChosenByUser,
  PropertyComparator,
} from '../../model/page/index.ts';
import { createFormComparison } from '../recognition/element/forms.ts';
import { createNameComparison, hasName, mayBeCalled } from '../recognition/element/names.ts';
import { controls, playsSamePart } from '../recognition/element/parts.ts';
import { readPart } from '../recognition/element/relatives.ts';
import { recogniseNow } from '../recognition/latest.ts';
import { compareRows } from '../recognition/rows/compare-rows.ts';
import type { EvaluatedCandidates, ScoredCandidate } from '../types.ts';

/** Whoever is not the recorded element is no candidate, however many points it has. */
export function withoutStrangers(
  descriptor: FindDescriptor,
  evaluated: EvaluatedCandidates,
): EvaluatedCandidates {
  const isRecorded = toTest(descriptor);
  const { validCandidates, invalidCandidates } = evaluated;
  const strangers = validCandidates.filter(candidate => !isRecorded(candidate));
  if (!strangers.length) return evaluated;
  return {
    ...evaluated,
    validCandidates: validCandidates.filter(candidate => !strangers.includes(candidate)),
    invalidCandidates: [...invalidCandidates, ...strangers],
  };
}

/** The same element is meant, as soon as it shows what it showed: not another one that shows it already. */
function asksForRecordedText({ selector, originalSelector, configuration }: FindDescriptor): boolean {
  const text = configuration?.propertyPreferences?.text;
  if (!text?.intended || configuration?.ordinalPreference) return false;
  const recorded = (originalSelector ?? selector).text;
  return text.comparator !== PropertyComparator.CONTAINS && compareStrings(text.value ?? recorded, recorded);
}

function toTest(descriptor: FindDescriptor): (candidate: ScoredCandidate) => boolean {
  const { selector, isAncestor, evaluation, auxiliaryDescriptors = [] } = descriptor;
  const isAncestorChosen = auxiliaryDescriptors.some(isChosenByUser);
  // What the user says of it, or the service, counts more than what was recorded.
  const isChosen = isChosenByUser(descriptor) && (isAncestorChosen || !asksForRecordedText(descriptor));
  if (isAncestor || evaluation || isChosen) return () => true;
  if (isAncestorChosen) return ({ attributes }) => mayBeCalled(selector, attributes);
  let recognised: { element: Element | undefined } | undefined;
  return ({ candidate }) => {
    recognised ??= { element: recogniseNow(selector) };
    return candidate === recognised.element;
  };
}

/**
 * Nothing else in the page was called the same, and nothing is now: what has all that was recorded is the element. Of
 * icons the candidates tell too little.
 */
export function isUnmistakable(
  { selector, auxiliaryDescriptors }: FindDescriptor,
  { validCandidates, invalidCandidates }: EvaluatedCandidates,
): boolean {
  const isInItsRow = ({ candidate }: ScoredCandidate) => compareRows(selector, candidate) === 'same';
  if (!selector.namesakes) return !auxiliaryDescriptors?.length && validCandidates.every(isInItsRow);
  const [only, another] = validCandidates;
  if (!selector.namesakes.startsWith('1/1/') || !hasName(selector) || !only || another) return false;
  const likenessTo = createNameComparison(selector);
  const isNamesake = ({ attributes }: ScoredCandidate) => likenessTo(attributes) === 1;
  return (
    isNamesake(only) &&
    !invalidCandidates.some(isNamesake) &&
    isInItsRow(only) &&
    createFormComparison(selector)(only.candidate) &&
    !isOnlyAroundIt(selector, only.candidate)
  );
}

/** A box that says the same as the switch in it. */
function isOnlyAroundIt(recorded: ElementSelector, found: Element): boolean {
  const plays = (element: Element) => playsSamePart(recorded, readPart(element));
  return !plays(found) && Array.from(membersOf(found).querySelectorAll(controls)).some(plays);
}
