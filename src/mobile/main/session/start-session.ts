import { basename } from 'node:path';
import { isMissing } from '../../../api/client/failure-status.ts';
import type { MobileTrainingInfo } from '../../../api/models/index.ts';
import { createTestContext } from '../../../browser/control/launch.ts';
import { type SessionParts, setUpTrainingState } from '../../../browser/session/session-state.ts';
import {
  cleanUpFailedSessionStart,
  confirmDiscardOfActiveSession,
  endWithTrainer,
  endWithWindow,
  inTurn,
  tellOfSession,
} from '../../../browser/session/start-session.ts';
import { TrainingSessionType } from '../../../browser/session/test-payload.ts';
import { getTrainingWindow } from '../../../browser/session/training-window.ts';
import { setTourAgain } from '../../../browser/walkthrough/events.ts';
import { MobileWalkthroughExperience } from '../../../browser/walkthrough/mobile-walkthrough-experience.ts';
import type { MobileTestEnvironmentOptions } from '../../../execution/mobile/contract.ts';
import { createMobileTestEnvironment } from '../../../execution/mobile/environment.ts';
import { ToldError } from '../../../model/page/index.ts';
import { PrepareSessionStep } from '../../../model/steps/script/index.ts';
import type { TrainingSessionMessage } from '../../../shell/channels/web-application.ts';
import { getCurrentApiClient } from '../../../shell/http/service-client.ts';
import { getMobileSettings } from '../../../shell/settings/settings.ts';
import type { SessionKind } from '../../../shell/surroundings.ts';
import { translate } from '../../../shell/texts/translate.ts';
import { TrainingSessionMessageType } from '../../../shell/training-events.ts';
import { reasonOf, showErrorMessageBoxToUser } from '../../../shell/windows/dialogs.ts';
import { beginActiveTraining } from '../../../trainer/session/active-training.ts';
import type { StoreAction } from '../../../trainer/store/action.ts';
import { recordVornMobileStep, startNewDevice } from '../../../trainer/store/actions/mobile.ts';
import { answer } from '../../../trainer/store/background-requests.ts';
import { historyActions } from '../../../trainer/store/history.ts';
import { watchSession } from '../../../trainer/store/selectors.ts';
import type { TrainingSession } from '../../../trainer/store/slices/training.ts';
import { dispatch, getState } from '../../../trainer/store/store.ts';
import {
  setMobileDeviceConnectionState,
  setMobileDeviceTrainingInfo,
  setMobileInitializationInfo,
  setMobileTrainingInfo,
  updateMobileCloudTrainingSession,
} from '../../shared/actions.ts';
import { logConnection } from '../window/connection-log.ts';
import { createNewMobileTrainerWindow } from '../window/trainer-window.ts';
import { locateApp } from './app-file.ts';
import { getAutomationServerProxy, resolveAutomationServerHome } from './automation-server.ts';
import { createCloudMobileTrainingSession, readDeviceAddress } from './cloud-session.ts';
import { MissingDependencies, validateMobileDependenciesBeforeTraining } from './device-check.ts';
import { announceDevice, showDevice } from './device-state.ts';
import { runStepsOn } from './execution.ts';
import {
  type CloudTrainingPayload,
  isMobileTestCloudTrainingPayload,
  isMobileTestLocalTrainingPayload,
  type LocalTrainingPayload,
  type MobileTrainingPayload,
  readMobilePayload,
} from './payload.ts';
import { shutdownMobileTrainingSession } from './shutdown.ts';

/** Where the session's device comes from. */
interface DeviceSource {
  trainingInfo: MobileTrainingInfo;
  session: Partial<TrainingSession>;
  /** Nothing: the session was closed while the device started. */
  prepare(): Promise<MobileTestEnvironmentOptions | undefined>;
}

