import { getCurrentTestEnvAndDriver } from '../../../execution/mobile/environment.ts';
import type { ScreenPoint } from '../../../model/steps/script/index.ts';
import type { Thunk } from '../../../trainer/store/action.ts';
import {
  clearMobileElementHighlight,
  getMobilePageSource,
  identifyAndPopulateMobileTargetInfo,
  showMobileScreen,
} from '../../../trainer/store/actions/mobile.ts';
import { answer } from '../../../trainer/store/background-requests.ts';
import { setSelectionTarget } from '../../../trainer/store/slices/selections.ts';
import { setMobileElementSelectionState, setMobileLastFindCandidates } from '../../shared/actions.ts';
import type { PageSourceElement } from '../../shared/page-source.ts';
import type { CaptureFindInfoTimeoutAction } from '../../shared/vocabulary.ts';
import { pickInWebView } from '../web-views/pick-in-web-view.ts';
import { showScreenAgain } from '../window/screenshot-poller.ts';
import { chooseTarget } from './choose-target.ts';
import { selectionTargetOf } from './identify-element.ts';
import { getCurrentPageSourceAndElementsMap } from './read-source.ts';

const clearHighlight = (): Thunk => dispatch => dispatch(setMobileElementSelectionState(false));

const readSource =
  ({
    withOverlay,
    dismissAction,
  }: {
    withOverlay: boolean;
    dismissAction?: CaptureFindInfoTimeoutAction | undefined;
  }): Thunk<Promise<void>> =>
  async dispatch => {
    const source = await getCurrentPageSourceAndElementsMap(dismissAction);
    if (source) dispatch(setMobileElementSelectionState(withOverlay, '', '', source));
  };

/** Where several lie over each other, the choice is that of a tap. */
const takePickedElement =
  (asked: {
    elementInfo: PageSourceElement[];
    coordinatesWithinElement?: ScreenPoint | undefined;
  }): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const { elementInfo: candidates, coordinatesWithinElement } = asked;
    const { platformName: platform } = getCurrentTestEnvAndDriver().env.getConfig().app;
    const { pageSourceElementsMap: elements = {} } = getState().training.mobile.elementSelection;
    const element = chooseTarget(candidates, platform, elements);
    const target = selectionTargetOf(element, elements, platform);
    dispatch(setMobileLastFindCandidates(candidates));
    dispatch(setMobileElementSelectionState(false, JSON.stringify(element), JSON.stringify(candidates)));
    const { xPercent, yPercent } = coordinatesWithinElement ?? middle;
    const at = { x: element.x + xPercent * element.width, y: element.y + yPercent * element.height };
    const inPage = await pickInWebView(element, elements, at);
    // Called off while the page was asked.
    if (!getState().selections.displayingOverlay) return;
    dispatch(
      inPage
        ? setSelectionTarget(
            { ...target, findDescriptor: inPage.find },
            false,
            undefined,
            inPage.coordinatesWithinElement,
          )
        : setSelectionTarget(target, false, undefined, coordinatesWithinElement),
    );
  };

const middle: ScreenPoint = { xPercent: 0.5, yPercent: 0.5 };

/** What windows ask about the device's screen and the elements on it. */
export function answerElementRequests(): void {
  answer(clearMobileElementHighlight, clearHighlight);
  answer(getMobilePageSource, readSource);
  answer(showMobileScreen, () => showScreenAgain);
  answer(identifyAndPopulateMobileTargetInfo, takePickedElement);
}
