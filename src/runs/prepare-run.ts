/*
 * Turns the request for a local run into what runTest needs: the test, its context and the
 * settings of the browser. It asks the service in two rounds, first for the test and its flows,
 * then for what their ids and the workspace lead to. A test that can't run on this machine is
 * refused between the two with a translated reason, before any browser is started.
 */
import type { Test } from '../api/models/index.ts';
import { settingsOfTestBrowsers } from '../browser/control/launch.ts';
import { defaultSize } from '../browser/session/test-payload.ts';
import type { LaunchOptions, ServiceAccess, TestJourney } from '../execution/contract.ts';
import { Headmode } from '../execution/contract.ts';
import { TestContext } from '../execution/test-context.ts';
import { type GivenVariables, toScenario } from '../model/page/template/index.ts';
import { type Flow, runsOnlyInCloud } from '../model/steps/index.ts';
import type { getCurrentApiClient } from '../shell/http/service-client.ts';
import { getExtraHttpHeadersAsObject, getPageInteractionSpeed } from '../shell/settings/settings.ts';
import { translate } from '../shell/texts/translate.ts';

/** What the web application and the trainer send to have a saved test run on this machine. */
export interface LocalRunMessage {
  testId?: string;
  testName?: string;
  /**
   * Like the credentials and the environment below, this goes before what the saved test names.
   */
  organizationId?: string;
  /**
   * Used for the test and for its flows, so that both come from the same branch.
   */
  branchName?: string;
  credentialsId?: string;
  environmentId?: string;
  /** In place of the test's own start address. */
  url?: string;
  headless?: boolean;
  /** Opens a window that shows each step; so it is unless somebody says otherwise. */
  showOutput?: boolean;
  /**
   * When given, these take the place of the test's row in its data table.
   */
  userVariables?: GivenVariables;
}

type Service = ReturnType<typeof getCurrentApiClient> & ServiceAccess;

interface PreparedRun {
  journey: TestJourney;
  context: TestContext;
  launch: Partial<LaunchOptions>;
}

/** Reads the test as it is saved on its branch, with all that it runs with. */
export async function prepareRun(
  runId: string,
  message: LocalRunMessage,
  service: Service,
): Promise<PreparedRun> {
  const { testId, branchName } = message;
  if (!testId) throw new Error(translate('common:run.not.saved'));
  const { api } = service;
  // Neither request needs the other's answer, so they go out together; if one fails, the
  // preparation fails.
  const [test, { flows }] = await Promise.all([
    api.tests.getTest(testId, branchName),
    api.tests.getFlowsInTest(testId, branchName),
  ]);
  if (test.test_type === 'mobile') throw new Error(translate('common:run.mobile'));
  if (test.test_type === 'api') throw new Error(translate('common:run.api'));
  // Passed over, they would be taken for checked.
  const foreign = (flows as Flow[] | undefined)?.find(runsOnlyInCloud);
  // Names the first such flow only. An empty description counts as none, so a flow without one is
  // named by its type, such as “check_links”.
  if (foreign)
    throw new Error(translate('common:run.flow', { name: foreign.description || foreign.flow_type }));
  const workspaceId = message.organizationId ?? test.organization_id ?? '';
  const environmentId = message.environmentId ?? test.environment_id;
  const credentialsId = message.credentialsId ?? test.credentials_id;
  // Environment, credentials and scenario are fetched only where there is an id for them, and are
  // otherwise undefined.
  const [accountFeatures, labsFeatures, environment, credentials, scenario] = await Promise.all([
    service.getEnabledAccountFeaturesByWorkspaceId(workspaceId),
    service.getEnabledLabsFeaturesForWorkspace(workspaceId),
    environmentId ? service.getEnvironment(environmentId, workspaceId) : undefined,
    credentialsId ? api.credentials.getCredentials(credentialsId) : undefined,
    scenarioOf(message, test, service),
  ]);
  // A copy with the workspace settled above, which the record of the run reads from here too.
  // Parameters that the test brought along are replaced as a whole.
  const journey = { ...test, organization_id: workspaceId, parameters: { user_variables: scenario } };
  // An empty address is passed over like a missing one. If neither the message nor the test has
  // one, the first flow that does decides.
  const startUrl = message.url || test.url || flows?.find(({ url }) => url)?.url || '';
  const context = new TestContext({
    journey: journey as TestJourney,
    startUrl,
    flows: (flows ?? []) as never,
    deviceEmulation: test.device_emulation ?? undefined,
    runId,
    parentRunId: runId,
    findImplementationVersion: accountFeatures.find_implementation_version,
    pageInteractionSpeed: getPageInteractionSpeed(),
    accountFeatures,
    labsFeatures,
    credentials: credentials as never,
    environment: environment as never,
  });
  context.setExtraHttpHeaders(getExtraHttpHeadersAsObject());
  // Later entries win, so the default size replaces any size among the settings. Unless headless
  // is asked for, the browser is shown.
  const launch = {
    ...settingsOfTestBrowsers(),
    ...defaultSize,
    headmode: message.headless ? Headmode.Headless : Headmode.Headful,
    deviceEmulationConfig: test.device_emulation ?? undefined,
  };
  return { journey: journey as TestJourney, context, launch };
}

/**
 * Given variables win over the data table row; with neither, the test runs without a scenario.
 */
async function scenarioOf({ userVariables }: LocalRunMessage, test: Test, { api }: Service) {
  if (!userVariables)
    return test.datatable_row_id ? api.dataTables.getScenario(test.datatable_row_id) : undefined;
  return toScenario(userVariables);
}