async function onThisMachine(payload: LocalTrainingPayload): Promise<DeviceSource> {
  const { localDevice: device, platform } = payload;
  await validateMobileDependenciesBeforeTraining(payload);
  const appFile = payload.appFile && (await locateApp(payload.appFile));
  if (payload.appFile && !appFile) throw new MissingDependencies('Nobody has said where the app is');
  return {
    trainingInfo: {
      device_name: device.name,
      device_os_version: device.platformVersion,
      is_cloud_training: false,
      app_file_name: appFile && basename(appFile),
    },
    session: {},
    async prepare() {
      dispatch(setMobileInitializationInfo('trainer.mobile.initialize.connecting.to.device', 20));
      dispatch(setMobileDeviceTrainingInfo({ avdName: device.avdName, name: device.name }));
      const serverHome = resolveAutomationServerHome(platform);
      return { platform, device, appFile, serverHome, logLevel: getMobileSettings().logLevel };
    },
  };
}

async function ofTheService(payload: CloudTrainingPayload): Promise<DeviceSource> {
  const { mobileAppFileId, mobileDeviceConfiguration: device, platform } = payload;
  const file = await getCurrentApiClient()
    .api.mobileAppFiles.getMobileAppFile(mobileAppFileId)
    .catch(error => {
      if (!isMissing(error)) throw error;
      throw new ToldError('The app file is not there any more', 'trainer:device.app.gone');
    });
  return {
    trainingInfo: {
      device_name: device.device_name,
      device_os_version: device.os_version,
      device_api_level: device.android_configuration?.api_level,
      screen_dimensions: device.screen_dimensions,
      is_cloud_training: true,
      is_real_device: device.device_type === 'physical',
      app_file_id: mobileAppFileId,
      app_file_name: file.name,
    },
    session: { mobileAppFile: file, mobileDeviceConfiguration: device },
    async prepare() {
      const { id = '', status } = await createCloudMobileTrainingSession(payload);
      if (status === 'terminated') return undefined;
      const serverUrl = await readDeviceAddress(id ?? '');
      return { platform, cloudSession: { serverUrl }, proxy: getAutomationServerProxy() };
    },
  };
}

/** The window comes at once, and shows how far the device is. */
async function begin(
  payload: MobileTrainingPayload,
  sessionType: TrainingSessionType,
  sourceOf: () => DeviceSource | Promise<DeviceSource>,
): Promise<void> {
  if (payload.guidedWalkthroughConfig) setTourAgain(() => begin(payload, sessionType, sourceOf));
  try {
    // Another start has to wait for the window alone: a device can take minutes.
    const opened = await inTurn(() => open(payload, sessionType, sourceOf));
    if (!opened) return;
    if (opened.source && !(await connect(opened.source, payload, opened.parts))) return;
    if (sessionType === TrainingSessionType.new && !payload.unsaved) await recordFirstStep();
    tellOfSession(TrainingSessionMessageType.started);
  } catch (error) {
    console.error('Mobile test training session startup error', error);
    await shutdownMobileTrainingSession();
    await cleanUpFailedSessionStart(error, error instanceof MissingDependencies);
    // Steps that were never saved are edited and saved without their device, too.
    if (payload.unsaved && !payload.quickEditMode)
      await begin({ ...payload, quickEditMode: true }, sessionType, sourceOf);
  }
}

/** Nothing: the person keeps the session that runs. */
async function open(
  payload: MobileTrainingPayload,
  sessionType: TrainingSessionType,
  sourceOf: () => DeviceSource | Promise<DeviceSource>,
): Promise<{ source: DeviceSource | undefined; parts: SessionParts } | undefined> {
  if (!(await confirmDiscardOfActiveSession(true))) return undefined;
  tellOfSession(TrainingSessionMessageType.initializing);
  // Who changes only the steps needs no device, and the test stays one of its own.
  const source = payload.quickEditMode ? undefined : await sourceOf();
  const session = source && { ...source.session, mobileTrainingInfo: source.trainingInfo };
  const parts = await setUpTrainingState(payload, sessionType, session);
  const trainingInfo =
    source?.trainingInfo ?? (parts.journey.mobile_training_info as MobileTrainingInfo) ?? {};
  dispatch(setMobileTrainingInfo(trainingInfo));
  announceDevice(payload.platform, trainingInfo);
  const { guidedWalkthroughConfig: guide } = payload;
  const tour = guide && new MobileWalkthroughExperience(guide);
  createNewMobileTrainerWindow(payload.quickEditMode, false, guide !== undefined);
  if (tour) {
    endWithTrainer(tour);
    void tour.initialize();
  }
  getTrainingWindow()?.on('closed', () => void endWithWindow());
  return { source, parts };
}

