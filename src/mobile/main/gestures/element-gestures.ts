import type { MobileTestEnvironment } from '../../../execution/mobile/contract.ts';
import { getCurrentTestEnvAndDriver } from '../../../execution/mobile/environment.ts';
import type { WebViewFindElementDescriptor } from '../../../model/page/index.ts';
import { EnterTextStep, enterKey, TapStep, type TapType } from '../../../model/steps/script/index.ts';
import { translate } from '../../../shell/texts/translate.ts';
import { getState } from '../../../trainer/store/store.ts';
import type { MobileClickPoint } from '../../shared/geometry.ts';
import { type MobileTrainingMessageOf, MobileTrainingMessageTypes as Type } from '../../shared/messages.ts';
import type { PageSourceElement, PageSourceElementsMap } from '../../shared/page-source.ts';
import { MOBILE_TEXT_FIELD_TYPES, MOBILE_WEBVIEW_TYPES } from '../../shared/vocabulary.ts';
import { describeElement, findOf, identifyElementAt } from '../source/identify-element.ts';
import { getCurrentPageSourceAndElementsMap } from '../source/read-source.ts';
import { pickInWebView } from '../web-views/pick-in-web-view.ts';
import { checkIfKeyboardIsPresent } from '../window/keyboard-watch.ts';
import { carryOut, type Gesture, recordAndRun } from './carry-out.ts';

const longPressMs = 1_000;

/** What the last tap on a device was on, if it was in a page: of the focus inside a page some apps tell nothing. */
const tappedInPage = new WeakMap<MobileTestEnvironment, WebViewFindElementDescriptor>();

const press = (gesture: Gesture, type: TapType, point: MobileClickPoint): Promise<void> =>
  carryOut(gesture, async tools => {
    const identified = await identifyElementAt(point);
    if (!identified) return;
    const { element, elements, at } = identified;
    const inPage = await pickInWebView(element, elements, at);
    const { env, driver } = getCurrentTestEnvAndDriver();
    if (inPage) tappedInPage.set(env, inPage.find);
    else tappedInPage.delete(env);
    const { find, coordinatesWithinElement } = inPage ?? identified;
    const step = new TapStep({ type, coordinatesWithinElement, find });
    await tools.record(step);
    await tools.run(step, () =>
      driver.touch({ points: [at], ...(type === 'long' && { holdMs: longPressMs }) }),
    );
    // Who taps a field wants to type at once.
    void checkIfKeyboardIsPresent(false);
  });

export const handleTap = ({ info }: MobileTrainingMessageOf<Type.TAP>): Promise<void> =>
  press({ type: Type.TAP, overlayTextKey: 'trainer.mobile.overlay.tapping.text' }, 'tap', info);

export const handleLongPress = ({ info }: MobileTrainingMessageOf<Type.LONG_PRESS>): Promise<void> =>
  press({ type: Type.LONG_PRESS, overlayTextKey: 'trainer.mobile.overlay.long.pressing.text' }, 'long', info);

/** Servers tell of the focus in different words, and some not at all: then it is where the last tap put it. */
function focusedFieldOf(elements: PageSourceElementsMap): PageSourceElement | undefined {
  const all = Object.values(elements);
  const tapped = getState().training.mobile.lastFindCandidates.find(({ type }) =>
    MOBILE_TEXT_FIELD_TYPES.includes(type),
  );
  const focused = all.findLast(
    ({ focused: isFocused, hasKeyboardFocus }) => isFocused === 'true' || hasKeyboardFocus === 'true',
  );
  // The text is for a field of the page, of which the app knows nothing.
  if (focused && MOBILE_WEBVIEW_TYPES.includes(focused.type)) return undefined;
  return focused ?? all.find(({ xpath }) => xpath === tapped?.xpath);
}

/** What the field shows before anything is in it counts as nothing. */
function isEmpty({ text, value, hint, placeholderValue }: PageSourceElement): boolean {
  const held = text ?? value;
  return !held || held === hint || held === placeholderValue;
}

export const handleEnterText = ({ text }: MobileTrainingMessageOf<Type.ENTER_TEXT>): Promise<void> =>
  carryOut(
    { type: Type.ENTER_TEXT, overlayTextKey: 'trainer.mobile.overlay.entering.text.text' },
    async tools => {
      const { env } = getCurrentTestEnvAndDriver();
      const source = await getCurrentPageSourceAndElementsMap();
      if (!source) return;
      const { pageSourceElementsMap: elements } = source;
      const field = focusedFieldOf(elements);
      const find = field
        ? findOf(describeElement(field, elements, env.getConfig().app.platformName))
        : tappedInPage.get(env);
      if (!find) throw new Error(translate('trainer:trainer.mobile.enter.text.no.field'));
      // An empty field will hold this text and nothing else, also where the app has remembered another one.
      const clears = field && text !== enterKey && isEmpty(field) && { clearExistingText: true };
      await recordAndRun(new EnterTextStep({ text, find, ...clears }))(tools);
    },
  );
