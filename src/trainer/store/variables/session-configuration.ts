/*
 * Turns what the user selected into the next state of a training session, and tells what differs
 * between two configurations or two sets of inputs. Records at hand, such as applications and the
 * scenario, are put in at once; credentials and environments are only asked for through a
 * callback. The session passed in is left as it is, so a caller can compare before and after.
 */
import type { Application, DataTable, Deployment, Scenario } from '../../../api/models/index.ts';
import { CREDENTIALS_PLACEHOLDER } from '../../../model/page/template/index.ts';
import type { TrainingSession } from '../slices/training.ts';

/** What a session trains with. */
export interface SessionConfiguration {
  applicationId?: string | undefined;
  credentialsId?: string | undefined;
  dataTableId?: string | undefined;
  scenarioId?: string | undefined;
  environmentId?: string | undefined;
  url?: string | undefined;
}

/** While the user chooses. */
export interface SessionConfigurationSelection extends SessionConfiguration {
  dataTable?: DataTable | undefined;
  scenario?: Scenario | undefined;
}

interface Named {
  id?: string | null | undefined;
  name?: string | null | undefined;
}

/** What the service has to choose from, by id. Credentials come without their secrets. */
export interface SessionConfigurationOptions {
  applications: Record<string, Application>;
  credentials: Record<string, Named>;
  deployments: Record<string, Deployment>;
  environments: Record<string, Named>;
  suggestedApplicationIds: readonly string[];
  suggestedCredentialsIds: readonly string[];
  suggestedEnvironmentIds: readonly string[];
}

/**
 * A session may carry no options or only some of them; each gap becomes an empty record or list,
 * so that lookups by id need no checks.
 */
export const readConfigurationOptions = ({
  sessionConfigurationOptions: given = {},
}: TrainingSession): SessionConfigurationOptions => ({
  applications: given.applications ?? {},
  credentials: given.credentials ?? {},
  deployments: given.deployments ?? {},
  environments: given.environments ?? {},
  suggestedApplicationIds: given.suggestedApplicationIds ?? [],
  suggestedCredentialsIds: given.suggestedCredentialsIds ?? [],
  suggestedEnvironmentIds: given.suggestedEnvironmentIds ?? [],
});

/** Taken away. A save leaves the test what it says nothing of. */
const NONE = '';

/** The session as the selection wants it, but for records that have to be fetched. */
export function applySessionConfiguration(
  selection: SessionConfigurationSelection,
  session: TrainingSession,
  fetchRecords: (credentialsId: string | undefined, environmentId: string | undefined) => void,
  onVariablesChanged: () => void,
): TrainingSession {
  const { applicationId, credentialsId, dataTableId, scenarioId, scenario, environmentId, url } = selection;
  // A shallow copy: a journey is copied again before it changes, and all comparisons below read
  // the session as it came in.
  const next = { ...session };

  // An id that is not among the options leaves the application as it is.
  if (applicationId && applicationId !== session.application.id) {
    next.application = readConfigurationOptions(session).applications[applicationId] ?? session.application;
  }
  // An empty id counts as none, so a session without credentials and a selection of '' are the
  // same login.
  const isOtherLogin = (credentialsId || undefined) !== session.credentials?.id;
  if (isOtherLogin && !credentialsId) {
    // Cloned, so that changes to this session's credentials cannot reach the shared placeholder.
    next.credentials = structuredClone(CREDENTIALS_PLACEHOLDER);
    next.journey = { ...next.journey, credentials_id: NONE };
    onVariablesChanged();
  }
  // The scenario record decides here, not scenarioId. Without one on either side both ids are
  // undefined and nothing changes; when one is taken away, the parameters lose it and the row id
  // becomes an empty text.
  if (scenario?.id !== session.journey.parameters?.user_variables?.id) {
    const parameters = { user_variables: scenario };
    // Built on next.journey, which keeps the credentials_id that the step above may have cleared.
    next.journey = { ...next.journey, parameters, datatable_row_id: scenario?.id ?? NONE };
    onVariablesChanged();
  }
  if ((url ?? '') !== (session.url ?? '')) {
    next.url = url ?? '';
    onVariablesChanged();
  }
  const neededCredentials = (isOtherLogin && credentialsId) || undefined;
  const neededEnvironment = (environmentId !== session.environment.id && environmentId) || undefined;
  // Only ids that are set and differ are asked for, and the other argument is undefined. Until the
  // records arrive, the session returned here still holds its present credentials or environment.
  if (neededCredentials || neededEnvironment) fetchRecords(neededCredentials, neededEnvironment);

  // The choice is noted whole, even while its records are still being fetched.
  next.sessionConfiguration = {
    applicationId,
    credentialsId,
    dataTableId,
    scenarioId,
    environmentId,
    url: url || '',
  };
  return next;
}

export function getSessionConfigurationChanges(
  before: SessionConfiguration = {},
  after: SessionConfiguration = {},
) {
  // Compared strictly, so a field that goes from undefined to an empty text counts as changed.
  const differs = (field: keyof SessionConfiguration) => before[field] !== after[field];
  return {
    applicationChanged: differs('applicationId'),
    credentialsChanged: differs('credentialsId'),
    dataTableChanged: differs('dataTableId'),
    scenarioChanged: differs('scenarioId'),
    environmentChanged: differs('environmentId'),
    urlChanged: differs('url'),
  };
}

/** How many inputs of the test came, went or got another default. */
export function summarizeDataDrivenVariableChanges(before: TrainingSession, after: TrainingSession) {
  const defaultsOf = ({ journey }: TrainingSession) => {
    const inputs = journey.variables?.inputs ?? [];
    // A missing default equals an empty one, and of two inputs with the same name the last counts.
    return new Map(inputs.map(({ name, default_value }) => [name, default_value ?? '']));
  };
  const earlier = defaultsOf(before);
  const later = defaultsOf(after);
  const namesOnlyIn = (all: typeof later, others: typeof later) =>
    [...all.keys()].filter(name => !others.has(name));
  // From a=1, b=2 to b=3, c=4 this gives one added, one removed and one updated. An input with a
  // new name counts as one removed and one added.
  return {
    added: namesOnlyIn(later, earlier).length,
    removed: namesOnlyIn(earlier, later).length,
    updated: [...later].filter(([name, value]) => earlier.has(name) && earlier.get(name) !== value).length,
    testId: before.journey.id,
  };
}
