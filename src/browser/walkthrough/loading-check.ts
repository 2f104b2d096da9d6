/*
 * Finds out whether the guide agent loads at all, with the loading animation's window as the place
 * to look, and answers true or false. It asks that window again and again until the agent's global
 * turns up or the tries run out.
 */
import { RollbarUtil } from '../../model/page/index.ts';
import { sleep } from '../../shell/config/retries.ts';
import { updateLoadingAnimationText } from '../../shell/main/loading-window.ts';
import { getMainLoadingAnimationWindow } from '../../shell/main/state.ts';
import { translate } from '../../shell/texts/translate.ts';
import { callInWindow } from './guide-calls.ts';
import { tag } from './guided-tour.ts';

const tries = 40;
const pauseMs = 250;

/** Guides may be blocked on this machine, which is better known before a browser opens for one. */
export async function checkPendoStatusInLoadingAnimation(): Promise<boolean> {
  void updateLoadingAnimationText(translate('trainer:trainer.walkthrough.checking.browser'));
  for (let retries = 0; retries < tries; retries++) {
    // The first try comes at once, so 40 tries have 39 pauses: 39 × 250 ms is 9.75 seconds, plus
    // the time of the calls.
    if (retries) {
      await sleep(pauseMs);
      console.debug(`${tag}Pendo install verification retries: ${retries}`);
    }
    const window = getMainLoadingAnimationWindow();
    // A window that is not there, or is destroyed, uses up a try just as a failed call does.
    if (!window || window.isDestroyed()) continue;
    try {
      if (await callInWindow(window.page, () => globalThis.window.pendo !== undefined)) {
        console.debug(`${tag}Pendo agent detected in loading animation, proceeding`);
        return true;
      }
      console.debug(`${tag}Pendo agent not detected, retrying`);
    } catch (error) {
      RollbarUtil.error(`${tag}Error checking Pendo install during walkthrough initialization`, error);
    }
  }
  RollbarUtil.error(`${tag}Pendo agent not detected in loading animation within 10 seconds, exiting.`);
  return false;
}
