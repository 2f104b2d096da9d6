import { TrainerMessageToUiAction } from '../channels/web-application.ts';
import { getCurrentApiClient } from '../http/service-client.ts';
import { logRunnerLine } from '../logging/logging.ts';
import {
  EventChannelMessageType,
  type TrainingSessionEvent,
  TrainingSessionMessageType,
  vornEventEmitter,
} from '../training-events.ts';
import { getVornAppView } from './state.ts';
import { emitCustomEventToVornApp, getPathForSavedTest } from './web-app-messages.ts';

const messages: Partial<Record<TrainingSessionMessageType, TrainerMessageToUiAction>> = {
  [TrainingSessionMessageType.initializing]: TrainerMessageToUiAction.TRAINER_INITIALIZING_EVENT,
  [TrainingSessionMessageType.started]: TrainerMessageToUiAction.TRAINER_STARTED_EVENT,
  [TrainingSessionMessageType.closed]: TrainerMessageToUiAction.TRAINER_CLOSED_EVENT,
  [TrainingSessionMessageType.error]: TrainerMessageToUiAction.TRAINER_ERROR_EVENT,
  [TrainingSessionMessageType.canceled]: TrainerMessageToUiAction.TRAINER_CANCELED_EVENT,
};

/** The web application hears how a training session goes, and the log what a test run tells. */
export function followTrainingSessions(): void {
  const { output } = vornEventEmitter;
  output.on(EventChannelMessageType.outputLogLine, logRunnerLine);
  output.on(EventChannelMessageType.coreAction, event => {
    tellWebApplication(event).catch(error =>
      console.error(`The web application was not told of the training event [${event.type}]`, error),
    );
  });
}

async function tellWebApplication(event: TrainingSessionEvent): Promise<void> {
  const view = getVornAppView();
  // A session can end after the main window: then nobody is there to be told.
  if (!view) return;
  if (event.type !== TrainingSessionMessageType.saved) {
    const action = messages[event.type];
    if (action) emitCustomEventToVornApp(view, { action });
    return;
  }
  const { testId, branchName } = event.payload;
  const test = await getCurrentApiClient().getJourney(testId, branchName);
  emitCustomEventToVornApp(view, {
    action: TrainerMessageToUiAction.TRAINER_SAVE_REFRESH,
    organizationId: test.organization_id,
    journeyVariantId: testId,
    branchName,
  });
  emitCustomEventToVornApp(view, {
    action: TrainerMessageToUiAction.TRAINER_NAV_EVENT,
    pushPath: getPathForSavedTest(test as { organization_id: string; invariant_id: string }),
  });
}
