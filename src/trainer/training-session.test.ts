/*
 * Drives the trainer from the first click to the stored test. Clicks enter as content messages,
 * the user's other actions go through a mirror of the store in a fake window, steps run in a fake
 * browser, and saves reach a local service. Core and service start once and are shared by the
 * tests, while begin gives each test its own session and mirror. A test that reports a problem
 * along the way fails even if its own expectations hold.
 */
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { startLocalService } from '../../test/local-service.ts';
import { leaveOutPausesBetweenSteps } from '../../test/without-pauses.ts';
import { setErrorReporter } from '../model/page/index.ts';
import type { TrainerStep } from '../model/steps/index.ts';
import { FakeDesktop } from '../platform/testing/fake-desktop.ts';
import { NetworkSetting } from '../shell/channels/settings.ts';
import { setDesktop } from '../shell/desktop.ts';
import { makeRequest } from '../shell/http/requests.ts';
import { setNetworkMode } from '../shell/settings/settings.ts';
import { handleContentMessage } from './host/content-messages.ts';
import { TrainingContext } from './host/training-context.ts';
import { startTrainerCore } from './main/start.ts';
import { loadTrainingSession } from './save/branches.ts';
import { endTraining } from './save/close-training.ts';
import { beginActiveTraining } from './session/active-training.ts';
import { createNewTrainingSession } from './session/new-session.ts';
import type { StoreAction } from './store/action.ts';
import { assertAgainstLocation, saveAssertionStep } from './store/actions/assertions.ts';
import { historyActions } from './store/history.ts';
import { createMirror } from './store/mirror.ts';
import type { ReplayResponse } from './store/replay-response.ts';
import { createFlow } from './store/requests/recording.ts';
import { backgroundPausePlay, goToStep, pausePlay, startPlay } from './store/requests/replay.ts';
import {
  createBranchAndSwitch,
  SAVE_AND_CLOSE,
  SAVE_AND_CONTINUE,
  saveTrainingToAPI,
  switchBranch,
} from './store/requests/saving.ts';
import {
  getRecordedSteps,
  getTrainingSessionState,
  isRecordingActive,
  saveShouldBeDisabled,
} from './store/selectors.ts';
import {
  deleteStep,
  duplicateFlowItem,
  moveStep,
  selectStepForBulkAction,
} from './store/slices/recording-state/actions.ts';
import { stopPlay } from './store/slices/replay.ts';
import { getTrainingSessionInitialState, type TrainingSession } from './store/slices/training.ts';
import { allSlices } from './store/slices.ts';
import { dispatch } from './store/store.ts';
import { fakeTrainerPorts } from './testing/fake-ports.ts';

const organizationId = 'sample-workspace';
/**
 * The session's start, the address the browser reports and the value that checks are compared
 * with, so a check passes only if it expects exactly this.
 */
const shop = 'https://shop.test/';

/** A browser on one page of the shop, which tells what steps have done there. */
const testBrowser = {
  finishSteps: async () => undefined,
  done: [] as string[],
  /** Called before each step. */
  meanwhile: (_step: string) => {},
  // A step fails only if it expects a value other than the shop's address. Every other step
  // passes, whatever it does.
  async runStep(step: TrainerStep): Promise<ReplayResponse> {
    const name = nameOf(step);
    // Comes before the step is noted, so a pause or stop sent from here arrives while the step is
    // under way, and the step still counts as done.
    testBrowser.meanwhile(name);
    testBrowser.done.push(name);
    const fails = 'expectedValue' in step && step.expectedValue !== shop;
    return fails
      ? { status: 'Failed', level: 'error', success: false, message: 'Another page' }
      : { status: 'Passed', level: 'success', success: true };
  },
  address: async () => shop,
  shortCircuitActiveStepsToPauseFaster: async () => {},
  shortCircuitStepRetries: () => {},
  setShortCircuitingOfStepExecution: () => {},
};

/**
 * Nothing is delivered to a page, and the active tab is the one that begin and click name.
 */
