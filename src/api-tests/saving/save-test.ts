import type { VornApiWrapper } from '../../api/client/index.ts';
import type { Flow, Plan, Test } from '../../api/models/index.ts';
import type { ApiTestFormValues } from '../document/types.ts';
import { unbuilt } from '../document/unbuilt.ts';

export interface ApiTestSave {
  /** In its saved form, as `prepareApiTestForSave` gives it. */
  newTest: Test;
  /** In their saved form, as `prepareApiFlowForSave` gives them, by the keys of the document. */
  newFlowsById: Record<string, Flow>;
  branch: string;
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
}

/** `partial` goes into the next attempt, which then writes nothing twice. */
export class ApiTestSaveError extends Error {
  partial: PartialSave = { flowsByOldKey: {} };
}

/** Flows at the same time, then the test, then the plan. Rejects with an `ApiTestSaveError`. */
export async function saveApiTest(_save: ApiTestSave): Promise<ApiTestSaveResult> {
  return unbuilt('saveApiTest');
}

export async function buildSaveError(
  _entity: 'flow' | 'test' | 'plan',
  _failure: unknown,
): Promise<ApiTestSaveError> {
  return unbuilt('buildSaveError');
}

/** The document after a save: the service's records under their new keys, its positions and selection as they were. */
export function formValuesAfterSave(
  _values: ApiTestFormValues,
  _result: ApiTestSaveResult,
): ApiTestFormValues {
  return unbuilt('formValuesAfterSave');
}

/** Changes the plan. */
export function addJourneyToLastExecutionStage(_journeyId: string, _plan: Plan): void {
  unbuilt('addJourneyToLastExecutionStage');
}

/** A plan that was never saved gets what it needs beside its name. */
export function planForNewTest(_config: {
  plan?: Plan | undefined;
  workspaceId: string;
  deployment?: { id?: string } | undefined;
}): Plan | undefined {
  return unbuilt('planForNewTest');
}
