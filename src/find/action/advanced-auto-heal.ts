import {
  type ElementSelector,
  type FindDescriptor,
  getEffectiveSelectorValue,
} from '../../model/page/index.ts';
import { getPrimaryTextAttribute, getSelectorKeyFromAttributeId } from '../match/attribute-details.ts';
import { ADVANCED_ATTRIBUTE_EVALUATION_LOCATOR_CREATORS } from '../match/locator-details.ts';
import { isSecret } from '../report/chosen-candidate.ts';
import { getSelectorForResultOrLatest } from '../report/find-digest.ts';
import type { AdvancedAutoHealInput, FindModel, FindResult } from '../types.ts';
import type { FindExecutionConfiguration } from './execution-configuration.ts';

/** From this many digests on a model knows its element well enough for a second opinion on a heal. */
const GENAI_MODEL_DIGEST_COUNT_THRESHOLD = 5;

/** A heal whose main text does not match, although some element of the page carries that text. */
export function getMeetsAdvancedAutoHealCriteria(
  result: FindResult,
  descriptor: FindDescriptor,
  isAutoHealAuthorized: boolean,
): boolean {
  const model: FindModel | undefined = descriptor.findModel;
  const isKnownWell = (model?.digest_count ?? 0) >= GENAI_MODEL_DIGEST_COUNT_THRESHOLD;
  if (!isAutoHealAuthorized || !isKnownWell || !result.isHeal) return false;
  const primaryText = getPrimaryTextAttribute(model);
  if (!primaryText) return false;
  const id = primaryText.attribute_id;
  const found = result.findDigest?.chosen_candidate?.attributes.find(
    ({ attribute_id }) => attribute_id === id,
  );
  if (!found || found.did_match_target) return false;
  if ((found.total_target_matches_in_dom_any_tag ?? 0) >= 1) return true;
  const key = getSelectorKeyFromAttributeId(id) as keyof ElementSelector | undefined;
  return key !== undefined && result.findCandidates.validCandidates.some(({ attributes }) => attributes[key]);
}

/** On the result and on every auxiliary result that asks for it: what the service needs for its judgement. */
export function addAdvancedEvaluationInputRecursively(
  descriptor: FindDescriptor,
  result: FindResult,
  configuration: FindExecutionConfiguration,
): void {
  if (result.meetsCriteriaForAdvancedAutoHeal) {
    result.advancedAutoHealInput = {
      ...result.advancedAutoHealInput,
      ...toEvaluationInput(descriptor, result, configuration),
    };
  }
  for (const auxiliary of Object.values(result.auxiliaryFindResults ?? {})) {
    if (auxiliary.findDescriptor) {
      addAdvancedEvaluationInputRecursively(auxiliary.findDescriptor, auxiliary, configuration);
    }
  }
}

function toEvaluationInput(
  descriptor: FindDescriptor,
  result: FindResult,
  { candidateTracker }: FindExecutionConfiguration,
): AdvancedAutoHealInput {
  const selector = getSelectorForResultOrLatest(descriptor, result);
  const preferences = descriptor.configuration?.propertyPreferences;
  const input: AdvancedAutoHealInput = {
    attributesForEvaluation: ADVANCED_ATTRIBUTE_EVALUATION_LOCATOR_CREATORS.flatMap(
      ({ attributeCanonicalId, selectorKey }) => {
        const value = selectorKey && getEffectiveSelectorValue(selectorKey, selector, preferences);
        return value ? [{ id: attributeCanonicalId, value }] : [];
      },
    ),
  };
  const primaryText = getPrimaryTextAttribute(descriptor.findModel);
  const key = primaryText?.selector_key;
  if (!key || isSecret({ attributeCanonicalId: '', selectorKey: key }, selector)) return input;
  const value = getEffectiveSelectorValue(key, selector, preferences);
  if (value) input.primaryTextAttribute = { id: primaryText.attribute_id, value };
  input.candidatesTextForEvaluation = candidateTracker
    .getAllConnectedCandidates(descriptor.selector.uuid ?? '')
    .flatMap(({ candidateId, selector: candidate }) => {
      const text = getEffectiveSelectorValue(key, candidate);
      return text ? [{ id: candidateId, text }] : [];
    });
  return input;
}
