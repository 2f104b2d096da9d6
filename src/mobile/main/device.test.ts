/*
 * Drives the mobile handlers, the screenshot poller and the keyboard check against a real trainer
 * store and a scripted device, then reads the outcome back from that store. `connect` puts a
 * device where the mocked environment module looks for it, and `run` takes the place of carrying
 * out a step, so a test decides what the device answers and whether a step passes. The store and
 * the device holder are shared by the whole file, so the setup before each test resets both. Time
 * is faked: whatever waits on a timer goes on only when a test advances the clock.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { openFakeShell } from '../../../test/fake-shell.ts';
import { RazarevoTrainingContext } from '../../browser/pages/razarevo-training-context.ts';
import { getTrainingWindow, setTrainingWindow } from '../../browser/session/training-window.ts';
import { type StepResult, StepStatus } from '../../execution/contract.ts';
import type { MobileTestEnvironment } from '../../execution/mobile/contract.ts';
import { setMobileExecutionContext } from '../../execution/mobile/run-step.ts';
import type { VornStep } from '../../model/steps/script/index.ts';
import { startTrainerCore } from '../../trainer/main/start.ts';
import { setStepCursor } from '../../trainer/replay/cursor.ts';
import { INITIALIZE_TRAINING_SESSION, RESET_TRAINING_STATE } from '../../trainer/store/action.ts';
import { getRecordedSteps, getTrainingSessionInitialState } from '../../trainer/store/selectors.ts';
import { RecordingActionTypes } from '../../trainer/store/slices/recording-state/actions.ts';
import { fakeTrainerPorts } from '../../trainer/testing/fake-ports.ts';
import { setMobileOrientation, setMobileScrollState } from '../shared/actions.ts';
import type { MobileClickPoint } from '../shared/geometry.ts';
import { Orientation } from '../shared/vocabulary.ts';
import * as gestures from './gestures/device-gestures.ts';
import { handleEnterText, handleTap } from './gestures/element-gestures.ts';
import { handleGetCurrentPackageInfo } from './gestures/foreground-app.ts';
import { checkIfKeyboardIsPresent } from './window/keyboard-watch.ts';
import { MobileScreenshotPoller } from './window/screenshot-poller.ts';
import { createNewMobileTrainerWindow } from './window/trainer-window.ts';

/**
 * Vitest lifts `vi.mock` above the imports, so what its factory uses has to be lifted too. The
 * holder stays the same object while `env` is swapped, which lets each test connect its own device
 * after the mock is in place.
 */
const device = vi.hoisted(() => ({ env: undefined as unknown }));
vi.mock('../../execution/mobile/environment.ts', () => ({
  getActiveMobileTestEnvironment: () => device.env,
  // Without a device this one throws, whereas the function above just returns undefined.
  getCurrentTestEnvAndDriver() {
    if (!device.env) throw new Error('There is no device');
    return { env: device.env, driver: (device.env as MobileTestEnvironment).getDriver() };
  },
}));

/** What the device is told to do, and how it goes. */
const run = vi.fn(
  async (_step: VornStep): Promise<StepResult> => ({ status: StepStatus.Passed, logInfo: '' }),
);
// Steps carried out through the execution context end in `run`, where a test can count them or
// choose their result.
setMobileExecutionContext({ execute: run, stopActiveStep() {}, hurry() {}, close: async () => {} });
/**
 * Only the next step fails; those after it pass again.
 */
const fail = () => run.mockResolvedValueOnce({ status: StepStatus.Failed, logInfo: 'The device is busy.' });

/**
 * One store serves all tests. Its `closeSession` destroys the training window, so the end of a
 * session can be seen from the window itself.
 */
const store = startTrainerCore({
  ports: fakeTrainerPorts({
    trainerWindow: {
      send: () => true,
      uiLoaded: () => {},
      closeSession: async () => getTrainingWindow()?.destroy(),
    } as never,
  }),
  context: new RazarevoTrainingContext(),
});
/**
 * Reads the state afresh at each call; a part of it kept in a variable stays as it was before
 * later dispatches.
 */
const mobile = () => store.getState().training.mobile;

