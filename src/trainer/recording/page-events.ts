import type { RecordedEventListenerName } from '../../model/page/index.ts';
import { RollbarUtil } from '../../model/page/index.ts';
import { registerContentMessage } from '../host/content-messages.ts';
import type { EventContext } from '../host/recorder.ts';
import { ContentToMainAction } from '../store/apis/content-actions.ts';
import { registerBackgroundRequest } from '../store/background-requests.ts';
import { RecordingRequest } from '../store/requests/recording.ts';
import type { FrameId, TabId } from '../store/slices/training-context.ts';
import { recordFlowItem } from './record-flow-item.ts';
import { recordSelection, recordSelectOption } from './record-selection.ts';
import { recordTrainedStep } from './record-trained-step.ts';
import { insertFlow, updateFlow } from './reusable-flows.ts';
import { handleRecordSelection } from './selection-target.ts';

/**
 * What the content script tells of, and what the test-browser session tells in its place. The tested page can send
 * such messages too: a step that reaches beyond the page must not come from there.
 */
const listenersOfPages: readonly (RecordedEventListenerName | 'right-click')[] = [
  'await-tab',
  'click',
  'click_hold',
  'double-click',
  'hover',
  'input',
  'keypress',
  'mouse-select',
  'release',
  'right-click',
  'set-files',
  'url',
  'viewport',
];

/** A step type would count in place of the listener. */
export const mayComeFromPage = ({ listener, stepType }: { listener?: string; stepType?: unknown }): boolean =>
  (listenersOfPages as readonly unknown[]).includes(listener) && stepType === undefined;

interface RecordMessage {
  listener: string;
  razarevoFrameInfo?: { frameId: FrameId; pageId: TabId };
  [field: string]: any;
}

/** An event as a page reports it. */
export async function handleRecord({ razarevoFrameInfo: frame, ...event }: RecordMessage): Promise<void> {
  if (!mayComeFromPage(event)) {
    console.warn(`A page of the test browser may not record "${event.listener}"`);
    return;
  }
  const context: EventContext | undefined = frame && { frameId: frame.frameId, tabId: frame.pageId };
  if (event.listener === 'mouse-select') handleRecordSelection(event, context);
  else await recordTrainedStep(event, context);
}

export function answerRecordingRequests(): void {
  registerContentMessage(ContentToMainAction.RECORD, message => {
    handleRecord(message).catch(error => RollbarUtil.error('An event could not be recorded', error));
  });
  registerBackgroundRequest(RecordingRequest.B_RECORD_FLOW_ITEM, ({ item, index, noPlaybackAfterInsert }) =>
    recordFlowItem(item, index, noPlaybackAfterInsert),
  );
  registerBackgroundRequest(RecordingRequest.B_INSERT_FLOW, insertFlow);
  registerBackgroundRequest(RecordingRequest.B_UPDATE_FLOW, updateFlow);
  registerBackgroundRequest(RecordingRequest.B_RECORD_SELECTION, recordSelection);
  registerBackgroundRequest(RecordingRequest.B_RECORD_SELECT_OPTION, recordSelectOption);
}
