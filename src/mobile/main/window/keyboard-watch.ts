import { MobilePlatformEnum } from '../../../api/models/index.ts';
import type { Driver, MobileTestEnvironment, Rectangle } from '../../../execution/mobile/contract.ts';
import { getActiveMobileTestEnvironment } from '../../../execution/mobile/environment.ts';
import { dispatch } from '../../../trainer/store/store.ts';
import { setMobileKeyboardState } from '../../shared/actions.ts';

const pauseMs = 1_000;
const pauseAfterFailureMs = 5_000;

interface Keyboard {
  isShown: boolean;
  /** Undetermined without a keyboard. */
  isSecure: boolean | undefined;
}

/** What the windows know. Nothing is undetermined in it, so that the first poll always reports. */
const unreported: Keyboard = { isShown: false, isSecure: false };
let reported = unreported;
let reportedOf: MobileTestEnvironment | undefined;

/** Of the chain that polls again and again; a new one takes the place of the one before it. */
let chain: symbol | undefined;

/**
 * Looks at the device's keyboard once, and tells the windows when it has changed; true when the device has answered. With
 * `repeat` it goes on looking until the session has ended. `resetState` lets this look report in any case.
 */
export async function checkIfKeyboardIsPresent(repeat = true, resetState = false): Promise<boolean> {
  const own = Symbol('chain');
  if (repeat) chain = own;
  const poll = async (reset: boolean): Promise<boolean> => {
    const environment = getActiveMobileTestEnvironment();
    if (!environment) {
      console.info('The keyboard is watched no longer: no mobile session is expected to be active');
      return false;
    }
    if (reset || reportedOf !== environment) reported = unreported;
    reportedOf = environment;
    const hasAnswered = await look(environment);
    if (chain === own) {
      const next = () => chain === own && void poll(false);
      setTimeout(next, hasAnswered ? pauseMs : pauseAfterFailureMs).unref();
    }
    return hasAnswered;
  };
  return poll(resetState);
}

async function look(environment: MobileTestEnvironment): Promise<boolean> {
  const driver = environment.getDriver();
  try {
    const isShown = await driver.isKeyboardShown();
    const isSecure = isShown ? await isFocusSecure(driver) : undefined;
    if (isShown === reported.isShown && isSecure === reported.isSecure) return true;
    const isIos = environment.getConfig().app.platformName === MobilePlatformEnum.Ios;
    const bounds = isShown && isIos ? await readKeyboardBounds(driver) : undefined;
    dispatch(setMobileKeyboardState(isShown, bounds, isSecure));
    // Not before: what nobody was told of must count as new in the next poll.
    reported = { isShown, isSecure };
    return true;
  } catch (error) {
    console.warn('Could not poll for keyboard', error);
    return false;
  }
}

async function isFocusSecure(driver: Driver): Promise<boolean> {
  const { type, 'attribute/password': password } = await driver.getActiveElement();
  return String(password) === 'true' || type === 'XCUIElementTypeSecureTextField';
}

/** With the bar of suggestions that lies on the keys. */
async function readKeyboardBounds(driver: Driver): Promise<Rectangle | undefined> {
  const keyboard = await driver.findElement('class name', 'XCUIElementTypeKeyboard');
  if (!keyboard) return undefined;
  const bounds = await keyboard.getRect();
  const bar = await driver.findElement(
    '-ios predicate string',
    'name=="SystemInputAssistantView" AND type=="XCUIElementTypeOther"',
  );
  if (!bar) return bounds;
  const { y, height } = await bar.getRect();
  return { ...bounds, y, height: bounds.height + height };
}