/** A device that does what the test says; each session has another one. */
function connect(answers: Record<string, unknown> = {}, platformName = 'android') {
  // The answers of a test come last and so replace the defaults. The driver is returned so that a
  // test can inspect `touch` or exchange a method later.
  const driver = {
    isKeyboardShown: async () => false,
    touch: vi.fn(async () => {}),
    ...answers,
  };
  // Each call makes a new environment object. Its identity matters: the field last tapped in a
  // page is remembered per environment, so connecting again forgets it.
  device.env = {
    getDriver: () => driver,
    getConfig: () => ({ app: { platformName, id: 'com.example.app' } }),
    getOrientation: async () => Orientation.Portrait,
    // The page sources and `pointAt` below count on this size; change them together.
    getWindowSize: async () => ({ width: 400, height: 800 }),
  };
  return driver;
}

beforeEach(() => {
  // Failing gestures are logged with `console.error`, which would fill the output of tests that
  // expect them to fail.
  for (const level of ['debug', 'info', 'warn', 'error'] as const)
    vi.spyOn(console, level).mockImplementation(() => {});
  vi.useFakeTimers();
  // The state is emptied first, then a mobile session is set up in it, and only then is recording
  // switched on.
  store.dispatch({ type: RESET_TRAINING_STATE });
  const trainingSession = { ...getTrainingSessionInitialState(), type: 'mobile' };
  store.dispatch({ type: INITIALIZE_TRAINING_SESSION, trainingSessionState: { trainingSession } });
  // While recording is paused, gestures reach the device but leave no step, and the expectations
  // about steps would fail.
  store.dispatch({ type: RecordingActionTypes.UNPAUSE_ACTIVE_RECORDING });
  device.env = undefined;
  // This forgets the calls but not a result queued with `mockResolvedValueOnce`, so a test that
  // queues one has to use it up.
  run.mockClear();
  // Vitest runs the returned function after the test.
  return () => vi.useRealTimers();
});

describe('the window', () => {
  const open = () => {
    const { desktop } = openFakeShell({ store: store as never });
    // The first test leaves its window open, and a window that is still known makes the creation
    // below throw.
    setTrainingWindow(undefined);
    createNewMobileTrainerWindow(false);
    return { desktop, window: desktop.windows.at(-1)! };
  };

  test('is the only one', () => {
    const { window } = open();
    // The refused second window must also leave the first one in place as the training window.
    expect(() => createNewMobileTrainerWindow(false)).toThrow('one already exists');
    expect(getTrainingWindow()).toBe(window);
  });

  // The number is the index of the button chosen in the question: 1 keeps the window, 0 ends the
  // session and with it the window.
  test.each([
    ['stays where the person goes on', 1, false],
    ['ends with the session where they close it', 0, true],
  ])('%s, and asks once, in front of the others', async (_, answer, isClosed) => {
    const { desktop, window } = open();
    const comesToFront = vi.fn();
    window.on('focus', comesToFront);
    desktop.choose = () => answer;
    window.close();
    // The second attempt comes while the first question is still unanswered and must not bring up
    // another, hence one message box in the end.
    window.close();
    await vi.runAllTimersAsync();
    expect(desktop.messageBoxes).toHaveLength(1);
    expect(comesToFront).toHaveBeenCalled();
    expect(window.isDestroyed()).toBe(isClosed);
  });

  // Quitting raises the same question; after the answer 0 no window may be left to hold the
  // application back.
  test('lets the application end once the end is confirmed', async () => {
    const { desktop } = open();
    desktop.choose = () => 0;
    desktop.quit();
    await vi.runAllTimersAsync();
    expect(desktop.windows).toEqual([]);
  });
});