class TestContext extends TrainingContext {
  protected override deliver = async () => undefined;
  override findActiveTab = async () => 'initial';
}

let service: Awaited<ReturnType<typeof startLocalService>>;
const opened = vi.fn();
/** The trainer window that closes says once more that the session is over. */
const closeSession = vi.fn(async () => void dispatch(endTraining()));
let ports: ReturnType<typeof fakeTrainerPorts>;
/** The trainer window, in which the user works. */
let trainer: ReturnType<typeof createMirror>;

beforeAll(async () => {
  service = await startLocalService();
  setDesktop(new FakeDesktop());
  setNetworkMode(NetworkSetting.node);
  ports = fakeTrainerPorts({
    testBrowser: testBrowser as never,
    service: {
      api: async () => service.api,
      // Requests name only a path, so the local service's address is put in front.
      makeRequest: (request: { baseUrl: string }) =>
        makeRequest({ ...request, baseUrl: service.addresses.api + request.baseUrl }),
    } as never,
    webApplication: { post: () => {}, focus: () => {} },
    trainerWindow: { send: () => true, focus: () => {}, openSecondaryWindow: opened, closeSession } as never,
  });
  leaveOutPausesBetweenSteps();
  // Errors stay visible in the output; only the chatter is silenced.
  for (const level of ['debug', 'log'] as const) vi.spyOn(console, level).mockImplementation(() => {});
  startTrainerCore({ ports, context: new TestContext() });
});
afterAll(async () => {
  setErrorReporter();
  await service.close();
});

const problems = vi.fn();
// Call counts start from zero for each test, which lets the tests expect exact numbers and whole
// lists of calls.
beforeEach(() => {
  vi.clearAllMocks();
  setErrorReporter({ critical: problems, error: problems, warning: problems, info: vi.fn() });
  testBrowser.done = [];
});
// Warnings count as problems too; only info may be reported.
afterEach(() => expect(problems).not.toHaveBeenCalled());

/** Steps in short: what they do, and to which element. */
function nameOf(step: any): string {
  // A click on "Cart" is named "Cart", a step without an element's text by its type, and an
  // assertion wrapped in a condition "IF assertion".
  const condition = step.wrapInConditional ? `${step.wrapInConditionalType} ` : '';
  return condition + (step.findDescriptor?.selector?.text ?? step.stepType);
}
/**
 * Read from the window's mirror and not from the main store, so expectations also show that
 * changes have reached the window.
 */
const steps = () => getRecordedSteps(trainer.getState()).map(nameOf);
const session = () => getTrainingSessionState(trainer.getState());
const isUnsaved = () => !saveShouldBeDisabled(trainer.getState());
/** What the test's flows click on, as the service has them. */
async function stored(): Promise<string[]> {
  // Reads master whatever branch the session is on, and gives one text for each flow, such as "Pay
  // Cart". Steps without a text, such as the check of the location, leave no trace in it.
  const { flows } = await service.api.tests.getFlowsInTest(session().journey.id!, 'master');
  return flows!.map(({ script }) =>
    [...script!.matchAll(/text: "(\w+)"/g)].map(([, text]) => text).join(' '),
  );
}

/**
 * Counts on across tests. Each click takes the next number for both its time and its path, so two
 * clicks on the same text still differ.
 */
let clicks = 0;
/** The user clicks on something in the page. */
function click(text: string): void {
  handleContentMessage({
    action: 'record',
    listener: 'click',
    sourceEventTimeStamp: ++clicks,
    elementSelectors: { uuid: '', tag_name: 'button', text, xpath: `//button[${clicks}]` },
    razarevoFrameInfo: { pageId: 'initial', frameId: 0 },
  });
}

async function begin(changes: Partial<TrainingSession> = {}): Promise<void> {
  // The fixed fields come after the changes, so a caller cannot replace the organization, the
  // address or trainFromApp.
  const trainingSession = {
    ...getTrainingSessionInitialState(),
    ...changes,
    organizationId,
    url: shop,
    trainFromApp: true,
  };
  await createNewTrainingSession({ trainingSession, journeyName: 'Buy', journeyDescription: '' });
  dispatch({ type: 'SET_CURRENT_TAB', tabId: 'initial' });
  await beginActiveTraining('initial');
  // Opened last, when the session is under way. Each call opens another window, and trainer then
  // stands for the newest one.
  trainer = createMirror(ports.store.openWindow(), allSlices);
}

