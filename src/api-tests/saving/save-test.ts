import type { VornApiWrapper } from '../../api/client/index.ts';
import type { Flow, Plan, Test } from '../../api/models/index.ts';
import { flowKey } from '../document/form-values.ts';
import type { ApiTestFormValues } from '../document/types.ts';
import { buildEditorFormValues } from './load-test.ts';
import {
  findTestMadeBefore,
  rememberUntilAnswered,
  statusOf,
  TEST,
  type UnansweredWrites,
  writeAfterLost,
} from './lost-answers.ts';
import { reasonIn } from './service-answers.ts';

export interface ApiTestSave {
  /** In its saved form, as `prepareApiTestForSave` gives it. */
  newTest: Test;
  /** In their saved form, as `prepareApiFlowForSave` gives them, by the keys of the document. */
  newFlowsById: Record<string, Flow>;
  branch: string;
  /** Shared flows that nobody has changed here, by their keys: what others have made of them stays. */
  untouchedFlows?: ReadonlySet<string>;
  /** A new test is added to it. */
  planForNewTest?: Plan | undefined;
  getApiWrapper: () => Promise<VornApiWrapper>;
  /** What an earlier attempt had written before it failed. */
  earlierAttempt?: PartialSave | undefined;
}

export interface ApiTestSaveResult {
  updatedTest: Test;
  /** By their new keys. */
  updatedFlowsById: Record<string, Flow>;
  oldFlowIdToUpdatedFlowId: Record<string, string>;
  updatedPlan?: Plan;
}

/** What the service has taken of a save that failed. */
export interface PartialSave {
  updatedTest?: Test;
  /** By the keys of the document. */
  flowsByOldKey: Record<string, Flow>;
  unanswered: UnansweredWrites;
  /** Somebody else has saved meanwhile: the next attempt puts this version in the place of theirs. */
  overwrites?: true;
  /** Somebody else has deleted the test or a flow of it: the next attempt brings that back. */
  restores?: true;
}

const baseTexts = {
  test: 'Unable to save test!',
  plan: 'Unable to save plan!',
  size: 'Test too large to save. Please split into smaller tests and try again.',
  deleted: 'Somebody else has deleted this test or a flow of it.',
  unanswered: 'The service did not answer.',
};

/** `partial` goes into the next attempt, which then writes nothing twice. */
export class ApiTestSaveError extends Error {
  partial: PartialSave = { flowsByOldKey: {}, unanswered: {} };

  constructor(
    readonly kind: keyof typeof baseTexts,
    readonly reason: string,
  ) {
    super(baseTexts[kind] + (reason && ` (${reason})`));
  }
}

type Versioned = Pick<Flow, 'source_control_tags'>;
const otherVersionStatus = 412;
const goneStatus = 404;

/** What the service has stored has an id. A network's own log-in page, or a gateway, answers without one. */
async function stored<Entity extends Versioned & { id?: string | null }>(
  write: Promise<Entity>,
): Promise<Entity> {
  const answer = await write;
  if (answer?.id) return answer;
  throw new ApiTestSaveError('unanswered', '');
}

/** Writes again what somebody has deleted, or makes it anew where the service has nothing left of it. */
async function restored<Entity>(
  update: () => Promise<Entity>,
  recover: () => Promise<unknown>,
  create: () => Promise<Entity>,
): Promise<Entity> {
  try {
    return await update();
  } catch (failure) {
    if (statusOf(failure) !== goneStatus) throw failure;
  }
  const isBack = await recover().then(
    () => true,
    failure => {
      if (statusOf(failure) !== goneStatus) throw failure;
      return false;
    },
  );
  return isBack ? update() : create();
}

/** As it was read. A record that the branch does not have yet is nobody else's there. */
function versionOn(branch: string, { source_control_tags }: Versioned): string | undefined {
  const version = source_control_tags?.[branch];
  return version === undefined ? undefined : `"${version}"`;
}

