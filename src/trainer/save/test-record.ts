import type { FlowConfiguration, IterationConfiguration, Test } from '../../api/models/index.ts';
import { isHeldBy } from '../../api/models/own-write.ts';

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
  /** What the session knows of the stored test: others may have made something else of it since. */
  known?: Partial<Test> | undefined;
  /** The list of flows is written, also where the user has not changed it. */
  sendsFlowList?: boolean;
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

/** A test without it has an empty list, an empty text or nothing at all. */
const orNothing = (value: unknown): unknown =>
  value === '' || (typeof value === 'object' && value && !Object.keys(value).length) ? undefined : value;

const hasChanged = (known: unknown, value: unknown): boolean =>
  !isHeldBy({ value: orNothing(known) }, { value: orNothing(value) });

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
  const own: Record<string, unknown> = {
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
  };
  // What is said of a flow counts by its position.
  const list: Record<string, unknown> = {
    flows: parts.flows.map(flow => (flow.reusable ? flow.invariant_id : flow.id) ?? ''),
    iterations: parts.iterations,
    flow_configuration: parts.flowConfiguration,
  };
  const known = new Map<string, unknown>(Object.entries((test.id && parts.known) || {}));
  const isChanged = ([name, value]: [string, unknown]) => !known.size || hasChanged(known.get(name), value);
  return {
    ...identity,
    ...Object.fromEntries(Object.entries(own).filter(isChanged)),
    ...((parts.sendsFlowList || Object.entries(list).some(isChanged)) && list),
    organization_id: parts.workspaceId,
  } as Partial<Test>;
}