/** The test as the service has it now is opened again. */
async function edit(id: string): Promise<void> {
  const initial = getTrainingSessionInitialState();
  const trainingSession = { ...initial, action: 'edit', journey: { ...initial.journey, id } };
  const failed = vi.fn();
  await dispatch(
    loadTrainingSession(
      trainingSession,
      'master',
      () => {},
      (_, failure) => failed(failure),
    ),
  );
  // The callback also comes when all went well, then without a failure. This one check shows that
  // loading ended, ended once and succeeded.
  expect(failed).toHaveBeenCalledExactlyOnceWith(undefined);
  await begin(trainingSession);
}

const save = (after = SAVE_AND_CONTINUE) =>
  trainer.dispatch(saveTrainingToAPI(organizationId, after, trainer.getState().branches.currentBranch));

/** The form saves it, and it runs at once. */
async function recordCondition(address: string): Promise<void> {
  // Offers the properties of the browser's location, of which href is the one checked here.
  await trainer.dispatch(assertAgainstLocation());
  expect(trainer.getState().selections.target.availableAttrProps).toMatchObject({ href: shop });
  const condition = { wrapInConditional: true, wrapInConditionalType: 'IF' };
  const check = { elementAttrProp: { value: 'href' }, assertionType: 'equals', expectedValue: address };
  trainer.dispatch(saveAssertionStep({ listener: 'location', ...check, ...condition }));
  // The step runs without being awaited by the dispatch. The exact list requires that nothing has
  // been played earlier in the test.
  await vi.waitFor(() => expect(testBrowser.done).toEqual(['IF assertion']));
  // Clicks that follow are meant to be recorded, so recording has to be active again before this
  // returns.
  await vi.waitFor(() => expect(isRecordingActive(trainer.getState())).toBe(true));
}

async function play(during: (step: string) => void = () => {}): Promise<string[]> {
  // A new list for each run, so the result holds only this run's steps. The hook is replaced as
  // well, and none lingers from an earlier run.
  testBrowser.done = [];
  testBrowser.meanwhile = during;
  await trainer.dispatch(startPlay());
  return testBrowser.done;
}

test('steps are recorded, put in order, tried out and saved', async () => {
  await begin();
  // The user's data arrives by itself after the start, so it has to be waited for.
  await vi.waitFor(() => expect(trainer.getState().user.self?.email).toBe('author@example.test'));
  for (const text of ['Cart', 'Pay', 'Home']) click(text);
  // Three clicks, two steps back and one forward: Home and Pay go, Pay returns.
  for (const step of [historyActions.undo(), historyActions.undo(), historyActions.redo()]) {
    trainer.dispatch(step as StoreAction);
  }
  expect(steps()).toEqual(['Cart', 'Pay']);
  // Cart, Pay becomes Pay, Cart; the copy of the first step then gives Pay, Pay, Cart.
  trainer.dispatch(moveStep([1], [0]));
  trainer.dispatch(duplicateFlowItem([0]));
  expect(steps()).toEqual(['Pay', 'Pay', 'Cart']);
  // Not the shop's address, so the condition fails here and in every later run. Recording still
  // goes on inside its branch, which is why Leave lands before conditional_else.
  await recordCondition('https://elsewhere.test/');
  click('Leave');
  const condition = ['IF assertion', 'Leave', 'conditional_else', 'conditional_end'];
  expect(steps()).toEqual(['Pay', 'Pay', 'Cart', ...condition]);

  trainer.dispatch(goToStep([0]));
  // Both are sent while Cart runs. Cart is still finished, and the next play goes on behind it.
  const pause = [pausePlay(), backgroundPausePlay()];
  const paused = await play(step => step === 'Cart' && pause.forEach(trainer.dispatch));
  expect(paused).toEqual(['Pay', 'Pay', 'Cart']);
  // Continues with the condition, which fails, so Leave is skipped and the run passes through the
  // else and the end.
  expect(await play()).toEqual(condition.filter(step => step !== 'Leave'));
  trainer.dispatch(goToStep([0]));
  // Stopping during the first step lets that step finish and starts no other.
  expect(await play(() => trainer.dispatch(stopPlay()))).toEqual(['Pay']);

  await save();
  // Leave is stored although no run has reached it: a save takes what was recorded, not what was
  // played.
  expect([await stored(), isUnsaved()]).toEqual([['Pay Pay Cart Leave'], false]);
  trainer.dispatch(deleteStep([0]));
  expect(isUnsaved()).toBe(true);
  await save();
  expect([await stored(), isUnsaved()]).toEqual([['Pay Cart Leave'], false]);
});

