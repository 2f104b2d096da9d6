import type { VornApiWrapper } from '../../api/client/index.ts';
import type { Credentials, Environment, Flow, Scenario, Test } from '../../api/models/index.ts';
import { flowKey } from '../document/form-values.ts';
import { withMadeUpTexts } from '../document/made-up-texts.ts';
import { createFlowInstance, createNewApiFlow } from '../document/new-flows.ts';
import { prepareApiTestForEditing } from '../document/prepare.ts';
import type { ApiFlow, ApiFlowInstance, ApiTest, ApiTestFormValues } from '../document/types.ts';

/** What the window was opened with, in place of the test's own. */
export interface RunContext {
  applicationIdOverride?: string | undefined;
  apiUrlOverride?: string | undefined;
  environmentOverride?: Environment | undefined;
  credentials?: Credentials | undefined;
  scenario?: Scenario | undefined;
}

/** The stored test with its flows, ready for the editor. Rejects with the service's answer. */
export async function loadApiTest(
  api: VornApiWrapper,
  { testId, branch, ...context }: RunContext & { testId: string; branch?: string | undefined },
): Promise<ApiTestFormValues> {
  const [test, { flows }] = await Promise.all([
    api.tests.getTest(testId, branch),
    api.tests.getFlowsInTest(testId, branch),
  ]);
  const inOrder = (test.flows ?? []).map(key => {
    const flow =
      flows?.find(candidate => flowKey(candidate as ApiFlow) === key) ??
      flows?.find(({ id, invariant_id }) => id === key || invariant_id === key);
    // Saved without it, the test would have lost it.
    if (!flow) throw new Response(null, { status: 404, statusText: 'A flow of this test was not found' });
    return flow;
  });
  return buildEditorFormValues({ ...context, test, flows: inOrder });
}

/** `flows` stand in the order of `test.flows`. Earlier instances keep their ids and configurations. */
export function buildEditorFormValues({
  test,
  flows,
  flowInstances,
  ...context
}: RunContext & { test: Test; flows: Flow[]; flowInstances?: ApiFlowInstance[] }): ApiTestFormValues {
  const keys = flows.map((flow, position) => flowKey(flow as ApiFlow) || test.flows![position]!);
  const instances = keys.map((key, position): ApiFlowInstance => {
    const earlier = flowInstances?.[position];
    if (earlier) return { ...earlier, flowReferenceId: key };
    // Stored as a list or as a map by position.
    const flowConfiguration = test.flow_configuration?.[position];
    return { ...createFlowInstance(key), ...(flowConfiguration && { flowConfiguration }) };
  });
  return prepareApiTestForEditing({
    test: withContext({ ...structuredClone(test), flows: keys }, context),
    flows: Object.fromEntries(
      keys.map((key, position) => [key, structuredClone(flows[position]) as ApiFlow]),
    ),
    flowInstances: instances,
  });
}

function withContext(test: ApiTest, context: RunContext): ApiTest {
  const replaced = {
    application_id: context.applicationIdOverride,
    environment_id: context.environmentOverride?.id,
    credentials_id: context.credentials?.id,
    api_url: context.apiUrlOverride,
    datatable_row_id: context.scenario?.id,
  };
  return { ...test, ...Object.fromEntries(Object.entries(replaced).filter(([, value]) => value)) };
}

/** The document of a test that was never saved, with a flow to begin with. */
export function newApiTestFormValues({
  test,
  workspaceId,
  ...context
}: RunContext & { test: Test; workspaceId: string }): ApiTestFormValues {
  const flow = createNewApiFlow(workspaceId, test.name ?? undefined);
  const named = { organization_id: workspaceId, workspace_id: workspaceId, ...test };
  return buildEditorFormValues({ ...context, test: named, flows: [flow as Flow] });
}

export interface SuppliedVariables {
  /** The first `variableCurrentValues` of the window: they are no part of the test and are never saved. */
  values: Record<string, string>;
  /** Names whose values come from credentials: shown masked, and never given to a generation. */
  secretNames: string[];
}

/** The values that the test's address, credentials, environment and scenario give to variables. */
export function suppliedVariables({
  test,
  apiUrlOverride,
  credentials,
  environmentOverride,
  scenario,
}: RunContext & { test?: Pick<Test, 'api_url'> | undefined }): SuppliedVariables {
  const secrets = Object.entries(credentials?.properties ?? {}).map(([name, value]) => [
    `app.defaults.${name}`,
    value,
  ]);
  const scenarioValues = Object.fromEntries(
    (scenario?.variables ?? []).map(({ name, value }) => [name, value ?? '']),
  );
  const apiUrl = apiUrlOverride || test?.api_url;
  return {
    values: Object.fromEntries([
      ...(apiUrl ? [['api.url', apiUrl]] : []),
      ...secrets,
      ...Object.entries(withMadeUpTexts(environmentOverride?.variables ?? {})),
      ...Object.entries(withMadeUpTexts(scenarioValues)),
    ]),
    secretNames: secrets.map(([name]) => name!),
  };
}
