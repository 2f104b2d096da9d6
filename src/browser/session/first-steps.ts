import { RollbarUtil } from '../../model/page/index.ts';
import { handleRecord } from '../../trainer/recording/page-events.ts';
import { startTrainingSessionRecording } from '../../trainer/session/active-training.ts';
import type { StoreAction } from '../../trainer/store/action.ts';
import { historyActions } from '../../trainer/store/history.ts';
import { dispatch } from '../../trainer/store/store.ts';
import { razarevoTrainingContext } from '../pages/current-context.ts';

/** A new test begins with the window's size and the address that it starts at. */
export async function recordInitialViewportAndUrlSteps(
  width: number,
  height: number,
  startUrl: string,
): Promise<void> {
  const context = razarevoTrainingContext();
  const razarevoFrameInfo = {
    frameId: context.getCurrentFrame(),
    pageId: context.getCurrentTab() ?? 'initial',
  };
  // The first steps take the road of everything that happens in the browser, on which nothing passes while recording is off.
  dispatch(startTrainingSessionRecording());
  const steps = [
    { listener: 'viewport', options: { readOnly: true }, size: { width, height } },
    startUrl && {
      listener: 'url',
      options: {},
      variable: { name: 'web.defaults.url', humanizedName: 'app.url', value: startUrl },
    },
  ].filter(step => typeof step === 'object');
  for (const step of steps) {
    await handleRecord({ action: 'record', ...step, razarevoFrameInfo }).catch(error =>
      RollbarUtil.error('A first step of the test could not be recorded', error),
    );
  }
  // Nobody has done anything yet that could be taken back.
  dispatch(historyActions.clearHistory() as StoreAction);
}
