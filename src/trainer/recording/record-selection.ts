import { formatSymbol, stringify } from '../../model/page/index.ts';
import { type FlowItem, StepType } from '../../model/steps/index.ts';
import { EnterTextStep, ExtractType } from '../../model/steps/script/index.ts';
import type { EventContext } from '../host/recorder.ts';
import { trainingContext } from '../host/training-context.ts';
import { segmentEventPayload, type Thunk } from '../store/action.ts';
import { toAssertionItem } from '../store/actions/assertions.ts';
import { itemOfMobileStep, mobileFindOf } from '../store/actions/mobile.ts';
import { deactivateSelectionMessage } from '../store/apis/content-actions.ts';
import type { RecordedOption, RecordedSelection } from '../store/requests/recording.ts';
import { isMobileTrainingSession } from '../store/selectors.ts';
import { ROOT_FRAME } from '../store/slices/training-context.ts';
import { tellWhenRecordingFails } from './failed-recording.ts';
import { refuseUnreadableItem } from './record-flow-item.ts';
import { recordTrainedStep } from './record-trained-step.ts';
import { insertTextInContentPane } from './selection-target.ts';

const RECORD_CHOOSE_SELECT = 'RECORD_CHOOSE_SELECT';

/** What the user has decided about the picked element: an assertion to record, or something to type into it. */
export const placeSelection =
  (selection: RecordedSelection): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    await trainingContext.sendMessageToAllFramesOfActiveTabs(deactivateSelectionMessage());
    const { target } = selection;
    const { assertion, variable, text } = selection.selectionParameters ?? {};
    if (assertion) await recordAssertion(selection);
    else if (isMobileTrainingSession(getState())) await dispatch(typeOnDevice(selection));
    else if (variable?.action === 'insert') {
      await insertTextInContentPane(stringify(variable.value), { ...target, variable });
    } else if (!variable && text) await insertTextInContentPane(text, target);
  };

/** Pages tell that something was typed into them, and so make the step. A device does not. */
const typeOnDevice =
  ({ target, selectionParameters }: RecordedSelection): Thunk<Promise<void>> =>
  async dispatch => {
    const { variable, text = '' } = selectionParameters ?? {};
    const find = mobileFindOf(target);
    if (!find) return;
    const typed = variable?.name ? formatSymbol(variable.name) : text;
    await dispatch(placeNewStep({ item: itemOfMobileStep(new EnterTextStep({ text: typed, find })) }));
  };

/** Resolves once the recording has begun: the run of the new step may take long. */
async function recordAssertion({ target, index, selectionParameters }: RecordedSelection): Promise<void> {
  const given = selectionParameters?.assertion ?? {};
  const item = toAssertionItem(target, given);
  const context = target.contextInfo ?? (await createContextInfoFromActivePage());
  const isPrompt = given.extractionType === ExtractType.EXTRACT_PROMPT;
  tellWhenRecordingFails(recordTrainedStep(item, context, index, true, !isPrompt));
}

/** What a form has made for the page. Resolves as soon as it can become a step: its run may take long. */
export const placeNewStep =
  ({ item }: { item: FlowItem }): Thunk<Promise<void>> =>
  async dispatch => {
    dispatch(refuseUnreadableItem(item));
    const context = item.contextInfo ?? (await createContextInfoFromActivePage());
    tellWhenRecordingFails(recordTrainedStep(item, context, undefined, true));
  };

/** The option to choose from a list. */
export const placeSelectedOption =
  (option: RecordedOption): Thunk<Promise<void>> =>
  async dispatch => {
    const { selectOptionType, selectionSelector } = option.step ?? {};
    const item = createFindItem(option, 'input', { tagName: 'SELECT', selectOptionType, selectionSelector });
    const context = await createContextInfoFromActivePage();
    tellWhenRecordingFails(recordTrainedStep(item, context, option.flowStepIndex, true, true));
    dispatch({
      type: RECORD_CHOOSE_SELECT,
      meta: segmentEventPayload('Razarevo Choose Select Option Recorded', { selectType: option.selectType }),
    });
  };

/** The item of a step on an element that has been found already. */
function createFindItem(
  { target, step, inputData }: RecordedOption,
  listener: string,
  more: Partial<FlowItem> = {},
): FlowItem {
  const variable = step?.actionType === StepType.ENTER_TEXT ? step.variable : undefined;
  return {
    action: 'record',
    findDescriptor: target?.findDescriptor,
    listener,
    inputValue: inputData,
    ...(variable && { variable: variable as FlowItem['variable'] }),
    ...more,
  };
}

/** The page that the user looks at. */
async function createContextInfoFromActivePage(): Promise<EventContext> {
  let tabId = trainingContext.getCurrentTab();
  try {
    tabId = await trainingContext.findActiveTab();
  } catch (error) {
    const { message } = error as Error;
    console.warn(`Unable to determine the active tab, reverting to the current tab: ${message}`);
  }
  return {
    frameId: trainingContext.isCurrentFrameInActiveTab() ? trainingContext.getCurrentFrame() : ROOT_FRAME,
    tabId,
    windowId: trainingContext.getActiveWindowId(),
  };
}
