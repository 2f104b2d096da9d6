/*
 * Drives the walkthrough classes through a fake shell, with a fake guide agent in each of two
 * places: the trainer window and the page that the tour is about. Scripts that the classes send
 * are evaluated as text against a made-up window, while readiness, navigation and step requests
 * arrive as events on the desktop's channels. Each fake agent records the step indexes it was told
 * to show, so the tests read from those records where a step went. The setup before each test
 * renews the desktop and both places, which the helpers look up only when they are called.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { openFakeShell } from '../../../test/fake-shell.ts';
import { setErrorReporter } from '../../model/page/index.ts';
import type { FakeDesktop } from '../../platform/testing/fake-desktop.ts';
import { BASE_WALKTHROUGH_APP_URL } from '../../shell/config/constants.ts';
import { startTrainerCore } from '../../trainer/main/start.ts';
import { answer } from '../../trainer/store/background-requests.ts';
import { closeAndResetTraining, saveTrainingToAPI } from '../../trainer/store/requests/saving.ts';
import { getState } from '../../trainer/store/store.ts';
import { fakeTrainerPorts } from '../../trainer/testing/fake-ports.ts';
import { RazarevoTrainingContext } from '../pages/razarevo-training-context.ts';
import { setTrainingWindow } from '../session/training-window.ts';
import { MobileWalkthroughExperience } from './mobile-walkthrough-experience.ts';
import { WalkthroughExperience } from './walkthrough-experience.ts';

// Vitest lifts this above the imports, so the modules under test get a preparation that does
// nothing and resolves at once.
vi.mock('./prepare-page.ts', () => ({ preparePage: async () => {} }));

/** A window or page with a guide agent in it, which runs what is sent there as text. */
function placeWith(canShow: (step: number) => boolean) {
  // Holds the indexes in the order of showing: after the first and the third step it is [0, 2].
  const shown: number[] = [];
  const steps = [0, 1, 2].map(step => ({ canShow: () => canShow(step), show: () => shown.push(step) }));
  // Tests change these fields while a tour runs. The agent and the window read them anew each
  // time, so a change counts from the next script on.
  const place = { isReady: true, hasAgent: true, isStarted: false };
  const pendo = {
    isReady: () => place.isReady,
    initialize: () => {},
    findGuideById: (id: string) => (id === 'guide' ? { steps } : undefined),
  };
  const run = async (script: string) => {
    const window = {
      pendo: place.hasAgent ? pendo : undefined,
      location: new URL(BASE_WALKTHROUGH_APP_URL),
      _pendoIsConfigured: place.isStarted,
      // What a script posts to its window comes out on the desktop channel named by the message,
      // with the other payload fields as its content.
      postMessage: ({ payload: { message, ...fields } }: { payload: { message: string } }) =>
        desktop.channels.emit(message, fields),
    };
    // The script has to be an expression, as its value is returned. It sees the made-up window
    // under that name, but other globals are those of the test process.
    return new Function('window', `return ${script}`)(window);
  };
  return { shown, place, run };
}

let desktop: FakeDesktop;
let trainer: ReturnType<typeof placeWith>;
let page: ReturnType<typeof placeWith>;
const reported = vi.fn();

beforeEach(() => {
  for (const level of ['debug', 'log'] as const) vi.spyOn(console, level).mockImplementation(() => {});
  reported.mockClear();
  setErrorReporter({ critical: reported, error: reported, warning: reported, info: reported });
  // The parentheses make this an assignment to the outer variable; a bare brace would open a
  // block.
  ({ desktop } = openFakeShell());
  startTrainerCore({ ports: fakeTrainerPorts({}), context: new RazarevoTrainingContext() });
  const window = desktop.createWindow({
    width: 1,
    height: 1,
    title: 'Trainer',
    bridge: 'local',
    processArgs: [],
  });
  // The trainer can show steps 0 and 2 and the page only step 1, so a tour in order has to change
  // places twice.
  trainer = placeWith(step => step !== 1);
  page = placeWith(step => step === 1);
  window.page.answer = trainer.run;
  setTrainingWindow(window);
});
afterEach(() => {
  // Cancels a tour that a test has left running, while its reports still go to the mock.
  desktop.channels.emit('cancel-walkthrough');
  setErrorReporter();
  vi.useRealTimers();
});

const walkthroughPage = {
  // The function travels as its source and the arguments as JSON, so it can use nothing from the
  // scope around it. Reading the page variable here lets a test put another page in its place
  // midway.
  evaluate: (call: unknown, ...args: unknown[]) => page.run(`(${call})(...${JSON.stringify(args)})`),
  url: () => BASE_WALKTHROUGH_APP_URL,
  bringToFront: async () => {},
} as never;

/**
 * This waits in real time. Under fake timers it would hang, which is why the test with those emits
 * its messages directly.
 */
const settle = () => new Promise(resolve => setTimeout(resolve, 5));
async function hear(channel: string, message?: object) {
  desktop.channels.emit(channel, message);
  await settle();
}
const loaded = { appropriateWalkthroughGuideLoaded: true };
const readiness: [string, object?][] = [
  ['trainer-pendo-is-ready'],
  ['trainer-pendo-guides-loaded', loaded],
  ['walkthrough-pendo-is-ready'],
  ['walkthrough-pendo-guides-loaded', loaded],
];

/**
 * Leaves a tour in progress, with step 0 shown in the trainer and nothing shown in the page.
 */