/** Sets the session up with its device anew; only while a session has one. */
let connectAgain: (() => Promise<boolean>) | undefined;

/** The device is gone, the steps are not. */
export const answerNewDevice = (): void =>
  answer(startNewDevice, () => async () => {
    const isOpen = watchSession(getState);
    await shutdownMobileTrainingSession();
    dispatch(updateMobileCloudTrainingSession(undefined, undefined, false));
    try {
      await connectAgain?.();
    } catch (error) {
      console.error('The device could not be started again', error);
      await shutdownMobileTrainingSession();
      if (!isOpen()) return;
      dispatch(setMobileDeviceConnectionState('lost'));
      showErrorMessageBoxToUser(translate('trainer:session.failed.title'), reasonOf(error));
    }
  });

/** False: the session was closed meanwhile, and what was begun for it has ended. */
async function connect(
  source: DeviceSource,
  payload: MobileTrainingPayload,
  parts: SessionParts,
): Promise<boolean> {
  const { environmentId } = payload;
  const { journey, credentials } = parts;
  connectAgain = () => connect(source, payload, parts);
  const isOpen = watchSession(getState);
  dispatch(setMobileDeviceConnectionState('connecting'));
  const options = await source.prepare();
  const environment =
    options && isOpen() ? await createMobileTestEnvironment({ ...options, log: logConnection }) : undefined;
  if (!environment || !isOpen()) {
    await shutdownMobileTrainingSession();
    return false;
  }
  const about = { startUrl: '', journey, credentials, environmentId };
  runStepsOn(environment, await createTestContext(about, getCurrentApiClient()));
  await showDevice(environment);
  await beginActiveTraining(undefined);
  return true;
}

/** The test begins with the app as it starts, whatever was done in it before. */
async function recordFirstStep(): Promise<void> {
  await dispatch(recordVornMobileStep(new PrepareSessionStep({})));
  // Nobody has done anything yet that could be taken back.
  dispatch(historyActions.clearHistory() as StoreAction);
}

const start =
  <Payload extends MobileTrainingPayload>(
    sessionType: TrainingSessionType,
    sourceOf: (payload: Payload) => DeviceSource | Promise<DeviceSource>,
  ) =>
  (payload: Payload, _flag = false): Promise<void> =>
    begin(payload, sessionType, () => sourceOf(payload));

export const startLocalTrainingNewMobileTest = start(TrainingSessionType.new, onThisMachine);
export const editMobileTestLocal = start(TrainingSessionType.edit, onThisMachine);
export const startCloudTrainingNewMobileTest = start(TrainingSessionType.new, ofTheService);
export const editMobileTestCloud = start(TrainingSessionType.edit, ofTheService);

/** What the web application or a link asks for. */
export async function startMobileSession(kind: SessionKind, message: TrainingSessionMessage): Promise<void> {
  const payload = readMobilePayload(kind, message);
  const isEdit = kind === 'edit';
  if (isMobileTestLocalTrainingPayload(payload)) {
    await (isEdit ? editMobileTestLocal : startLocalTrainingNewMobileTest)(payload);
  } else if (isMobileTestCloudTrainingPayload(payload)) {
    await (isEdit ? editMobileTestCloud : startCloudTrainingNewMobileTest)(payload);
  } else {
    console.error('It is not said on which device the test is to be trained');
    tellOfSession(TrainingSessionMessageType.error);
    showErrorMessageBoxToUser(translate('trainer:session.failed.title'), translate('trainer:device.unnamed'));
  }
}
