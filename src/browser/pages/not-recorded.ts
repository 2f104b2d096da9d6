import { type Browser, BrowserEvent, type DialogAnswer, type Page } from '../../execution/contract.ts';
import { translate } from '../../shell/texts/translate.ts';
import { type NotRecorded, noticeMessage } from '../../trainer/store/apis/content-actions.ts';
import type { ReplayResponse } from '../../trainer/store/replay-response.ts';
import {
  isEditingStep,
  isRecordingActive,
  isReplayActive,
  isWaitingForAnswer,
  shouldListenForTrainedStep,
} from '../../trainer/store/selectors.ts';
import { resetReplayResponse, setReplayResponse } from '../../trainer/store/slices/replay.ts';
import { dispatch, getState } from '../../trainer/store/store.ts';
import { razarevoTrainingContext } from './current-context.ts';

/** Of what no step can hold: whoever is not told finds out when the test is played, or never. */
export function warnWhileRecording(text: string, page?: Page): void {
  if (shouldListenForTrainedStep(getState())) warn(text, page);
}

let warnedAt = 0;
/** The last warning as it stands in the trainer, unless something else has been said since. */
let warning: ReplayResponse | undefined;
/** How long people may take to read it. */
const readingMs = 5_000;

/** In milliseconds since 1970: what somebody did then is no news to them. */
export const hasWarnedSince = (time: number): boolean => warnedAt >= time;

/** Where people look: in the trainer, and in the page that they work in. */
function warn(text: string, page = activePage(), isAboutForm = false): void {
  warnedAt = Date.now();
  const message = translate(text);
  warning = { level: 'warning', message, ...(isAboutForm && { isAboutForm }) };
  dispatch(setReplayResponse(warning));
  if (page) void tracker().sendMessageToFrame(page.mainFrame(), noticeMessage(message));
}

/** With the next step that is recorded, the matter is past. */
export function endWarning(): void {
  const isShown = warning !== undefined && getState().replay.replayResponse === warning;
  if (isShown && Date.now() - warnedAt > readingMs) dispatch(resetReplayResponse());
}

const tracker = () => razarevoTrainingContext().frameContextTracker;
const activePage = () => tracker().getPage(String(razarevoTrainingContext().getActiveTab()));

const answers: Partial<Record<DialogAnswer['type'], string>> = {
  beforeunload: 'trainer:stay.not.recorded',
  confirm: 'trainer:refusal.not.recorded',
  prompt: 'trainer:answer.not.recorded',
};

/** A replay accepts every question of a page as it stands. */
export function warnOfAnswers(browser: Browser): void {
  browser.on(BrowserEvent.DialogAnswered, ({ type, isAsProposed }) => {
    const warning = answers[type];
    if (warning && !isAsProposed) warnWhileRecording(warning);
  });
}

const deeds: Record<NotRecorded, string> = {
  wheel: 'trainer:wheel.not.recorded',
  'dropped-files': 'trainer:dropped.files.not.recorded',
  history: 'trainer:history.not.recorded',
  'file-window': 'trainer:file.window.not.recorded',
  'middle-click': 'trainer:middle.click.not.recorded',
  gesture: 'trainer:gesture.not.recorded',
  fault: 'trainer:fault.not.recorded',
};

export function warnOfDeed(deed: unknown, page: Page): void {
  if (deed === 'fault' && getState().selections.displayingOverlay)
    warn('trainer:fault.not.picked', page, true);
  else if (typeof deed === 'string' && Object.hasOwn(deeds, deed))
    warnWhileRecording(deeds[deed as NotRecorded], page);
}

const worthAStep: readonly unknown[] = [
  'click',
  'click_hold',
  'double-click',
  'input',
  'keypress',
  'right-click',
  'set-files',
];

/**
 * While a question or a form is open the page is not recorded, unless the form has asked for an element of it. Who
 * records does not expect that.
 */
export function warnOfRest(listener: unknown, page: Page): void {
  const state = getState();
  const isRecording = isRecordingActive(state) && !isReplayActive(state);
  if (!isRecording || state.selections.displayingOverlay || !worthAStep.includes(listener)) return;
  if (isWaitingForAnswer(state)) warn('trainer:question.open.not.recorded', page);
  else if (isEditingStep(state)) warn('trainer:form.open.not.recorded', page, true);
}

/** The trainer's settings are kept: who has ignored the frames of one site may not know it on another. */
export function warnOfFrame(listener: unknown, page: Page): void {
  if (listener === 'mouse-select') warn('trainer:frame.not.recorded', page);
  else if (worthAStep.includes(listener)) warnWhileRecording('trainer:frame.not.recorded', page);
}
