/*
 * Carries out the steps that need a device and answers with the words that tell the person what
 * was done. The executor picks a verb from the table at the end by the step's action code and
 * hands it the descriptor and a DeviceRun, which finds elements and gives access to the driver.
 * Tapping and typing find their element first and begin to act only then, because a step that has
 * begun to act can't be ended as skipped any more. An element found in a changed form sends its
 * new selector along with the outcome.
 */
import { withOtherName } from '../../find/selectors/index.ts';
import { type Phrase, phraseOf, quoted, say } from '../../model/page/index.ts';
import {
  type EnterTextDescriptor,
  enterKey,
  type MobileStepDescriptor,
  type OpenEmailDescriptor,
  type OpenLinkDescriptor,
  type PackageDescriptor,
  type PushFileDescriptor,
  type ScreenPoint,
  type ScrollStepDescriptor,
  type SetOrientationDescriptor,
  type Swipe,
  type TapDescriptor,
  type UninstallAppDescriptor,
} from '../../model/steps/script/index.ts';
import { StepFailure } from '../step-failure.ts';
import type { StepOutcome } from '../step-run.ts';
import { findOpenableEmail } from '../values/emails.ts';
import { readStoredFile } from '../values/files.ts';
import { mentionsSecret } from '../values/values.ts';
import type { Rectangle } from './contract.ts';
import { type DeviceRun, phraseOfFind } from './device-run.ts';
import type { ScreenTarget, TypingMode } from './screen-target.ts';

/**
 * A verb that returns has passed unless its outcome says otherwise, so whatever went wrong must be
 * thrown.
 */
export type DeviceVerb<Descriptor> = (descriptor: Descriptor, run: DeviceRun) => Promise<StepOutcome>;

const longPressMs = 800;
/** A finger that rests before it lifts leaves the content where it is: the same way scrolls equally far each time. */
const restMs = 100;
/**
 * Despite their names, these are shares from 0 to 1, not percentages.
 */
const middle: ScreenPoint = { xPercent: 0.5, yPercent: 0.5 };

/**
 * From a share of the rectangle to a point on the screen: with x 20, width 200 and xPercent 0.85
 * it is 20 + 170 = 190.
 */
const pointIn = ({ x, y, width, height }: Rectangle, { xPercent, yPercent }: ScreenPoint) => ({
  x: x + width * xPercent,
  y: y + height * yPercent,
});

const tap: DeviceVerb<TapDescriptor> = async ({ type, find, coordinatesWithinElement = middle }, run) => {
  const target = await run.find(find);
  const { rectangle, phrase } = target;
  const isLong = type === 'long';
  const points = [pointIn(rectangle, coordinatesWithinElement)];
  await run.act().touch({ points, ...(isLong && { holdMs: longPressMs }) });
  return withHealing(isLong ? say`Pressed ${phrase}.` : say`Tapped ${phrase}.`, target);
};

/** An element that has changed was found all the same, and the person is told what it is now. */
function withHealing(said: Phrase, { healed, otherName, remark }: ScreenTarget): StepOutcome {
  // The remark is told only of an element that was found as recorded; for a changed one, the
  // sentence about the change takes its place.
  if (!healed) return { said, ...(remark && { remark }) };
  const present = phraseOfFind({ selector: healed });
  return {
    said: otherName
      ? withOtherName(said, otherName)
      : say`${said} It has changed since the step was recorded and is now ${present}.`,
    find: { frameId: '', healedSelector: healed, ...(otherName && { otherName }) },
  };
}

/**
 * Several flags may be set at once: setting the value wins over the keyboard, and that over single
 * characters.
 */
function modeOf(descriptor: EnterTextDescriptor): TypingMode {
  if (descriptor.useSetValue) return 'value';
  if (descriptor.useNativeKeyboard) return 'keyboard';
  return descriptor.sendCharByChar ? 'characters' : 'text';
}

