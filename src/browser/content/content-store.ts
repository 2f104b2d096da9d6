import { ContentToMainAction } from '../../trainer/store/apis/content-actions.ts';
import type { ListeningState } from '../../trainer/store/apis/listening.ts';
import type { WalkthroughState } from '../../trainer/store/slices/walkthrough.ts';
import { sendToMain } from './send-to-main.ts';

interface ContentState extends ListeningState {
  activeRecording: boolean;
  replay: { running: boolean };
  hover: { hoverXpathToIndex: Readonly<Record<string, number>> };
  walkthrough: Pick<WalkthroughState, 'activeContext' | 'isInProgress' | 'isReplaying' | 'isTransitioning'>;
}

/**
 * The few fields of the main store that a frame has to know, in the places where the main store has them. What the
 * frame dispatches changes the main store; the mirror hears of it like every other frame.
 */
export class ContentStore {
  private readonly state: ContentState = {
    activeRecording: true,
    recordingState: { present: { activeRecording: true } },
    replay: { running: false },
    training: { configuration: { captureHovers: false } },
    hover: { hoverXpathToIndex: {} },
    mainUI: { isOnRootPath: true },
    walkthrough: { isInProgress: false },
  };

  getState = (): ContentState => this.state;

  dispatch = (action: { type: string; [field: string]: unknown }): void =>
    sendToMain({ action: ContentToMainAction.DISPATCH_ACTION, dispatchAction: action });

  setRecordingState(active: boolean): void {
    this.state.activeRecording = active;
    this.state.recordingState.present.activeRecording = active;
  }
  setReplayState(running: boolean): void {
    this.state.replay.running = running;
  }
  setCaptureHoversState(capture: boolean): void {
    this.state.training.configuration.captureHovers = capture;
  }
  setHoverXpathToIndexState(hoverXpathToIndex: Record<string, number>): void {
    this.state.hover.hoverXpathToIndex = hoverXpathToIndex;
  }
  setWalkthroughState({ activeContext, isInProgress, isReplaying, isTransitioning }: WalkthroughState): void {
    this.state.walkthrough = {
      isInProgress,
      ...(activeContext !== undefined && { activeContext }),
      ...(isReplaying !== undefined && { isReplaying }),
      ...(isTransitioning !== undefined && { isTransitioning }),
    };
  }
}
