/*
 * Turns the messages about the device as a whole, such as going back, scrolling or turning it,
 * into steps. Each handler describes its gesture and hands the work to `carryOut`, which covers
 * the screen, catches errors and uncovers it again. The plain ones record their step and then run
 * it. Scrolling and turning also read and write the mobile state in the store, so the order of
 * their dispatches matters.
 */
import { getCurrentTestEnvAndDriver } from '../../../execution/mobile/environment.ts';
import {
  getScrollDirectionAndPercentageFromCoordinates,
  HideKeyboardStep,
  NavigateBackStep,
  NavigateHomeStep,
  OpenAppStep,
  PrepareSessionStep,
  type ScreenPoint,
  ScrollStep,
  type ScrollStepDescriptor,
  SetOrientationStep,
} from '../../../model/steps/script/index.ts';
import { dispatch, getState } from '../../../trainer/store/store.ts';
import {
  setMobileKeyboardState,
  setMobileOrientation,
  setMobileScrollState,
  setMobileWindowSize,
} from '../../shared/actions.ts';
import { type MobileTrainingMessageOf, MobileTrainingMessageTypes as Type } from '../../shared/messages.ts';
import { Orientation } from '../../shared/vocabulary.ts';
import { checkIfKeyboardIsPresent } from '../window/keyboard-watch.ts';
import { carryOut, recordAndRun } from './carry-out.ts';

export const handleHideKeyboard = (): Promise<void> =>
  carryOut(
    { type: Type.HIDE_KEYBOARD, overlayTextKey: 'trainer.mobile.overlay.hiding.keyboard.text' },
    recordAndRun(new HideKeyboardStep({})),
  );

export const handleNavigateBack = (): Promise<void> =>
  carryOut(
    { type: Type.NAVIGATE_BACK, overlayTextKey: 'trainer.mobile.overlay.navigating.back.text' },
    recordAndRun(new NavigateBackStep({})),
  );

export const handleNavigateHome = (): Promise<void> =>
  carryOut(
    { type: Type.NAVIGATE_HOME, overlayTextKey: 'trainer.mobile.overlay.navigating.home.text' },
    recordAndRun(new NavigateHomeStep({})),
  );

/**
 * Restarting is recorded as the step that prepares the session. The text in `problem` goes to the
 * log only; the person reads the sentence of the step and the reason.
 */
export const handleReinitializeApp = (): Promise<void> =>
  carryOut(
    {
      type: Type.REINITIALIZE_APP,
      overlayTextKey: 'trainer.mobile.overlay.relaunching.text',
      problem: 'Could not successfully record prepare session step',
    },
    recordAndRun(new PrepareSessionStep({})),
  );

/**
 * Without an overlay text, `carryOut` does not cover the screen itself, though it still reports
 * the end. An empty package name is left out of the step.
 */
export const handleOpenApp = ({ packageName }: MobileTrainingMessageOf<Type.OPEN_APP>): Promise<void> =>
  carryOut(
    { type: Type.OPEN_APP, problem: 'Could not successfully record open app step' },
    recordAndRun(new OpenAppStep({ ...(packageName && { packageName }) })),
  );

/** Nothing else of a point belongs into a step. */
const bare = ({ xPercent, yPercent }: ScreenPoint): ScreenPoint => ({ xPercent, yPercent });

export async function handleScroll({ info }: MobileTrainingMessageOf<Type.SCROLL>): Promise<void> {
  // Read once, before anything is awaited, so the whole gesture goes by the state in which it
  // began.
  const { scroll } = getState().training.mobile;
  // Returning before `carryOut` means no overlay, no step and nothing sent to the device.
  if (scroll?.preventScroll) return;
  const gesture = { type: Type.SCROLL, overlayTextKey: 'trainer.mobile.overlay.scrolling.text' };
  await carryOut(gesture, async ({ record, run }) => {
    const coordinates = { from: bare(info.from), to: bare(info.to) };
    const { scrollDirection } = getScrollDirectionAndPercentageFromCoordinates(coordinates);
    const stepDescriptor: ScrollStepDescriptor = {
      coordinates,
      scrollDirection,
      scrollType: 'scroll_device_screen',
    };
    const step = new ScrollStep(stepDescriptor);
    // This scroll only supplies the form with its values, so it is not recorded as a new step.
    if (scroll?.isRetrainingScroll) {
      // The form of the step waits for it; the scrolls after it are none of its business.
      dispatch(
        setMobileScrollState({
          isEditingScrollStep: true,
          isRetrainingScroll: false,
          preventScroll: true,
          stepDescriptor,
        }),
      );
    } else await record(step);
    // Runs in both cases, so the person sees the screen move also while a form is being filled.
    await run(step);
  });
}

export async function handleSetOrientation({
  info,
}: MobileTrainingMessageOf<Type.SET_ORIENTATION>): Promise<void> {
  const gesture = {
    type: Type.SET_ORIENTATION,
    overlayTextKey: 'trainer.mobile.overlay.changing.orientation.text',
  };
  await carryOut(gesture, async tools => {
    // The place known for the keyboard belongs to the old orientation, so it counts as hidden
    // until the check at the end.
    dispatch(setMobileKeyboardState(false));
    try {
      const { env } = getCurrentTestEnvAndDriver();
      const orientation = info?.orientation ?? otherOrientation(await env.getOrientation());
      const { success } = await recordAndRun(new SetOrientationStep({ orientation }))(tools);
      // After a failure the store keeps the old orientation and size; the `finally` below still
      // runs.
      if (!success) return;
      dispatch(setMobileOrientation(orientation));
      // Asked only after the turn, when width and height have changed places.
      dispatch(setMobileWindowSize(await env.getWindowSize()));
    } finally {
      // Needed on every way out, also after an error, because the keyboard was marked as hidden
      // above.
      await checkIfKeyboardIsPresent(false, true);
    }
  });
}

/**
 * Whatever is not portrait turns to portrait, including a value that is neither of the two.
 */
const otherOrientation = (orientation: string): Orientation =>
  orientation === Orientation.Portrait ? Orientation.Landscape : Orientation.Portrait;
