import {
  descriptorHasIntendedProperties,
  descriptorHasOrdinalPreference,
  type FindDescriptor,
} from '../../model/page/index.ts';
import { XPATH_ATTRIBUTE_DETAILS } from '../match/attribute-details.ts';
import { NAMING_ATTRIBUTE_IDS } from '../match/default-model.ts';
import type { EvaluatedCandidates, FindModelAttribute, ScoredCandidate } from '../types.ts';

const isName = ({ attribute_id }: FindModelAttribute) => NAMING_ATTRIBUTE_IDS.includes(attribute_id);

/**
 * A row that the user has chosen may be another one than the recorded. Where rows are counted, each holds a target, not
 * just the one that is all that the model expects; where one is told by its values, the target stands elsewhere. One
 * that has no name is known by its row alone: forms number their fields.
 */
export function toTargetInAncestor(descriptor: FindDescriptor, ancestor: FindDescriptor): FindDescriptor {
  const { findModel, ...target } = descriptor;
  if (!findModel || descriptorHasOrdinalPreference(ancestor)) return target;
  if (!descriptorHasIntendedProperties(ancestor)) return descriptor;
  if (!findModel.attributes?.some(isName)) return target;
  const attributes = findModel.attributes.filter(
    ({ attribute_id }: FindModelAttribute) => attribute_id !== XPATH_ATTRIBUTE_DETAILS.attributeCanonicalId,
  );
  return { ...target, findModel: { ...findModel, attributes } };
}

export function getAncestorCandidate(candidate: ScoredCandidate): ScoredCandidate | undefined {
  return candidate.auxiliaryCandidates?.[0];
}

function updateFullCandidateScore(candidate: ScoredCandidate): ScoredCandidate {
  const ancestor = getAncestorCandidate(candidate);
  if (!ancestor) return candidate;
  const { placeSurplus = 0, ...target } = candidate;
  return { ...target, score: target.score + placeSurplus + ancestor.score + (ancestor.placeSurplus ?? 0) };
}

/**
 * A target found inside an ancestor counts with the ancestor's score too. Each is the only one of its kind there, so
 * what they look like tells little between ancestors, and every sign of the recorded place has to count.
 */
export function combineCandidateScores(evaluated: EvaluatedCandidates): EvaluatedCandidates {
  return {
    ...evaluated,
    validCandidates: evaluated.validCandidates.map(updateFullCandidateScore),
    invalidCandidates: evaluated.invalidCandidates.map(updateFullCandidateScore),
  };
}
