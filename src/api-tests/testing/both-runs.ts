import newman from 'newman';
import type { Run } from 'postman-runtime';
import { prepareApiFlowForSave, prepareApiTestForSave } from '../document/saved-form.ts';
import type { ApiTestFormValues, PostmanCollection } from '../document/types.ts';
import { importCollectionIntoFlow } from '../files/import-collection.ts';
import { readCollection } from '../files/read-collection.ts';
import { moveSelectedStepsToNewFlow } from '../flow-operations/flow-operations.ts';
import { planFlows } from '../running/run-plan.ts';
import { buildEditorFormValues, newApiTestFormValues } from '../saving/load-test.ts';
import type { EchoServer } from './echo-server.ts';
import { startRunner } from './script-places.ts';

/** What a run did, in the same words whoever ran it. */
export interface Doings {
  /** As the server has got them. */
  requests: string[];
  checks: string[];
  /** The variables that scripts have changed, at the end. */
  variables: Record<string, unknown>;
}

export type Environment = Record<string, string>;

const lineOf = (name: string, assertion: string, hasFailed: boolean) =>
  `${name}: ${assertion} ${hasFailed ? 'failed' : 'passed'}`;

export async function runWithNewman(
  echo: EchoServer,
  collection: object,
  environment: Environment,
): Promise<Doings> {
  const values = Object.entries(environment).map(([key, value]) => ({ key, value }));
  const checks: string[] = [];
  let run: Run | undefined;
  echo.requests.length = 0;
  await new Promise<void>((done, failed) =>
    newman
      .run({ collection: structuredClone(collection), environment: { values } }, error =>
        error ? failed(error) : done(),
      )
      .on('start', (_, started) => {
        run = started.run;
      })
      .on('assertion', (_, { item, assertion, skipped, error }) => {
        if (!skipped) checks.push(lineOf(item.name, assertion, Boolean(error)));
      }),
  );
  const { state } = run!;
  const variables = {
    ...changesOf(state.globals.toObject(), {}),
    ...changesOf(state.collectionVariables.toObject(), initialVariables(collection)),
    ...changesOf(state.environment.toObject(), environment),
    ...changesOf(state._variables.toObject(), {}),
  };
  return { requests: [...echo.requests], checks, variables };
}

const initialVariables = ({ variable = [] }: Pick<PostmanCollection, 'variable'>): Record<string, unknown> =>
  Object.fromEntries(variable.map(({ key, id, value }) => [key ?? id, value]));

const changesOf = (end: Record<string, unknown>, given: Record<string, unknown>) =>
  Object.fromEntries(
    Object.entries(end)
      .filter(([name, value]) => value !== undefined && given[name] !== value)
      .map(([name, value]) => [name, typeof value === 'string' ? value : JSON.stringify(value)]),
  );

export async function startRuns() {
  const { runner, close } = await startRunner();
  return {
    close,
    async run(echo: EchoServer, document: ApiTestFormValues, environment: Environment): Promise<Doings> {
      const checks: string[] = [];
      const items = Object.values(document.flows).flatMap(({ api_steps }) => api_steps!.item!);
      const request = {
        document,
        variableCurrentValues: environment,
        suppliedNames: Object.keys(environment),
      };
      const flows = await planFlows(request, {
        findSnippet: async () => undefined,
        fetchUpload: async () => '',
      });
      echo.requests.length = 0;
      const { variables, error, lastWords } = await runner.run(
        { flows, strictSSL: true },
        (_, id, result) => {
          const { name = '' } = items.find(item => item.id === id)!;
          for (const { assertion, error: failure } of result.assertions)
            checks.push(lineOf(name, assertion, Boolean(failure)));
        },
      );
      if (error || lastWords) throw new Error(error?.message ?? lastWords);
      return { requests: [...echo.requests], checks, variables };
    },
  };
}

/** As the editor has it when its file was chosen. */
export async function imported(collection: object): Promise<ApiTestFormValues> {
  const values = newApiTestFormValues({ test: { name: 'T' }, workspaceId: 'w' });
  const [flowId] = Object.keys(values.flows) as [string];
  const given = await importCollectionIntoFlow({
    collection: readCollection(JSON.stringify(collection)),
    flowId,
    values,
    stagedFiles: [],
    getFileMetadata: () => Promise.reject(new Error('no file')),
    maySend: async () => false,
  });
  values.flows[flowId]!.api_steps = given.collection;
  values.test = given.test;
  return values;
}

export function savedAndOpened(values: ApiTestFormValues): ApiTestFormValues {
  const keys = values.test.flows ?? [];
  const flows = keys.map(key => prepareApiFlowForSave(values.flows[key]!));
  const test = prepareApiTestForSave(values);
  return buildEditorFormValues(JSON.parse(JSON.stringify({ test, flows })));
}

/** Every second step stands in a flow of its own. */
export function grouped(values: ApiTestFormValues): ApiTestFormValues {
  let result = values;
  const steps = Object.values(values.flows).flatMap(({ api_steps }) => api_steps!.item!);
  for (const { id } of steps.filter((_, at) => at % 2)) {
    const [flowId] = Object.entries(result.flows).find(([, flow]) =>
      flow.api_steps!.item!.some(item => item.id === id),
    )!;
    const stepIndex = result.flows[flowId]!.api_steps!.item!.findIndex(item => item.id === id);
    result = moveSelectedStepsToNewFlow({
      steps: [{ flowId, stepId: id!, stepIndex }],
      values: result,
      selectedStep: { stepSelected: false },
      setSelectedStep: () => {},
    }).updatedFormValues;
  }
  return result;
}