const enterText: DeviceVerb<EnterTextDescriptor> = async (descriptor, run) => {
  const { find, clearExistingText = false, doNotRetry } = descriptor;
  const { variables } = run.session;
  // A missing value becomes an empty text, so that with clearExistingText the step can just empty
  // the field.
  const text = String(run.value(descriptor.text as string) ?? '');
  const target = await run.find(find);
  run.recall.beginToAct();
  const mode = modeOf(descriptor);
  await target.enter(text, mode, clearExistingText);
  // Some fields drop what comes too quickly. What a password field holds, nobody can read.
  const isChecked = !target.isSecret && !doNotRetry && clearExistingText && mode === 'text';
  // Only a field that was cleared can be compared: if "ab" stood there and "cd" was added, it
  // would hold "abcd" and look wrong.
  if (isChecked) {
    const now = await run.look(find);
    // A look that finds nothing gives a phrase, which has words, instead of a target. The field
    // may be gone after typing, so this counts as entered.
    const held = 'words' in now ? text : await now.read('text');
    // The second try clears what arrived in part and types character by character. Its result is
    // not read again.
    if (!('words' in now) && held !== text) await now.enter(text, 'characters', true);
  }
  // The text is asked as it was written, with its variables, since the resolved one doesn't show
  // where it came from.
  const isHidden = target.isSecret || mentionsSecret(descriptor.text, variables);
  const entered = isHidden ? say`a hidden text` : quoted(text);
  const { phrase } = target;
  const said = text === enterKey ? say`Pressed Enter in ${phrase}.` : say`Entered ${entered} in ${phrase}.`;
  return withHealing(said, target);
};

const hideKeyboard: DeviceVerb<MobileStepDescriptor> = async (_, run) => {
  // Asking goes through run.driver, and run.act() follows only when there is something to hide. No
  // keyboard is no failure.
  if (!(await run.driver.isKeyboardShown())) return say`There was no keyboard to hide.`;
  await run.act().hideKeyboard();
  return say`Hid the keyboard.`;
};

const goBack: DeviceVerb<MobileStepDescriptor> = async (_, run) => {
  await run.act().back();
  return say`Went back.`;
};

const androidHomeKey = 3;

const goHome: DeviceVerb<MobileStepDescriptor> = async (_, run) => {
  const driver = run.act();
  if (run.isIos) await driver.execute('mobile: pressButton', { name: 'home' });
  else await driver.execute('mobile: pressKey', { keycode: androidHomeKey });
  return say`Went to the home screen.`;
};

/** The app that is named, else the one under test. */
function appOf({ env, isIos }: DeviceRun, packageName: string | undefined): object {
  // An empty name counts as none, and the configured app is taken.
  const id = packageName || env.getConfig().app.id;
  if (!id) throw new StepFailure(say`It is not known which app is tested.`);
  return isIos ? { bundleId: id } : { appId: id };
}

const openApp: DeviceVerb<PackageDescriptor> = async ({ packageName }, run) => {
  await run.act().execute('mobile: activateApp', appOf(run, packageName));
  return packageName ? say`Opened the app ${quoted(packageName)}.` : say`Opened the app under test.`;
};

const relaunch: DeviceVerb<MobileStepDescriptor> = async (_, run) => {
  // Stands before run.act(), so that an unknown app fails the step while the running one is still
  // untouched.
  const app = appOf(run, undefined);
  const first = await run.env.getFirstOrientation();
  // Without a known first orientation the device isn't even asked, and nothing is turned back
  // later.
  const hasTurned = first !== undefined && (await run.driver.getOrientation()) !== first;
  const driver = run.act();
  await driver.execute('mobile: terminateApp', app);
  await driver.execute('mobile: activateApp', app);
  // A test that turns the device begins as it did the first time.
  if (hasTurned) await driver.setOrientation(first);
  return say`Started the app under test anew.`;
};

const installApp: DeviceVerb<PackageDescriptor> = async ({ packageName }, run) => {
  const { file, id } = run.env.getConfig().app;
  // What the step names comes first, then the configured file, and the id only if there is no
  // file.
  const app = packageName || file || id;
  if (!app) throw new StepFailure(say`It is not known which app is tested.`);
  await run.act().execute('mobile: installApp', run.isIos ? { app } : { appPath: app });
  return packageName ? say`Installed ${quoted(packageName)}.` : say`Installed the app under test.`;
};

const uninstallApp: DeviceVerb<UninstallAppDescriptor> = async ({ appId }, run) => {
  await run.act().execute('mobile: removeApp', appOf(run, appId));
  return appId ? say`Removed the app ${quoted(appId)}.` : say`Removed the app under test.`;
};

const openLink: DeviceVerb<OpenLinkDescriptor> = async ({ url, packageName }, run) => {
  const address = run.text(url);
  const name = run.text(packageName);
  const app = name && (run.isIos ? { bundleId: name } : { package: name });
  // Without a name the link is sent alone, and no app is prescribed to open it.
  await run.act().execute('mobile: deepLink', { url: address, ...(app || {}) });
  return say`Opened the link ${address}.`;
};

