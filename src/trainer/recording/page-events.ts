import type { RecordedEventListenerName } from '../../model/page/index.ts';
import { literalAddress, literalText } from '../../model/page/template/index.ts';
import type { FlowItem } from '../../model/steps/index.ts';
import { registerContentMessage } from '../host/content-messages.ts';
import type { EventContext } from '../host/recorder.ts';
import { ContentToMainAction } from '../store/apis/content-actions.ts';
import { answer } from '../store/background-requests.ts';
import * as asked from '../store/requests/recording.ts';
import type { FrameId, TabId } from '../store/slices/training-context.ts';
import { tellWhenRecordingFails } from './failed-recording.ts';
import { passOpeningSteps } from './opening-steps.ts';
import { placeFlowItem } from './record-flow-item.ts';
import { placeNewStep, placeSelectedOption, placeSelection } from './record-selection.ts';
import { recordTrainedStep } from './record-trained-step.ts';
import { insertFlow, placeFlow } from './reusable-flows.ts';
import { handleRecordSelection, type PickMessage, takeInsertedVariable } from './selection-target.ts';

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
  'wait',
];

/** A step type would count in place of the listener. */
export const mayComeFromPage = (item: FlowItem): boolean =>
  item.stepType === undefined &&
  ((listenersOfPages as readonly unknown[]).includes(item.listener) || isReturn(item));

/** The browser's Back and Forward, and no other navigation: those lead anywhere. */
const isReturn = ({ listener, type, navigationType }: FlowItem): boolean =>
  listener === 'navigation' && navigationType === undefined && (type === 'back' || type === 'forward');

/** What a page reports: the item that may become a step, and the frame where it happened. */
interface RecordedMessage extends FlowItem {
  listener: string;
  razarevoFrameInfo?: { frameId: FrameId; pageId: TabId };
}

/** An event as a page reports it. */
export async function handleRecord({ razarevoFrameInfo: frame, ...event }: RecordedMessage): Promise<void> {
  if (!mayComeFromPage(event)) {
    console.warn(`A page of the test browser may not record "${event.listener}"`);
    return;
  }
  const context: EventContext | undefined = frame && { frameId: frame.frameId, tabId: frame.pageId };
  if (event.listener === 'mouse-select') handleRecordSelection(event as PickMessage, context);
  else await recordTrainedStep(event, context);
}

const textFields = ['inputValue', 'selectedText', 'expectedText', 'expectedValue'] as const;

/** What a page says is text, and only the trainer itself puts variables into its fields. */
function asTextOfPage({ variable, ...event }: RecordedMessage): RecordedMessage {
  const inserted = takeInsertedVariable(variable);
  if (typeof event.url === 'string') event.url = literalAddress(event.url);
  for (const name of textFields) {
    const text = event[name];
    if (typeof text === 'string') event[name] = literalText(text);
  }
  return { ...event, ...(inserted && { variable: inserted }) };
}

export function answerRecordingRequests(): void {
  registerContentMessage(ContentToMainAction.RECORD, (message: RecordedMessage) => {
    tellWhenRecordingFails(handleRecord(asTextOfPage(message)));
  });
  answer(asked.recordFlowItem, ({ item, index, noPlaybackAfterInsert }) => dispatch => {
    if (!index) dispatch(passOpeningSteps(false));
    dispatch(placeFlowItem(item, index, noPlaybackAfterInsert));
  });
  answer(asked.recordNewStep, placeNewStep);
  answer(asked.recordFlow, insertFlow);
  answer(asked.updateFlow, placeFlow);
  answer(asked.recordSelection, placeSelection);
  answer(asked.recordSelectOption, placeSelectedOption);
}
