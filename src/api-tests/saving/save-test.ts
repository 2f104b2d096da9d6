import { isConflict, isMissing, isRefusal } from '../../api/client/failure-status.ts';
import type { VornApiWrapper } from '../../api/client/index.ts';
import { readReplaced, type SaveUnderWay, takeBackSave } from '../../api/client/save-under-way.ts';
import type { Flow, Plan, Test } from '../../api/models/index.ts';
import { replacedBy } from '../../api/models/own-write.ts';
import { flowKey } from '../document/form-values.ts';
import type { ApiFlow, ApiTestFormValues } from '../document/types.ts';
import { buildEditorFormValues } from './load-test.ts';
import { findTestMadeBefore, TEST } from './lost-answers.ts';
import { buildSaveError, type PartialSave } from './save-error.ts';
import { flowsOn, testsOn, writeRecord } from './write-record.ts';

export interface ApiTestSave {
  /** In its saved form, as `prepareApiTestForSave` gives it. */
  newTest: Test;
  /** In their saved form, as `prepareApiFlowForSave` gives them, by the keys of the document. */
  newFlowsById: Record<string, Flow>;
  branch: string;
  /** Flows that nobody has changed here, by their keys: what others have made of them stays. */
  untouchedFlows?: ReadonlySet<string>;
  /** The flows as they were read or saved last, in their saved form, by their keys. */
  storedFlows?: Readonly<Record<string, Flow>> | undefined;
  /** A new test is added to it. */
  planForNewTest?: Plan | undefined;
  getApiWrapper: () => Promise<VornApiWrapper>;
  /** What is written is taken back after the end of the application, until it is told that nothing is under way. */
  keepUnderWay?: ((save: SaveUnderWay | undefined) => Promise<void>) | undefined;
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

/** Flows at the same time, then the test, then the plan. Rejects with an `ApiTestSaveError`. */
export async function saveApiTest(save: ApiTestSave): Promise<ApiTestSaveResult> {
  const { newTest, newFlowsById, branch, planForNewTest, getApiWrapper, keepUnderWay, earlierAttempt } = save;
  const written: PartialSave = {
    ...earlierAttempt,
    flowsByOldKey: { ...earlierAttempt?.flowsByOldKey },
    unanswered: { ...earlierAttempt?.unanswered },
  };
  // One that an earlier attempt has sent is written again: a change to it may have been undone since. So are the test's own
  // that the branch does not have yet, or it would change with the branch that they come from.
  const isOfBranch = ({ reusable, source_control_tags }: Flow) =>
    reusable || Object.hasOwn(source_control_tags ?? {}, branch);
  const untouched = [...(save.untouchedFlows ?? [])].filter(
    key => !written.flowsByOldKey[key] && !written.unanswered[key] && isOfBranch(newFlowsById[key]!),
  );
  const explained = async <Answer>(
    entity: 'flow' | 'test' | 'plan',
    write: Promise<Answer>,
  ): Promise<Answer> =>
    write.catch(async failure => {
      if (isConflict(failure)) written.overwrites = true;
      if (isConflict(failure) && entity === 'flow') written.hasSharedChange = true;
      if (isMissing(failure)) written.restores = true;
      throw Object.assign(await buildSaveError(entity, failure), { partial: written });
    });

  const api = await explained('test', getApiWrapper());
  /** Where that can't be done now, it comes first the next time. */
  const takeBack = async (isRefused = false) => {
    await takeBackReplaced(api, written, isRefused);
    await keepUnderWay?.(undefined);
  };
  if (written.underWay) await explained('test', takeBack());
  const at: typeof explained = (entity, write) =>
    explained(
      entity,
      write.catch(async failure => {
        if (written.underWay) await takeBack(isRefusal(failure)).catch(() => {});
        throw failure;
      }),
    );

  const keptFlows = await at('test', readKeptFlows(api, save, untouched, written));
  const keys = [...new Set(newTest.flows)].filter(key => !keptFlows[key]);
  const underWay = await at('test', readUnderWay(api, keys, save));
  if (underWay.flows.length) {
    written.underWay = underWay;
    await keepUnderWay?.(underWay);
  }
  await at('flow', writeFlows(api, keys, save, written));
  const savedFlows = { ...keptFlows, ...written.flowsByOldKey };
  const newKeys = Object.entries(savedFlows).map(([key, flow]) => [key, flowKey(flow)]);
  const oldFlowIdToUpdatedFlowId: Record<string, string> = Object.fromEntries(newKeys);

  const test = { ...newTest, flows: (newTest.flows ?? []).map(key => oldFlowIdToUpdatedFlowId[key]!) };
  if (!test.invariant_id && !written.updatedTest) {
    const made = await at('test', findTestMadeBefore(api, written.unanswered, branch));
    if (made) written.updatedTest = made;
  }
  const writing = writeRecord(TEST, test, written.updatedTest, testsOn(api, branch), branch, written);
  written.updatedTest = await at('test', writing);
  delete written.underWay;
  await keepUnderWay?.(undefined);
  const result: ApiTestSaveResult = {
    updatedTest: written.updatedTest,
    updatedFlowsById: Object.fromEntries(
      (newTest.flows ?? []).map(key => [oldFlowIdToUpdatedFlowId[key]!, savedFlows[key]!]),
    ),
    oldFlowIdToUpdatedFlowId,
  };
  if (newTest.invariant_id || !planForNewTest) return result;

  const testId = written.updatedTest.invariant_id!;
  return { ...result, updatedPlan: await at('plan', addToPlan(api, testId, planForNewTest)) };
}

async function readUnderWay(
  api: VornApiWrapper,
  keys: readonly string[],
  { newTest, newFlowsById, branch }: ApiTestSave,
): Promise<SaveUnderWay> {
  const sent = keys.map(key => newFlowsById[key]);
  const ids = sent.map(flow => flow?.invariant_id);
  const { flows, test } = await readReplaced(api, ids, newTest.invariant_id, branch);
  const replaced = flows.flatMap((before, at) => (before ? { before, sent: sent[at]! } : []));
  return { branch, flows: replaced, test };
}

/** The next attempt finds the former flows under other versions, which are nobody else's. */
async function takeBackReplaced(
  api: VornApiWrapper,
  written: PartialSave,
  isRefused: boolean,
): Promise<void> {
  const { flows, ...save } = written.underWay!;
  const isTakenBack = await takeBackSave(api, { ...save, flows, ...(isRefused && { test: undefined }) });
  delete written.underWay;
  if (!isTakenBack) return;
  for (const { before, sent } of flows) {
    const key = flowKey(sent as ApiFlow);
    delete written.flowsByOldKey[key];
    written.unanswered[key] = replacedBy(before, sent);
  }
}

/**
 * Those that are not written, as others have left them. Where both have changed the same flow, or others the list of flows,
 * requests may have gone from one to another: then the test's own are all written.
 */
async function readKeptFlows(
  { tests }: Pick<VornApiWrapper, 'tests'>,
  { newTest, newFlowsById, branch }: ApiTestSave,
  untouched: readonly string[],
  { overwrites, restores, hasSharedChange }: PartialSave,
): Promise<Record<string, Flow>> {
  const id = newTest.invariant_id;
  const known = untouched.map((key): [string, Flow] => [key, newFlowsById[key]!]);
  const shared = known.filter(([, { reusable }]) => reusable);
  if (!id || restores || !known.length) return Object.fromEntries(shared);
  const [test, { flows }] = await Promise.all([tests.getTest(id, branch), tests.getFlowsInTest(id, branch)]);
  const areApart = !hasSharedChange && String(test.flows) === String(newTest.flows);
  const kept = !overwrites || areApart ? known : shared;
  const now = new Map(flows?.map(flow => [flowKey(flow as ApiFlow), flow]));
  return Object.fromEntries(kept.map(([key, flow]) => [key, now.get(key) ?? flow]));
}

/** As the plan is now: somebody may have put other tests into it since the window was opened, or do so meanwhile. */
async function addToPlan(
  { plans }: Pick<VornApiWrapper, 'plans'>,
  testId: string,
  given: Plan,
): Promise<Plan> {
  const { id } = given;
  const plan: Plan & { version?: unknown } = id ? await plans.getRunPolicy(id) : structuredClone(given);
  const stages = plan.execution_stages ?? [];
  if (stages.some(({ journeys }) => journeys?.some(({ journey_id }) => journey_id === testId))) return plan;
  addJourneyToLastExecutionStage(testId, plan);
  if (!id) return plans.createRunPolicy(plan);
  const version = plan.version === undefined ? undefined : `"${plan.version}"`;
  return plans.updateRunPolicy(id, plan, version).catch(failure => {
    if (!isConflict(failure)) throw failure;
    return addToPlan({ plans }, testId, given);
  });
}

/** Each flow once, however often it runs. Waits for all of them, so that none is written behind a failed save. */
async function writeFlows(
  api: VornApiWrapper,
  keys: string[],
  { newFlowsById: flows, storedFlows = {}, branch }: ApiTestSave,
  written: PartialSave,
): Promise<void> {
  const resolved = [...new Set(keys)].map((key): [string, Flow] => {
    const flow = flows[key];
    if (!flow) throw new Error('Unable to resolve flow being saved');
    return [key, flow];
  });
  const { flowsByOldKey } = written;
  const write = async ([key, flow]: [string, Flow]) => {
    const records = flowsOn(api, branch);
    flowsByOldKey[key] = await writeRecord(
      key,
      flow,
      flowsByOldKey[key],
      records,
      branch,
      written,
      storedFlows[key],
    );
  };
  // New flows come first: requests that go over into one stay in the stored test when it can't be made.
  for (const isNew of [true, false]) {
    const due = resolved.filter(([, { invariant_id }]) => !invariant_id === isNew);
    for (const outcome of await Promise.allSettled(due.map(write)))
      if (outcome.status === 'rejected') throw outcome.reason;
  }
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