/** In the device's own browser. */
const openEmail: DeviceVerb<OpenEmailDescriptor> = async (wanted, run) => {
  const { address, phrase } = await findOpenableEmail(run, wanted);
  await run.act().execute('mobile: deepLink', { url: address });
  return say`Opened ${phrase}.`;
};

const setOrientation: DeviceVerb<SetOrientationDescriptor> = async ({ orientation }, run) => {
  await run.act().setOrientation(orientation.toUpperCase());
  return say`Turned the device to ${phraseOf(orientation.toLowerCase())}.`;
};

const pushFiles: DeviceVerb<PushFileDescriptor> = async ({ files }, run) => {
  // One after the other: if a file can't be read, those before it are already on the device.
  for (const { file, path } of files) {
    const content = Buffer.from(await readStoredFile(run.session, file));
    await run.act().pushFile(run.text(path), content.toString('base64'));
  }
  return files.length === 1
    ? say`Put ${quoted(files[0]!.file.name ?? '')} on the device.`
    : say`Put ${files.length} files on the device.`;
};

/** Where the finger goes when the step does not say it: the content moves against it. */
const usualSwipes: Record<string, Swipe> = {
  down: { from: { xPercent: 0.5, yPercent: 0.75 }, to: { xPercent: 0.5, yPercent: 0.25 } },
  up: { from: { xPercent: 0.5, yPercent: 0.25 }, to: { xPercent: 0.5, yPercent: 0.75 } },
  right: { from: { xPercent: 0.85, yPercent: 0.5 }, to: { xPercent: 0.15, yPercent: 0.5 } },
  left: { from: { xPercent: 0.15, yPercent: 0.5 }, to: { xPercent: 0.85, yPercent: 0.5 } },
};
/**
 * Counts swipes, not looks: there is one look more.
 */
const usualScrollAttempts = 10;

const scroll: DeviceVerb<ScrollStepDescriptor> = async (descriptor, run) => {
  // The coordinates are shares of whatever is swiped, an element or the whole screen. On a screen
  // 800 high, the usual way down goes from y 600 to y 200.
  const { scrollDirection, coordinates = usualSwipes[scrollDirection]! } = descriptor;
  const swipe = async (area: Rectangle) => {
    const points = [pointIn(area, coordinates.from), pointIn(area, coordinates.to)];
    await run.driver.touch({ points, restMs });
    // The next look, or the next step, would otherwise meet content that is still moving.
    await run.untilScreenRests();
  };
  const screen = async () => ({ x: 0, y: 0, ...(await run.env.getWindowSize()) });
  if (descriptor.scrollType === 'scroll_within_element') {
    const { rectangle, phrase } = await run.find(descriptor.find);
    run.recall.beginToAct();
    await swipe(rectangle);
    return say`Scrolled ${phraseOf(scrollDirection)} in ${phrase}.`;
  }
  if (descriptor.scrollType === 'scroll_device_screen') {
    run.recall.beginToAct();
    await swipe(await screen());
    return say`Scrolled ${phraseOf(scrollDirection)}.`;
  }
  const { targetElementDescriptor: wanted, maxScrollAttempts = usualScrollAttempts } = descriptor;
  // Looks before it swipes, so a target already in view costs no swipe. With 10 attempts there are
  // at most 11 looks and 10 swipes; with 0, a single look decides.
  for (let attempts = 0; ; attempts++) {
    const found = await run.look(wanted);
    const isLast = attempts >= maxScrollAttempts;
    if ('words' in found) {
      if (isLast)
        throw new StepFailure(
          say`${found} The screen was scrolled ${phraseOf(scrollDirection)} ${attempts} times.`,
        );
      // Rows of a list share their ids: what looks like the changed element may only come before it.
    } else if (isLast || !found.healed) {
      // An unchanged element ends the search at once, a changed one only at the last look. Until
      // then the search scrolls on past it.
      return withHealing(say`Scrolled ${phraseOf(scrollDirection)} to ${found.phrase}.`, found);
    }
    await swipe(await screen());
  }
};

/** By the action code of the step. */
export const deviceVerbs = {
  tap,
  enter_text: enterText,
  scroll,
  set_orientation: setOrientation,
  navigate_back: goBack,
  navigate_home: goHome,
  hide_keyboard: hideKeyboard,
  PushFile: pushFiles,
  installApp,
  uninstallApp,
  prepareSession: relaunch,
  openLink,
  open_email: openEmail,
  OpenApp: openApp,
};
