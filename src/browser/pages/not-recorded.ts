import { type Browser, BrowserEvent, type DialogAnswer } from '../../execution/contract.ts';
import { translate } from '../../shell/texts/translate.ts';
import { shouldListenForTrainedStep } from '../../trainer/store/selectors.ts';
import { setReplayResponse } from '../../trainer/store/slices/replay.ts';
import { dispatch, getState } from '../../trainer/store/store.ts';

/** Of what no step can hold: whoever is not told finds out when the test is played, or never. */
export function warnWhileRecording(text: string): void {
  if (!shouldListenForTrainedStep(getState())) return;
  dispatch(setReplayResponse({ level: 'warning', message: translate(text) }));
}

const warnings: Partial<Record<DialogAnswer['type'], string>> = {
  confirm: 'trainer:refusal.not.recorded',
  prompt: 'trainer:answer.not.recorded',
};

/** A replay accepts every question of a page as it stands. */
export function warnOfAnswers(browser: Browser): void {
  browser.on(BrowserEvent.DialogAnswered, ({ type, isAsProposed }) => {
    const warning = warnings[type];
    if (warning && !isAsProposed) warnWhileRecording(warning);
  });
}