test('a flow that repeats is played as often as it says, and stays so when the test is saved', async () => {
  await begin();
  for (const text of ['Next', 'Buy', 'Home']) click(text);
  // Next and Buy are selected and become a flow of their own; Home stays outside it.
  for (const stepIndex of [[0], [1]]) trainer.dispatch(selectStepForBulkAction({ stepIndex }));
  await trainer.dispatch(createFlow({ description: 'Shopping' }));
  await save();
  const { id } = session().journey;
  // Set at the service directly and after the save, so the session learns of the two rounds only
  // when the test is opened again.
  const iterations = { 0: { iteration_type: 'fixed', iteration_value: '2' } };
  await service.api.tests.updateTest(id!, { iterations } as never);

  await edit(id!);
  // The flow shows as a single step, and its clicks appear only when it is played.
  expect(steps()).toEqual(['execute_flow', 'Home']);
  expect(await play()).toEqual(['Next', 'Buy', 'Next', 'Buy', 'Home']);
  // A second run from the start has to give two rounds again, so the rounds of the first run must
  // not count towards it.
  trainer.dispatch(goToStep([0]));
  expect(await play()).toEqual(['Next', 'Buy', 'Next', 'Buy', 'Home']);
  // Removes Home, so that there is something to save; the repetition has to outlast that save.
  trainer.dispatch(deleteStep([1]));
  await save();
  expect(await service.api.tests.getTest(id!)).toMatchObject({ iterations });
});

test('what others save is not lost, and each branch has the test as it was saved there', async () => {
  await begin();
  click('Mine');
  await save();
  const { id, flows } = session().journey;
  const theirs = { script: 'find_one({tag_name: "button", text: "Theirs"}).click()' };
  // Both writes go past the session, which still takes its own flow and test for the newest.
  await service.api.flows.updateFlow(flows[0]!, theirs);
  await service.api.tests.updateTest(id!, { name: 'Theirs' });
  click('More');
  await save();
  // The save opens the conflict window and leaves the others' script in place.
  expect([opened.mock.calls, await stored()]).toEqual([[['open-save-conflict']], ['Theirs']]);
  // The user's decision to go on: now the session's steps replace what the others stored.
  await trainer.dispatch({ type: 'B_SAVE_OVER_CONFLICT' });
  expect(await stored()).toEqual(['Mine More']);

  // Sale is recorded and saved on the new branch only, so master must come back without it and
  // sale with it.
  await trainer.dispatch(createBranchAndSwitch('sale'));
  click('Sale');
  await save();
  await trainer.dispatch(switchBranch({ name: 'master' }));
  expect(steps()).toEqual(['Mine', 'More']);
  await trainer.dispatch(switchBranch({ name: 'sale' }));
  expect([steps(), isUnsaved()]).toEqual([['Mine', 'More', 'Sale'], false]);
  // Closing ends the training, which empties the window's list of steps. The session is closed
  // once, although closing itself dispatches the end of the training again.
  await save(SAVE_AND_CLOSE);
  expect([closeSession.mock.calls.length, steps()]).toEqual([1, []]);
});
