import { membersOf } from '../../model/page/dom/index.ts';
import {
  descriptorHasIntendedProperties,
  type FindDescriptor,
  findIsRepeatedElements,
} from '../../model/page/index.ts';
import { keepsItsOwnCodes } from '../recognition/element/codes.ts';
import { createNameComparison } from '../recognition/element/names.ts';
import { createRowComparison } from '../recognition/rows/compare-rows.ts';
import type { Alike, EvaluatedCandidates, ScoredCandidate } from '../types.ts';
import { getAncestorCandidate } from './target-in-ancestor.ts';

/** The user asks for values, and for no position among those that have them. */
export const isToldByValues = (descriptor: FindDescriptor): boolean =>
  !findIsRepeatedElements(descriptor) &&
  [descriptor, ...(descriptor.auxiliaryDescriptors ?? [])].some(descriptorHasIntendedProperties);

/**
 * Where several elements have the values that the user asks for, what else was recorded tells which one is meant: its
 * row, wherever that is now, then its name.
 */
export function narrowDown(descriptor: FindDescriptor, evaluated: EvaluatedCandidates): EvaluatedCandidates {
  const { validCandidates: found, invalidCandidates } = evaluated;
  if (found.length < 2) return evaluated;
  const compareRow = createRowComparison(descriptor.selector);
  const compareName = createNameComparison(descriptor.selector);
  const signs: ((candidate: ScoredCandidate) => boolean)[] = [
    isInInnermost(found),
    ({ candidate }) => compareRow(candidate) === 'same',
    ({ attributes }) => compareName(attributes) === 1,
  ];
  const meant = signs.reduce((left, isTold) => {
    const told = left.length > 1 ? left.filter(isTold) : left;
    return told.length ? told : left;
  }, found);
  const others = found.filter(each => !meant.includes(each));
  return { ...evaluated, validCandidates: meant, invalidCandidates: [...invalidCandidates, ...others] };
}

/** What holds all cards holds the words of each, and some button. */
function isInInnermost(found: readonly ScoredCandidate[]): (candidate: ScoredCandidate) => boolean {
  const containers = found.flatMap(each => getAncestorCandidate(each)?.candidate ?? []);
  return each => {
    const own = getAncestorCandidate(each)?.candidate;
    return !own || !containers.some(other => other !== own && own.contains(other));
  };
}

/** Whether others may be meant as well as the chosen one, which neither its code tells from them nor its place. */
export function findAlike(
  { auxiliaryDescriptors = [], selector }: FindDescriptor,
  { validCandidates }: EvaluatedCandidates,
  { attributes, candidate: chosen, xpath }: ScoredCandidate,
): Alike | undefined {
  const elements = [...new Set(validCandidates.map(({ candidate }) => candidate))];
  if (elements.length < 2 || keepsItsOwnCodes(selector, chosen)) return undefined;
  const { own_row, stands_by, lone_row } = selector;
  // Another row may stand in its place today.
  const isOfRow =
    own_row || stands_by || lone_row || auxiliaryDescriptors.some(descriptorHasIntendedProperties);
  if (!isOfRow && xpath === selector.xpath && createNameComparison(selector)(attributes) === 1)
    return undefined;
  const isBefore = (element: Element) =>
    membersOf(element).compareDocumentPosition(chosen) & Node.DOCUMENT_POSITION_FOLLOWING;
  return { count: elements.length, position: elements.filter(isBefore).length + 1 };
}