async function startTour() {
  new WalkthroughExperience({ pendoGuideId: 'guide' }, walkthroughPage).start();
  for (const message of readiness) await hear(...message);
}

test.each([
  ['the trainer is first', readiness],
  ['the page is first', [...readiness].reverse()],
])('the first step shows once both windows have the guide: %s', async (_, messages) => {
  new WalkthroughExperience({ pendoGuideId: 'guide' }, walkthroughPage).start();
  // A page that has loaded its guides without the right one must not count as ready.
  await hear('walkthrough-pendo-guides-loaded', { appropriateWalkthroughGuideLoaded: false });
  for (const message of messages) {
    // Checked before each of the four messages, so that three of them are proven not to be enough.
    expect(trainer.shown).toEqual([]);
    await hear(...message);
  }
  expect(trainer.shown).toEqual([0]);
  expect(getState().walkthrough).toMatchObject({ isInProgress: true, isTransitioning: false });
});

test('a step goes where it can be shown, and to the trainer where both can', async () => {
  await startTour();
  await hear('walkthrough-context-switch', { stepId: 'b', stepIndex: 1 });
  expect(page.shown).toEqual([1]);
  expect(getState().walkthrough.activeContext).toBe('BROWSER');
  // This page can show each step and starts with an empty record. Step 2 now fits both places, and
  // the empty record proves that the trainer was preferred.
  page = placeWith(() => true);
  await hear('walkthrough-context-switch', { stepId: 'c', stepIndex: 2 });
  expect([page.shown, trainer.shown]).toEqual([[], [0, 2]]);
  expect(getState().walkthrough.activeContext).toBe('TRAINER');
});

// The agents know steps 0 to 2. An index of 7 finds none, and the text, which would end one call
// and begin another inside a script, must end the tour in the same way.
test.each([
  ['of an unknown step', 7],
  ['that is no index', '0); alert(1'],
])('a request %s ends the tour, and a window says so', async (_, stepIndex) => {
  await startTour();
  await hear('walkthrough-context-switch', { stepId: 'x', stepIndex });
  expect(reported.mock.lastCall?.[0]).toMatch(/not able to show in either window, exiting\.$/);
  expect(getState().walkthrough.isInProgress).toBe(false);
  expect(desktop.allWindows().at(-1)!.page.url()).toContain('/trainer/walkthrough-failed');
});

test('a page that is loaded again gets its agent back, and the tour stays where it was', async () => {
  await startTour();
  await hear('walkthrough-navigated');
  page.place.isReady = false;
  await hear('walkthrough-navigated');
  for (const message of readiness) await hear(...message);
  // Step 0 stands there once, so hearing the readiness messages again has not shown it a second
  // time.
  expect([trainer.shown, page.shown]).toEqual([[0], []]);
});

test('an agent that was ready before anybody could hear it says so once more', async () => {
  await startTour();
  page.place.isReady = false;
  await hear('walkthrough-context-switch', { stepId: 'b', stepIndex: 1 });
  // Emptied in place, because the fake steps keep pushing to this same array.
  page.shown.length = 0;
  // The single false is used up first: the first question hears that the agent is not ready, and
  // later ones that it is.
  const ready = vi.spyOn(page.place, 'isReady', 'get').mockReturnValue(true).mockReturnValueOnce(false);
  page.place.isStarted = true;
  await hear('walkthrough-navigated');
  expect(ready).toHaveBeenCalledTimes(2);
  expect(page.shown).toEqual([1]);
});

test('on a page without an agent the trainer offers the way back', async () => {
  await startTour();
  await hear('walkthrough-context-switch', { stepId: 'b', stepIndex: 1 });
  // Neither ready nor there at all, unlike the reload above, where the agent comes back.
  Object.assign(page.place, { isReady: false, hasAgent: false });
  await hear('walkthrough-navigated');
  expect(getState().walkthrough.activeContext).toBe('UNDEFINED');
});

test.each([
  ['save-and-continue', 'save-and-continue'],
  ['save-and-close', 'save-and-close'],
  ['close-without-saving', 'closed'],
  [undefined, 'closed'],
])('a completed tour on a device does what it is configured for: %s', async (completionAction, expected) => {
  const done: string[] = [];
  answer(
    saveTrainingToAPI,
    ({ actionAfterSave }) =>
      () =>
        void done.push(actionAfterSave),
  );
  // Both answers write to one list, so it tells which way the tour ended and how often.
  answer(closeAndResetTraining, () => () => void done.push('closed'));
  vi.useFakeTimers();
  // Without an action the key is left out altogether instead of being there as undefined.
  const config = { pendoGuideId: 'guide', ...(completionAction && { completionAction }) };
  // The first one listens no more when there is another.
  for (const _ of [1, 2]) new MobileWalkthroughExperience(config);
  desktop.channels.emit('trainer-pendo-guides-loaded', loaded);
  desktop.channels.emit('trainer-pendo-is-ready');
  // The first step must still be hidden after 2,900 ms and be there by 3,100 ms.
  await vi.advanceTimersByTimeAsync(2900);
  expect(trainer.shown).toEqual([]);
  await vi.advanceTimersByTimeAsync(200);
  expect(trainer.shown).toEqual([0]);
  desktop.channels.emit('walkthrough-completed');
  await vi.advanceTimersByTimeAsync(10);
  // Exactly one entry, though two experiences were created: the earlier one must not answer as
  // well.
  expect(done).toEqual([expected]);
  expect(getState().walkthrough).toMatchObject({ isInProgress: false, completed: true });
});