describe('the mirrored screen', () => {
  // Plays the given screens one per capture and repeats the last one for as long as the poller
  // asks. A screen that starts with `!` makes its capture fail with that text as the message.
  const watch = (...screens: string[]) => {
    const takeScreenshot = vi.fn(async () => {
      const screen = screens.length > 1 ? screens.shift()! : screens[0]!;
      if (screen.startsWith('!')) throw new Error(screen);
      return screen;
    });
    const poller = new MobileScreenshotPoller(connect({ takeScreenshot }) as never, { intervalMillis: 100 });
    const sent: string[] = [];
    // Has to be replaced before `start`, so that the first screen is collected as well.
    poller.sendScreenshotToTrainingScreen = screen => void sent.push(screen);
    poller.start();
    return { poller, sent, takeScreenshot };
  };

  test('is sent when it has changed, also after a failure', async () => {
    const { poller, sent } = watch('a', 'a', '!timeout', 'b');
    await vi.advanceTimersByTimeAsync(1000);
    // The captures are a, a, a failure, then b again and again. The second a and the repeated b
    // are no change, and the failure sends nothing but does not end the loop either.
    expect(sent).toEqual(['a', 'b']);
    // Sends the last screen at once although it is unchanged; no timer is advanced before the next
    // expectation.
    poller.showAgain();
    expect(sent).toEqual(['a', 'b', 'b']);
    poller.stop();
  });

  test('is polled by one loop, however quickly it is stopped and started again', async () => {
    const { poller, takeScreenshot } = watch('a');
    // Halfway through the interval of 100 ms the first loop is waiting for its next turn, which is
    // when a stop followed by a start could leave it alive.
    await vi.advanceTimersByTimeAsync(50);
    poller.stop();
    poller.start();
    await vi.advanceTimersByTimeAsync(1000);
    // One loop captures at 0, at 50 after the restart, and then from 150 to 1050 in steps of 100:
    // 12 in all. A surviving first loop would add about ten more.
    expect(takeScreenshot.mock.calls.length).toBeLessThanOrEqual(12);
    expect(poller.running).toBe(true);
    poller.stop();
  });

  test('ends with the connection, which the windows learn', async () => {
    const { poller, takeScreenshot } = watch('!connect ECONNREFUSED');
    await vi.advanceTimersByTimeAsync(1000);
    // Unlike the timeout above, a refused connection is final: there is no second attempt, polling
    // stops by itself and the store says that the connection is lost.
    expect(takeScreenshot).toHaveBeenCalledOnce();
    expect([poller.running, mobile().connection]).toEqual([false, 'lost']);
  });
});

describe('the keyboard', () => {
  // An element that can only tell its place, across the full width of the screen.
  const rectangle = (y: number, height: number) => ({
    getRect: async () => ({ x: 0, y, width: 400, height }),
  });
  const passwordField = { 'attribute/password': 'true' };

  test('is reported when it or its field changes', async () => {
    // `getActiveElement` reads this variable at each call, so assigning another object moves the
    // focus.
    let field: object = passwordField;
    const driver = connect({ isKeyboardShown: async () => true, getActiveElement: async () => field });
    await checkIfKeyboardIsPresent(false);
    expect(mobile().keyboard).toEqual({ isShown: true, isSecure: true });
    const before = mobile().keyboard;
    await checkIfKeyboardIsPresent(false);
    // Compared by identity: a check that finds nothing new must leave the very same object in the
    // state, so that nobody who compares references sees a change.
    expect(mobile().keyboard).toBe(before);
    field = {};
    await checkIfKeyboardIsPresent(false);
    expect(mobile().keyboard.isSecure).toBe(false);
    // The environment hands out this same driver object, so the exchanged method takes effect
    // without connecting again.
    driver.isKeyboardShown = async () => false;
    await checkIfKeyboardIsPresent(false, true);
    expect(mobile().keyboard).toEqual({ isShown: false });
  });

  // The keyboard covers 500 to 800. With the bar, which starts at 450, the two count as one area
  // from 450 to 800, so its height is 350.
  test.each([
    ['with its bar of suggestions', rectangle(450, 50), { y: 450, height: 350 }],
    ['without one', undefined, { y: 500, height: 300 }],
  ])('has its place on iOS, %s, also when the first question for it fails', async (_, bar, place) => {
    const findElement = vi.fn(async (by: string) => (by === 'class name' ? rectangle(500, 300) : bar));
    // Only the first search fails. The check then answers false and the keyboard is not yet
    // reported, but a later attempt within the five seconds finds its place.
    findElement.mockRejectedValueOnce(new Error('busy'));
    const getActiveElement = async () => ({ type: 'XCUIElementTypeSecureTextField' });
    connect({ isKeyboardShown: async () => true, getActiveElement, findElement }, 'ios');
    expect(await checkIfKeyboardIsPresent()).toBe(false);
    expect(mobile().keyboard.isShown).toBe(false);
    await vi.advanceTimersByTimeAsync(5000);
    expect(mobile().keyboard).toMatchObject({ isShown: true, isSecure: true, bounds: place });
    // Once the device is gone, the repeated check must end and leave no timer behind.
    device.env = undefined;
    await vi.runAllTimersAsync();
    expect(vi.getTimerCount()).toBe(0);
  });
});

