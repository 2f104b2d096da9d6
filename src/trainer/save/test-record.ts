import type { FlowConfiguration, IterationConfiguration, Test } from '../../api/models/index.ts';

/** What the user has chosen for the session in place of the test's own. */
interface SessionSettings {
  applicationId?: string | null | undefined;
  credentialsId?: string | null | undefined;
  scenarioId?: string | null | undefined;
  deviceEmulation?: unknown;
  environmentId?: string | null | undefined;
  url?: string | null | undefined;
}

export interface TestParts {
  /** As the service gave it; new without an `id`. */
  test: Partial<Test>;
  flows: readonly { id?: string; invariant_id?: string; reusable?: boolean }[];
  /** By flow position, as the configuration. */
  iterations: Record<string, IterationConfiguration>;
  flowConfiguration: Record<string, FlowConfiguration>;
  settings: SessionSettings;
  name?: string | undefined;
  description?: string | undefined;
  intent?: string | undefined;
  workspaceId: string;
  variables?: Test['variables'];
  mobilePlatform?: string | undefined;
  mobileTrainingInfo?: object | undefined;
}

/** The test as the service keeps it. Of one that it has, only what the trainer changes is sent. */
export function buildJourneyObjectForApi(parts: TestParts): Partial<Test> {
  const { test, settings } = parts;
  const mobilePlatform = parts.mobilePlatform ?? test.mobile_platform;
  const deviceEmulation = settings.deviceEmulation ?? test.device_emulation;
  const { name, description } = parts;
  const identity = test.id
    ? {
        id: test.id,
        version: test.version,
        ...(name && name !== test.name && { name }),
        ...(description !== undefined && description !== (test.description ?? '') && { description }),
      }
    : {
        name,
        description,
        intent: parts.intent,
        labels: test.labels,
        tags: [{ name: 'training' }],
        datatables: test.datatables,
        mobile_platform: mobilePlatform,
      };
  return {
    ...identity,
    iterations: parts.iterations,
    flow_configuration: parts.flowConfiguration,
    application_id: settings.applicationId ?? test.application_id,
    credentials_id: settings.credentialsId ?? test.credentials_id,
    datatable_row_id: settings.scenarioId ?? test.datatable_row_id,
    device_emulation: deviceEmulation,
    device_emulations: deviceEmulation ? [deviceEmulation] : [],
    environment_id: settings.environmentId ?? test.environment_id,
    url: settings.url ?? test.url,
    variables: parts.variables,
    ...(mobilePlatform && {
      mobile_training_info: { ...test.mobile_training_info, ...parts.mobileTrainingInfo },
    }),
    organization_id: parts.workspaceId,
    flows: parts.flows.map(flow => (flow.reusable ? flow.invariant_id : flow.id) ?? ''),
  } as Partial<Test>;
}
