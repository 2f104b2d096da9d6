import { setTimeout as delay } from 'node:timers/promises';
import type { FindDescriptor } from '../../model/page/index.ts';
import type { ServiceAccess } from '../contract.ts';

type Learned = Pick<FindDescriptor, 'findModel' | 'overrides'>;

/** What earlier runs have taught the service about elements, by the identity of their selectors. */
export type LearnedElements = ReadonlyMap<string, Learned>;

/** Finding works without it, so no step waits longer. */
const longestWaitMs = 5_000;

/** The same for a trainer and for a run without one, so that both find the same elements. */
export async function loadLearned(
  service: ServiceAccess | undefined,
  testId: string | undefined,
  environmentId: string | undefined,
): Promise<LearnedElements> {
  const learned = new Map<string, Learned>();
  if (!service || !testId || !environmentId) return learned;
  const { findModels, zerezuzezoOverrides } = service.api;
  const add = (id: string | null | undefined, news: Learned) => {
    if (id) learned.set(id, { ...learned.get(id), ...news });
  };
  const models = async () => {
    const answer = await findModels.getTestFindModels(testId, environmentId);
    for (const model of answer.findModels ?? []) add(model.selector_invariant_id, { findModel: model });
  };
  const overrides = async () => {
    const answer = await zerezuzezoOverrides.getTestScriptOverrides(testId, environmentId);
    for (const { selector_id, selector_overrides = [] } of answer.overrides ?? []) {
      add(selector_id, { overrides: selector_overrides.filter(({ accepted }) => accepted) as never });
    }
  };
  const requests = [models(), overrides()];
  await Promise.race([Promise.allSettled(requests), delay(longestWaitMs, undefined, { ref: false })]);
  return learned;
}
