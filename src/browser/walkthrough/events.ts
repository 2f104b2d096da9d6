import { CloseSecondaryWindowMessageEnum } from '../../shell/channels/local-pages.ts';
import { desktop } from '../../shell/desktop.ts';
import { onLocalPage } from '../../shell/handlers/local-page-channels.ts';
import {
  type ReducerUpdateMessage,
  ReducerUpdateMessageType,
  TRAINER_REDUCER_UPDATE_EVENT,
} from '../../trainer/store/apis/reducer-updates.ts';
import { CoreTrainerApis } from '../../trainer/store/apis/standalone-app-apis.ts';
import { getState } from '../../trainer/store/store.ts';
import { WalkthroughMessage } from '../../trainer/store/walkthrough-messages.ts';

let startAgain: (() => Promise<unknown>) | undefined;
/** The last start of a session that was to lead somebody through it. */
export function setTourAgain(start: () => Promise<unknown>): void {
  startAgain = start;
}

/** What happens elsewhere in the application, and a guided tour has to hear of. Once, when the application starts. */
export function raiseWalkthroughEvents(): void {
  const { channels } = desktop();
  // A save says so; pages do not speak here.
  CoreTrainerApis.runtime.onMessage.addListener((message: { action?: string } | undefined) => {
    const { TEARDOWN_WALKTHROUGH } = WalkthroughMessage;
    if (message?.action === TEARDOWN_WALKTHROUGH) channels.emit(TEARDOWN_WALKTHROUGH);
  });
  CoreTrainerApis.trainerEventChannel.addEventListener(
    TRAINER_REDUCER_UPDATE_EVENT,
    ({ updateType, updateValue }: ReducerUpdateMessage['body']) => {
      if (updateType !== ReducerUpdateMessageType.replayRunningState) return;
      if (!getState().walkthrough.isInProgress) return;
      channels.emit(WalkthroughMessage.WALKTHROUGH_REPLAY_UPDATE, { isReplaying: updateValue });
    },
  );
  onLocalPage(WalkthroughMessage.RESTART_WALKTHROUGH, () => {
    channels.emit(CloseSecondaryWindowMessageEnum.CLOSE_WALKTHROUGH_FAILED_MESSAGE);
    return startAgain?.();
  });
}