/** Flows at the same time, then the test, then the plan. Rejects with an `ApiTestSaveError`. */
export async function saveApiTest(save: ApiTestSave): Promise<ApiTestSaveResult> {
  const { newTest, newFlowsById, branch, planForNewTest, getApiWrapper, earlierAttempt } = save;
  const written: PartialSave = {
    ...earlierAttempt,
    flowsByOldKey: { ...earlierAttempt?.flowsByOldKey },
    unanswered: { ...earlierAttempt?.unanswered },
  };
  // One that an earlier attempt has written is written again: a change to it may have been undone since.
  const untouched = [...(save.untouchedFlows ?? [])].filter(key => !written.flowsByOldKey[key]);
  const keptFlows = Object.fromEntries(untouched.map(key => [key, newFlowsById[key]!]));
  const versionOf = (record: Versioned) =>
    written.overwrites || written.restores ? undefined : versionOn(branch, record);
  const at = async <Answer>(entity: 'flow' | 'test' | 'plan', write: Promise<Answer>): Promise<Answer> =>
    write.catch(async failure => {
      if (statusOf(failure) === otherVersionStatus) written.overwrites = true;
      if (statusOf(failure) === goneStatus) written.restores = true;
      throw Object.assign(await buildSaveError(entity, failure), { partial: written });
    });

  const api = await at('test', getApiWrapper());
  const keys = (newTest.flows ?? []).filter(key => !keptFlows[key]);
  await at('flow', writeFlows(api, keys, newFlowsById, branch, written, versionOf));
  const savedFlows = { ...keptFlows, ...written.flowsByOldKey };
  const newKeys = Object.entries(savedFlows).map(([key, flow]) => [key, flowKey(flow)]);
  const oldFlowIdToUpdatedFlowId: Record<string, string> = Object.fromEntries(newKeys);

  const test = { ...newTest, flows: (newTest.flows ?? []).map(key => oldFlowIdToUpdatedFlowId[key]!) };
  if (!test.invariant_id && !written.updatedTest) {
    const made = await at('test', findTestMadeBefore(api, written.unanswered, branch));
    if (made) written.updatedTest = made;
  }
  const invariantId = test.invariant_id ?? written.updatedTest?.invariant_id;
  const { id: _, invariant_id: __, ...content } = test;
  const create = () =>
    rememberUntilAnswered(TEST, content, written.unanswered, () =>
      stored(api.tests.createTest(content as Test, branch)),
    );
  const update = (id: string) =>
    writeAfterLost<Test>(
      {
        key: TEST,
        sent: test,
        known: written.updatedTest ?? newTest,
        send: known => stored(api.tests.updateTest(id, test, branch, versionOf(known))),
        read: () => api.tests.getTest(id, branch),
      },
      written.unanswered,
    );
  const write = (id: string) =>
    written.restores
      ? restored(
          () => update(id),
          () => api.tests.recoverTest(id),
          create,
        )
      : update(id);
  written.updatedTest = await at('test', invariantId ? write(invariantId) : create());
  const result: ApiTestSaveResult = {
    updatedTest: written.updatedTest,
    updatedFlowsById: Object.fromEntries(
      (newTest.flows ?? []).map(key => [oldFlowIdToUpdatedFlowId[key]!, savedFlows[key]!]),
    ),
    oldFlowIdToUpdatedFlowId,
  };
  if (newTest.invariant_id || !planForNewTest) return result;

  // A later attempt starts from the plan as it was.
  const plan = structuredClone(planForNewTest);
  addJourneyToLastExecutionStage(written.updatedTest.invariant_id!, plan);
  const saved = plan.id ? api.plans.updateRunPolicy(plan.id, plan) : api.plans.createRunPolicy(plan);
  return { ...result, updatedPlan: await at('plan', saved) };
}

/** Each flow once, however often it runs. Waits for all of them, so that none is written behind a failed save. */
async function writeFlows(
  api: VornApiWrapper,
  keys: string[],
  flows: Record<string, Flow>,
  branch: string,
  { flowsByOldKey: written, unanswered, restores }: PartialSave,
  versionOf: (record: Versioned) => string | undefined,
): Promise<void> {
  const resolved = [...new Set(keys)].map((key): [string, Flow] => {
    const flow = flows[key];
    if (!flow) throw new Error('Unable to resolve flow being saved');
    return [key, flow];
  });
  const writes = await Promise.allSettled(
    resolved.map(async ([key, flow]) => {
      const invariantId = flow.invariant_id ?? written[key]?.invariant_id;
      const { id: _, ...created } = flow;
      const create = () => stored(api.flows.createFlow(created, branch));
      const update = (id: string) =>
        writeAfterLost<Flow>(
          {
            key,
            sent: flow,
            known: written[key] ?? flow,
            send: known => stored(api.flows.updateFlow(id, flow, branch, versionOf(known))),
            read: () => api.flows.getFlow(id, branch),
          },
          unanswered,
        );
      const { invariant_id: __, ...content } = created;
      const anew = () => stored(api.flows.createFlow(content as Flow, branch));
      const write = (id: string) =>
        restores
          ? restored(
              () => update(id),
              () => api.flows.recoverFlow(id),
              anew,
            )
          : update(id);
      written[key] = await (invariantId ? write(invariantId) : create());
    }),
  );
  for (const write of writes) if (write.status === 'rejected') throw write.reason;
}

async function buildSaveError(entity: 'flow' | 'test' | 'plan', failure: unknown): Promise<ApiTestSaveError> {
  if (failure instanceof ApiTestSaveError) return failure;
  if (statusOf(failure) === 413) return new ApiTestSaveError('size', '');
  if (statusOf(failure) === goneStatus) return new ApiTestSaveError('deleted', '');
  return new ApiTestSaveError(entity === 'plan' ? 'plan' : 'test', await reasonIn(failure));
}

/** The document after a save: the service's records under their new keys, its positions as they were. */
export function formValuesAfterSave(
  { flowInstances, ephemeralState }: ApiTestFormValues,
  { updatedTest, updatedFlowsById }: ApiTestSaveResult,
): ApiTestFormValues {
  const flows = (updatedTest.flows ?? []).map(key => updatedFlowsById[key]!);
  const values = buildEditorFormValues({ test: updatedTest, flows, flowInstances });
  return { ...values, ...(ephemeralState && { ephemeralState }) };
}

/** Changes the plan. */
function addJourneyToLastExecutionStage(journeyId: string, plan: Plan): void {
  plan.execution_stages ??= [];
  const stage = plan.execution_stages.at(-1);
  const entry = { journey_id: journeyId };
  if (stage) stage.journeys = [...(stage.journeys ?? []), entry];
  else plan.execution_stages.push({ journeys: [entry], concurrency: 'parallel' });
}

/** A plan that was never saved gets what it needs beside its name. */
export function planForNewTest({
  plan,
  workspaceId,
  deployment,
}: {
  plan?: Plan | undefined;
  workspaceId: string;
  deployment?: { id?: string | null } | undefined;
}): Plan | undefined {
  if (!plan || plan.id) return structuredClone(plan);
  return {
    ...structuredClone(plan),
    organization_id: workspaceId,
    deployment_ids: deployment?.id ? [deployment.id] : [],
    credentials_required: false,
    enabled: true,
    default: false,
    triggers: [{ trigger_type: 'event', properties: {} }],
    browser_types: ['chrome'],
  };
}
