import type { FindDescriptor, FindEvaluation } from '../../model/page/index.ts';
import type { ServiceAccess } from '../contract.ts';
import type { FindResultAsJson } from '../find-host/contract.ts';

/**
 * What a service with an intelligence of its own thinks of a heal that has another text than the recorded element: the
 * descriptor for a second attempt. Nothing where no heal asks for it, or where the service cannot tell.
 */
export async function askForOpinion(
  service: ServiceAccess,
  testRunId: string,
  descriptor: FindDescriptor,
  result: FindResultAsJson,
): Promise<FindDescriptor | undefined> {
  const evaluation = await evaluate(service, testRunId, descriptor, result);
  const auxiliary = await Promise.all(
    (descriptor.auxiliaryDescriptors ?? []).map(async each => {
      const itsResult = result.auxiliaryFindResults?.[each.selector.uuid ?? ''];
      return (itsResult && (await askForOpinion(service, testRunId, each, itsResult))) ?? each;
    }),
  );
  const isJudged = auxiliary.some((each, at) => each !== descriptor.auxiliaryDescriptors![at]);
  if (!evaluation && !isJudged) return undefined;
  return {
    ...descriptor,
    ...(evaluation && { evaluation }),
    ...(auxiliary.length && { auxiliaryDescriptors: auxiliary }),
  };
}

async function evaluate(
  { api }: ServiceAccess,
  testRunId: string,
  { selector }: FindDescriptor,
  { advancedAutoHealInput: input }: FindResultAsJson,
): Promise<FindEvaluation | undefined> {
  const {
    primaryTextAttribute: text,
    attributesForEvaluation = [],
    candidatesTextForEvaluation,
  } = input ?? {};
  if (!text) return undefined;
  const selector_invariant_id = selector.uuid ?? '';
  try {
    const [{ evaluated_attributes }, texts] = await Promise.all([
      api.analysiss.evaluateFindAttributes({
        primary_text_attribute: text,
        attributes: attributesForEvaluation,
        selector_invariant_id,
      }),
      api.analysiss.evaluateFindTextSimilarity({
        expected_text: text.value,
        candidate_text: candidatesTextForEvaluation ?? [],
        test_run_id: testRunId,
        selector_invariant_id,
        attribute_id: text.id,
      }),
    ]);
    return {
      primaryTextAttributeId: text.id,
      attributeEvaluation: evaluated_attributes,
      candidatesTextEvaluation: texts,
    };
  } catch {
    // The local service has no such intelligence.
    return undefined;
  }
}
