import { findOnScreen } from '../../../execution/mobile/chosen-values.ts';
import { type AnyMobileFind, phraseOfFind } from '../../../execution/mobile/device-run.ts';
import { getCurrentTestEnvAndDriver } from '../../../execution/mobile/environment.ts';
import { parsePageSource } from '../../../execution/mobile/page-source.ts';
import { capitalized, inEnglish, say } from '../../../model/page/index.ts';
import { asksForValue, type VornStep } from '../../../model/steps/script/index.ts';
import { type ReplayResponse, told } from '../../../trainer/store/replay-response.ts';
import { dispatch, getState } from '../../../trainer/store/store.ts';
import { setMobileElementSelectionState } from '../../shared/actions.ts';
import { getPageSource, PageSourceAttributesLevel } from './read-source.ts';

/** So long a place stays marked. */
export const shownMs = 4_000;

/** Marks the element of a step on the mirrored screen, without acting on it. */
export async function showElementOfStep(step: VornStep): Promise<ReplayResponse> {
  const descriptor = step.toStepDescriptor() as { find: AnyMobileFind };
  const { find } = descriptor;
  const { platformName: platform } = getCurrentTestEnvAndDriver().env.getConfig().app;
  const pageSourceString = await getPageSource(PageSourceAttributesLevel.full);
  const pageSourceElementsMap = parsePageSource(pageSourceString);
  const { selector } = ('findTarget' in find ? find.findTarget : find) as { selector: object };
  const question = asksForValue(descriptor) ? 'value' : undefined;
  const onlyByXPath = find.findOptions?.onlyFindByXPath;
  const finding = findOnScreen(find, selector, pageSourceElementsMap, platform, onlyByXPath, question);
  const name = capitalized(phraseOfFind(find));
  if (!('element' in finding)) {
    return { level: 'warning', success: false, ...told(say`${name} is not on the screen now.`) };
  }
  const element = JSON.stringify(finding.element);
  dispatch(setMobileElementSelectionState(false, element, '', { pageSourceString, pageSourceElementsMap }));
  setTimeout(() => {
    const { elementSelection } = getState().training.mobile;
    const isStillShown = !elementSelection.isSelecting && elementSelection.element === element;
    if (isStillShown) dispatch(setMobileElementSelectionState(false));
  }, shownMs).unref();
  const marked = say`${name} is marked on the screen.`;
  return { level: 'success', success: true, logInfo: inEnglish(marked), said: marked };
}
