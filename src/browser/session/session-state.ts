import { isMissing } from '../../api/client/failure-status.ts';
import type { DeviceEmulation } from '../../api/models/index.ts';
import type { TestCredentials, TestJourney } from '../../execution/contract.ts';
import { RollbarUtil, uuidV4 } from '../../model/page/index.ts';
import { createLoadingAnimation, destroyLoadingAnimation } from '../../shell/main/loading-window.ts';
import { getMainLoadingAnimationWindow } from '../../shell/main/state.ts';
import { translate } from '../../shell/texts/translate.ts';
import { trainerPorts } from '../../trainer/host/ports.ts';
import { loadTrainingSession } from '../../trainer/save/branches.ts';
import { createNewTrainingSession } from '../../trainer/session/new-session.ts';
import { setReplayResponse } from '../../trainer/store/slices/replay.ts';
import {
  getTrainingSessionInitialState,
  type TrainedJourney,
  type TrainingSession,
} from '../../trainer/store/slices/training.ts';
import { dispatch } from '../../trainer/store/store.ts';
import { buildNewTestJourneyRecord, buildNewTestRecord, givenParametersOf } from './new-test-records.ts';
import { type TrainingSessionPayload, TrainingSessionType } from './test-payload.ts';
import { keepUntilSaved, takeUp } from './unsaved-session.ts';

/** What the test browser has to know of a session. */
export interface SessionParts {
  journey: TestJourney;
  credentials?: TestCredentials | undefined;
  deviceEmulation?: DeviceEmulation | undefined;
  /** The address that the session starts at. */
  url: string;
}

/** From then on people are told what they wait for. */
const slowServiceMs = 4000;

/** Gets what the session is about from the service and sets the trainer up with it. */
export async function setUpTrainingState(...about: Parameters<typeof askService>): Promise<SessionParts> {
  const isLoadingShown = getMainLoadingAnimationWindow() !== undefined;
  const tell = () => void createLoadingAnimation(translate('trainer:trainer.service.slow'));
  const timer = setTimeout(tell, slowServiceMs);
  try {
    return await askService(...about);
  } finally {
    clearTimeout(timer);
    if (!isLoadingShown) destroyLoadingAnimation();
  }
}

async function askService(
  payload: TrainingSessionPayload,
  sessionType: TrainingSessionType,
  /** What the session has beside what every session has. */
  more: Partial<TrainingSession> = {},
): Promise<SessionParts> {
  const isEdit = sessionType === TrainingSessionType.edit;
  const { unsaved } = payload;
  const missing: MissingPart[] = [];
  const described = await describeSession(payload, isEdit, missing);
  const { editInApp } = described;
  const session = { ...described, ...unsaved?.session, editInApp, ...more };
  if (unsaved) session.journey = unsaved.session.journey;
  else if (isEdit) await loadStoredTest(session, payload, missing);
  else session.journey = buildNewTestRecord(payload, []);
  await createNewTrainingSession({
    trainingSession: session,
    journeyName: session.journey.name ?? '',
    journeyDescription: String(session.journey.description ?? ''),
  });
  if (unsaved) takeUp(unsaved);
  keepUntilSaved(payload, sessionType);
  if (missing.length) {
    const message = missing.map(part => translate(`trainer:session.without.${part}`)).join(' ');
    dispatch(setReplayResponse({ level: 'warning', message }));
  }
  const stored = { ...session.journey, organization_id: payload.workspaceId };
  const storedEmulation = session.journey.device_emulation as DeviceEmulation | undefined;
  return {
    journey: isEdit ? stored : buildNewTestJourneyRecord(payload),
    credentials: session.credentials,
    deviceEmulation: payload.deviceEmulation ?? storedEmulation,
    url: session.url ?? '',
  };
}

/** What a test names and the service does not have any more. Only a run needs it: others are chosen in the trainer. */
type MissingPart = 'credentials' | 'environment' | 'row';

async function unlessGone<Part>(
  part: MissingPart,
  reading: Promise<Part>,
  missing: MissingPart[],
): Promise<Part | undefined> {
  try {
    return await reading;
  } catch (error) {
    if (!isMissing(error)) throw error;
    missing.push(part);
    return undefined;
  }
}

async function describeSession(
  payload: TrainingSessionPayload,
  isEdit: boolean,
  missing: MissingPart[],
): Promise<TrainingSession> {
  const { workspaceId, environmentId, credentialsId, branchName, quickEditMode } = payload;
  const api = await trainerPorts().service.api();
  const [account, environment, credentials] = await Promise.all([
    // The session can do without what the account pays for; it only offers less.
    api.workspaces.getAccountByWorkspaceId(workspaceId).catch(() => undefined),
    environmentId
      ? unlessGone('environment', api.environments.getEnvironment(environmentId, workspaceId), missing)
      : undefined,
    credentialsId
      ? unlessGone('credentials', api.credentials.getCredentials(credentialsId), missing)
      : undefined,
  ]);
  return {
    ...getTrainingSessionInitialState(),
    id: uuidV4(),
    type: payload.testType ?? 'browser',
    action: isEdit ? 'edit' : 'train',
    accountId: account?.id ?? '',
    organizationId: workspaceId,
    cloudSafeOrganizationId: workspaceId,
    branch: { name: branchName },
    environment: (environment as TrainingSession['environment'] | undefined) ?? {},
    ...(credentials && { credentials, credentials_id: credentialsId }),
    url: payload.url,
    width: payload.width,
    height: payload.height,
    deviceEmulation: payload.deviceEmulation,
    trainFromApp: true,
    // Without a test browser the steps are edited and not run.
    ...(quickEditMode && { editInApp: true, appTab: { id: 'initial' } }),
  };
}

async function loadStoredTest(
  session: TrainingSession,
  payload: TrainingSessionPayload,
  missing: MissingPart[],
): Promise<void> {
  const { testId, branchName } = payload;
  const parameters = givenParametersOf(payload);
  if (!testId) throw new Error('It is not said which test to edit.');
  session.journey = {
    ...session.journey,
    id: testId,
    ...(parameters && { parameters }),
  };
  let failure: unknown;
  const remember = (_dispatch: unknown, problem?: unknown) => {
    failure = problem;
  };
  await dispatch(loadTrainingSession(session, branchName, () => {}, remember));
  if (failure) throw failure;
  if (!parameters) session.journey.parameters = await storedParametersOf(session, missing);
  session.url ||= startAddressOf(session);
}

/** A test that is opened without values takes those of its own row of a data table. */
async function storedParametersOf(
  { journey }: TrainingSession,
  missing: MissingPart[],
): Promise<TrainedJourney['parameters']> {
  if (!journey.datatable_row_id) return undefined;
  const { dataTables } = await trainerPorts().service.api();
  try {
    const row = await unlessGone('row', dataTables.getScenario(journey.datatable_row_id), missing);
    return row && { user_variables: row };
  } catch (error) {
    RollbarUtil.error('The data table row of a test could not be fetched', error);
    return undefined;
  }
}

/** A test that is opened without an address starts where its flows were recorded. */
const startAddressOf = ({ journey }: TrainingSession): string =>
  journey.journeyFlows.find(({ url }) => url)?.url ?? '';
