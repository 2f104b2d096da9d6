/*
 * Handles the two messages about finding something by its looks: one cuts the drawn area out of a
 * screenshot and has it described, the other tries a prompt on a screenshot. Both take a new
 * picture from the device and leave the service call and the storing of its result to the thunks.
 * A failure is logged and answered with `undefined`, so the window's request does not reject.
 */
import { getCurrentTestEnvAndDriver } from '../../../execution/mobile/environment.ts';
import { setVisualSelectionState } from '../../../trainer/store/slices/training.ts';
import { dispatch } from '../../../trainer/store/store.ts';
import { clearMobileElementInteractionInfo, stepInfoCaptureEndMessage } from '../../shared/actions.ts';
import { type MobileTrainingMessageOf, MobileTrainingMessageTypes as Type } from '../../shared/messages.ts';
import { generateFindPromptForVisualSelection, testFindPromptForVisualSelection } from './find-prompts.ts';
import { extractBoundingBoxFromScreenImage, stringToImage } from './screen-image.ts';

const takeScreenshot = (): Promise<string> => getCurrentTestEnvAndDriver().driver.takeScreenshot();

/** The person has drawn a box around what a step is to find by its looks. */
export async function handleVisualFindSelect({
  info,
}: MobileTrainingMessageOf<Type.SELECT_AREA_FOR_VISUAL_FIND>): Promise<string | undefined> {
  try {
    const screenshot = await takeScreenshot();
    const screen = stringToImage(screenshot);
    // The message gives the area as fractions of the screen, so it holds whatever size in pixels
    // the screenshot has.
    const image = extractBoundingBoxFromScreenImage(screen, info, true);
    const { width, height } = screen;
    const selection = { image, screenInfo: { width, height } };
    return await dispatch(generateFindPromptForVisualSelection(screenshot, selection));
  } catch (error) {
    console.error('Could not successfully record visual selection step', error);
    return undefined;
  } finally {
    // The window has covered the screen under this type.
    dispatch(stepInfoCaptureEndMessage(Type.SCROLL));
    dispatch(clearMobileElementInteractionInfo());
  }
}

export async function handleTestPrompt({
  findPrompt,
}: MobileTrainingMessageOf<Type.TEST_VISUAL_FIND_PROMPT>): Promise<unknown> {
  try {
    return await dispatch(testFindPromptForVisualSelection(await takeScreenshot(), findPrompt));
  } catch (error) {
    console.error('Could not successfully test find prompt', error);
    // Stored in place of a result, where `hasFailed` tells a test that broke down from a prompt
    // that found nothing.
    dispatch(setVisualSelectionState({ testResult: { findPrompt, found: false, hasFailed: true } }));
    return undefined;
  }
}
