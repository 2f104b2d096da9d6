import { isAutoLoginFlow, isStepWithReusableFlow } from '../../../model/steps/index.ts';
import type { GetState } from '../../store/action.ts';
import { START_LISTENERS } from '../../store/apis/content-actions.ts';
import { getPresentRecordingState } from '../../store/selectors.ts';
import type { TrainerStore } from '../../store/store.ts';
import type { RecordTrainedStep } from '../recorder.ts';
import type { TrainingContext } from '../training-context.ts';
import { handleDownloadComplete, handleDownloadCompleteForReplay } from './completed-downloads.ts';
import { DownloadEventHandler } from './download-event-handler.ts';
import { SecondaryTabEventHandler, TabEventHandler } from './tab-event-handler.ts';
import { WebNavigationEventHandler } from './web-navigation-event-handler.ts';

interface Handlers {
  navigation: WebNavigationEventHandler;
  /** Makes steps of downloads. */
  training: DownloadEventHandler;
  /** Tells a replay of them. */
  replay: DownloadEventHandler;
}

let handlers: Handlers | undefined;

/** Once, when the main process starts; the groups below switch them on and off. `record` tells of its own failures. */
export function createBackgroundListeners(record: RecordTrainedStep): void {
  handlers = {
    navigation: new WebNavigationEventHandler(record),
    training: new DownloadEventHandler(handleDownloadComplete(record)),
    replay: new DownloadEventHandler(handleDownloadCompleteForReplay),
  };
}

/** While a session is trained. */
export function activateBackgroundListeners(): void {
  deactivateBackgroundListeners();
  handlers?.navigation.register();
  handlers?.training.register();
}
export function deactivateBackgroundListeners(): void {
  handlers?.navigation.unregister();
  handlers?.training.unregister();
}

/** Off while the files of an upload step are fetched: those downloads are no steps. */
export const activateBackgroundDownloadListenerForUpload = (): void => handlers?.training.register();
export const deactivateBackgroundDownloadListenerForUpload = (): void => handlers?.training.unregister();

export const activateBackgroundDownloadListenerForReplay = (): void => handlers?.replay.register();
export const deactivateBackgroundDownloadListenerForReplay = (): void => handlers?.replay.unregister();

/** For the life of the process. */
export function activatePersistentBackgroundListeners(context: TrainingContext, store: TrainerStore): void {
  new TabEventHandler(context, store.getState);
  new SecondaryTabEventHandler(context);
}

/** Every frame of the current tab starts to record. */
export async function activateContentListeners(context: TrainingContext, getState: GetState): Promise<void> {
  const { flowSteps, startingURL } = getPresentRecordingState(getState());
  const first = flowSteps.steps[0];
  await context.sendMessageToAllFramesOfCurrentTab({
    action: START_LISTENERS,
    init_flow: !first || (isStepWithReusableFlow(first) && isAutoLoginFlow(first.flow)),
    startingURL,
  });
}
