import { type TrainingSessionMessage, VornAppAction } from '../channels/web-application.ts';
import { type SessionKind, surroundings } from '../surroundings.ts';
import { EventChannelMessageType, TrainingSessionMessageType, vornEventEmitter } from '../training-events.ts';
import { tellOfMissingPart } from './missing-parts.ts';
import { onWebApp } from './web-app-channels.ts';

/** Starts training a test; settles when the session runs, or did not come to be. */
export async function startTrainingSession(
  kind: SessionKind,
  message: TrainingSessionMessage,
): Promise<void> {
  const { testBrowser, mobile } = surroundings();
  const isMobile = message.testType === 'mobile';
  const trainer = isMobile ? mobile : testBrowser;
  if (trainer) {
    await trainer.startSession(kind, message);
    return;
  }
  vornEventEmitter.output.emit(EventChannelMessageType.coreAction, {
    type: TrainingSessionMessageType.error,
  });
  tellOfMissingPart(isMobile ? 'mobileTests' : 'browserTests');
}

/** With what an earlier session was started with. */
export async function startSessionAgain(
  { payload, sessionType }: { payload: unknown; sessionType: SessionKind },
  flag = false,
): Promise<void> {
  const { testBrowser, mobile } = surroundings();
  const isEdit = sessionType === 'edit';
  if (mobile?.isMobileTestLocalTrainingPayload(payload)) {
    await (isEdit
      ? mobile.editMobileTestLocal(payload, flag)
      : mobile.startLocalTrainingNewMobileTest(payload, flag));
  } else if (mobile?.isMobileTestCloudTrainingPayload(payload)) {
    await (isEdit ? mobile.editMobileTestCloud(payload) : mobile.startCloudTrainingNewMobileTest(payload));
  } else {
    await (isEdit ? testBrowser?.editBrowserTest(payload) : testBrowser?.createBrowserTest(payload));
  }
}

export function answerTrainingRequests(): void {
  onWebApp(VornAppAction.START_TRAINING_SESSION, message => startTrainingSession('new', message));
  onWebApp(VornAppAction.EDIT_TRAINING_SESSION, message => startTrainingSession('edit', message));
}
