import type { ExecutionStage, Plan, TestConfiguration } from '../../api/models/index.ts';
import { uuidV4 } from '../../model/page/index.ts';
import { makeRequestWithRetry, storedRecord } from '../host/service-requests.ts';
import { PARALLEL } from './cloud-run.ts';

const DEFAULT_OBSERVERS: string[] = [];
const DEFAULT_TRIGGERS: Plan['triggers'] = [];
const DEFAULT_BROWSER_TYPES: (string | { id: string })[] = ['chrome'];

const stageOf = (journeys: TestConfiguration[]): ExecutionStage => ({ journeys, concurrency: PARALLEL });

/** A plan that holds tests of one deployment. For hosts that put saved tests into plans. */
export async function createPlan(
  workspaceId: string,
  deploymentId: string | undefined,
  name: string,
  description: string,
  journeys: TestConfiguration[],
  tags: Plan['tags'],
  labels: Plan['labels'],
  credentialsId?: string,
): Promise<Plan> {
  const now = Date.now();
  const plan = {
    id: uuidV4(),
    last_updated_time: now,
    created_time: now,
    organization_id: workspaceId,
    deployment_id: deploymentId,
    credentials_required: Boolean(credentialsId),
    enabled: true,
    generated: true,
    default: false,
    name,
    description,
    journeys,
    execution_stages: [stageOf(journeys)],
    observers: DEFAULT_OBSERVERS,
    triggers: DEFAULT_TRIGGERS,
    browser_types: DEFAULT_BROWSER_TYPES.map(type => (typeof type === 'string' ? type : type.id)),
    tags,
    labels,
    ...(credentialsId && { credentials_id: credentialsId }),
  };
  return storedRecord(await makeRequestWithRetry<Plan>('/v1/schedule/runPolicy', plan, undefined, 'POST'));
}

/**
 * Adds the test to the last stage of the plan, unless some stage has it. The plan's record changes on success.
 * For hosts that put saved tests into plans.
 */
export async function updatePlanWithJourney(plan: Plan, testId: string): Promise<Plan> {
  const stages = plan.execution_stages ?? [];
  const tests = stages.flatMap(({ journeys }) => journeys ?? []);
  if (tests.some(({ journey_id }) => journey_id === testId)) return plan;

  const added = { journey_id: testId };
  const last = stages.at(-1);
  const changes: Pick<Plan, 'execution_stages' | 'journeys'> =
    last && tests.length
      ? {
          execution_stages: [
            ...stages.slice(0, -1),
            { ...last, journeys: [...(last.journeys ?? []), added] },
          ],
          ...(plan.journeys && { journeys: [...plan.journeys, added] }),
        }
      : { execution_stages: [stageOf([added])], journeys: [added] };
  const path = `/v1/schedule/runPolicy/${encodeURIComponent(plan.id ?? '')}`;
  const saved = storedRecord(
    await makeRequestWithRetry<Plan>(path, { ...plan, ...changes }, undefined, 'PATCH'),
  );
  Object.assign(plan, changes);
  return saved;
}