describe('gestures', () => {
  const steps = () =>
    getRecordedSteps(store.getState()).map(step => (step as any).vornStep.toStepDescriptor());
  const names = () => getRecordedSteps(store.getState()).map(step => (step as any).vornStep.getStepName());
  // The finger moves up from 80 to 20 percent of the height, which counts as scrolling down.
  const swipe = { from: { xPercent: 0.5, yPercent: 0.8 }, to: { xPercent: 0.5, yPercent: 0.2 } };

  test.each([
    ['hide keyboard', gestures.handleHideKeyboard],
    ['back', gestures.handleNavigateBack],
    ['home', gestures.handleNavigateHome],
    ['restart', gestures.handleReinitializeApp],
  ])('%s: one step stays, and the screen is uncovered, also when the device fails', async (_, handle) => {
    connect();
    fail();
    // Not awaited yet: the screen is covered before the first asynchronous step of the gesture, so
    // this can be seen right after the call.
    const handled = handle();
    expect(mobile().stepInfoCapture.inProgress).toBe(true);
    await handled;
    // The step is recorded before it is carried out, so the failure finds it in the list and
    // leaves it there.
    expect(steps()).toHaveLength(1);
    expect(mobile().stepInfoCapture.steps).toEqual([]);
    expect(store.getState().replay.replayResponse).toMatchObject({
      message: expect.stringMatching(/^[A-Z].+: The device is busy\.$/),
    });
  });

  test('what the device has no command for becomes no step', async () => {
    connect();
    await gestures.handleNavigateHome();
    // A failure marked as unsupported takes the recorded step out again, unlike an ordinary one.
    // The step home recorded before it shows that only the last one goes.
    run.mockResolvedValueOnce({ status: StepStatus.Failed, logInfo: 'No.', isUnsupported: true });
    await gestures.handleNavigateBack();
    expect(names()).toEqual(['NavigateHome']);
    expect(store.getState().replay.replayResponse).toMatchObject({ message: 'Navigate back: No.' });
  });

  test('in an opened test, what is done on the device comes after the start of the app', async () => {
    connect();
    await gestures.handleReinitializeApp();
    // Puts the cursor at the very beginning, in front of the step that starts the app; recording
    // first moves it past such opening steps.
    store.dispatch(setStepCursor({ stepIndex: [0] }) as never);
    await gestures.handleNavigateBack();
    expect(names()).toEqual(['PrepareSession', 'NavigateBack']);
  });

  // Writes one element of an Android page source. The bounds are pixels, left and top in the first
  // pair, right and bottom in the second.
  const node = (type: string, bounds: string, attributes: string, inner = '') =>
    `<${type} class="${type}" bounds="${bounds}" displayed="true" ${attributes}>${inner}</${type}>`;
  // Lies inside the button and has neither text nor description to be found by.
  const picture = node('android.widget.ImageView', '[40,40][60,60]', 'text=""');
  const button = node(
    'android.widget.ImageButton',
    '[0,0][100,100]',
    'text="" content-desc="Terms"',
    picture,
  );
  // Its text equals its hint, so the field counts as empty although it shows something.
  const field = node(
    'android.widget.EditText',
    '[0,200][400,300]',
    'text="Email" hint="Email" focused="true"',
  );
  const getPageSource = async () => `<hierarchy>${button}${field}</hierarchy>`;
  // Turns pixels into shares of the 400 by 800 screen: (50, 50) becomes 0.125 and 0.0625.
  const pointAt = (x: number, y: number) => ({ xPercent: x / 400, yPercent: y / 800 }) as MobileClickPoint;

  test('a tap on the picture of a button is one on the button, and goes to the device as it was made', async () => {
    const driver = connect({ getPageSource });
    await handleTap({ type: 'tap' as never, info: pointAt(50, 50) });
    expect(steps()).toMatchObject([
      { type: 'tap', coordinatesWithinElement: { xPercent: 0.5, yPercent: 0.5 } },
    ]);
    // The point is the middle of the picture as well as of the button, so the coordinates above
    // fit both; the description proves that the button was chosen.
    expect(steps()[0].find.findTarget.selector.android.contentDesc).toBe('Terms');
    // `touch` is reached only through the relay handed to `run`, so the tap went out as a plain
    // touch in pixels, not as a step that looks for its element first.
    expect(driver.touch).toHaveBeenCalledWith({ points: [{ x: 50, y: 50 }] });
  });

  test('a text goes into the field that has the focus, in place of what an app remembers there', async () => {
    connect({ getPageSource });
    await handleEnterText({ type: 'enter_text' as never, text: 'ada@example.com' });
    // The existing text is cleared because the field holds only its hint.
    expect(steps()).toMatchObject([{ text: 'ada@example.com', clearExistingText: true }]);
    expect(steps()[0].find.findTarget.selector.android.hint).toBe('Email');
  });

  test('a text for a page whose fields the app does not know goes into no web view as a whole', async () => {
    const view = node('android.webkit.WebView', '[0,0][400,800]', 'text="" focused="true"');
    connect({ getPageSource: async () => `<hierarchy>${view}</hierarchy>` });
    // The focused element is a web view and no tap in a page came before, so there is no target.
    // The gesture throws before recording, and the person gets a warning.
    await handleEnterText({ type: 'enter_text' as never, text: 'secret' });
    expect(steps()).toEqual([]);
    expect(store.getState().replay.replayResponse.level).toBe('warning');
  });

  test('a text goes into the field of a page that was tapped last, but not into one of an earlier session', async () => {
    const view = node('android.webkit.WebView', '[0,0][400,800]', 'text="" focused="true"');
    const answers = { getPageSource: async () => `<hierarchy>${view}</hierarchy>` };
    // What the page reports for the tapped spot: a selector, and a place from which the position
    // within the element is worked out.
    const pick = {
      webViewDescriptor: { webViewSelector: 'input' },
      window: { visualViewportWidth: 400, visualViewportOffsetLeft: 0, visualViewportOffsetTop: 0 },
      elementBoundingClientRect: { x: 0, y: 0, width: 100, height: 100 },
    };
    const getContexts = async () => ['WEBVIEW_1'];
    connect({ ...answers, getContexts, switchContext: async () => {}, runInPage: async () => pick });
    await handleTap({ type: 'tap' as never, info: pointAt(50, 50) });
    await handleEnterText({ type: 'enter_text' as never, text: 'a' });
    // This page also has nothing but a focused web view, but the new environment knows of no
    // earlier tap. The text "b" therefore has no field and becomes no step.
    connect(answers);
    await handleEnterText({ type: 'enter_text' as never, text: 'b' });
    expect(steps()).toMatchObject([{ type: 'tap' }, { text: 'a' }]);
  });

  test('while nothing is recorded, the device does what it is told, and no step is made', async () => {
    connect();
    store.dispatch({ type: RecordingActionTypes.PAUSE_ACTIVE_RECORDING });
    await gestures.handleNavigateBack();
    expect(run).toHaveBeenCalledOnce();
    expect(steps()).toEqual([]);
  });

  test('a scroll that a form waits for goes to the form, and those after it nowhere', async () => {
    connect();
    const waiting = { isEditingScrollStep: true, isRetrainingScroll: true, preventScroll: false };
    store.dispatch(setMobileScrollState(waiting));
    // The first scroll fills the form and sets `preventScroll`; the second is dropped before it
    // reaches the device, so `run` is called once.
    for (let times = 0; times < 2; times++)
      await gestures.handleScroll({ type: 'scroll' as never, info: swipe });
    expect(run).toHaveBeenCalledOnce();
    expect(steps()).toEqual([]);
    const stepDescriptor = {
      coordinates: swipe,
      scrollDirection: 'down',
      scrollType: 'scroll_device_screen',
    };
    expect(mobile().scroll).toEqual({
      isEditingScrollStep: true,
      isRetrainingScroll: false,
      preventScroll: true,
      stepDescriptor,
    });
  });

  // Both cases record the step for landscape, but only a turn that passes changes the orientation
  // in the store.
  test.each([
    ['turns it to its other side', () => {}, Orientation.Landscape],
    ['that fails leaves what is known', fail, Orientation.Portrait],
  ])('a turn of the device %s', async (_, prepare, orientation) => {
    const isKeyboardShown = vi.fn(async () => false);
    connect({ isKeyboardShown });
    prepare();
    store.dispatch(setMobileOrientation(Orientation.Portrait));
    // Without an orientation in the message, the device is asked; it says portrait, so the step
    // turns it to landscape.
    await gestures.handleSetOrientation({ type: 'set_orientation' as never });
    expect(steps()).toMatchObject([{ orientation: Orientation.Landscape }]);
    expect(mobile().orientation).toBe(orientation);
    // The keyboard is looked up once after the turn, whether it passed or failed.
    expect(isKeyboardShown).toHaveBeenCalledOnce();
  });

  // An Android device that fails to name its app gives "unknown" instead of a rejected promise.
  test.each([
    ['ios', '', { execute: async () => ({}) }],
    ['android', 'com.a', { getCurrentPackage: async () => 'com.a' }],
    ['android', 'unknown', { getCurrentPackage: () => Promise.reject(new Error('no')) }],
  ])('the app in front on %s is "%s"', async (platform, id, answers) => {
    connect(answers, platform);
    expect(await handleGetCurrentPackageInfo()).toEqual({ id });
  });
});
