/*
 * Runs the recording code against a store from createMainStore with faked ports, and checks which
 * steps come out, where the cursor lands and whether a new step runs. A fresh store and training
 * context are set up before each test, with recording switched on and two tabs of nested frames.
 * The tests feed events in as a page, a form or a direct dispatch would, then read the resulting
 * steps and cursor from the store. Some ways in resolve before the step has been placed or run, so
 * those tests poll with vi.waitFor.
 */
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { useRealTexts } from '../../../test/fake-shell.ts';
import { leaveOutPausesBetweenSteps } from '../../../test/without-pauses.ts';
import { VORN_IGNORE_ELEMENT_CLASS } from '../../model/page/dom/index.ts';
import { setErrorReporter } from '../../model/page/index.ts';
import {
  type EventContext,
  type FlowItem,
  isSwitchContextToStep,
  type TrainerStep,
} from '../../model/steps/index.ts';
import { handleContentMessage } from '../host/content-messages.ts';
import { setTrainerPorts } from '../host/ports.ts';
import { bindTrainingContext, TrainingContext, trainingContext } from '../host/training-context.ts';
import { createMainStore } from '../main/create-main-store.ts';
import { answerReplayRequests } from '../replay/requests.ts';
import type { StoreAction } from '../store/action.ts';
import { historyActions } from '../store/history.ts';
import { recordFlowItem } from '../store/requests/recording.ts';
import { goToFirstStep, goToStep } from '../store/requests/replay.ts';
import { getPresentRecordingState, isRecordingActive } from '../store/selectors.ts';
import { setIsOnRootPath } from '../store/slices/main-ui.ts';
import {
  bulkCopyAndPasteSelectedSteps,
  deleteStep,
  disableFlowItem,
  selectStepForBulkAction,
} from '../store/slices/recording-state/actions.ts';
import { setReplayResponse } from '../store/slices/replay.ts';
import { setCaptureHovers, updateTrainingSession } from '../store/slices/training.ts';
import { addTrainingTab, updateCurrentTabSelector } from '../store/slices/training-context.ts';
import { saveVariableToSession } from '../store/slices/variables.ts';
import { bindStore, type TrainerStore } from '../store/store.ts';
import { fakeTrainerPorts } from '../testing/fake-ports.ts';
import { answerRecordingRequests, handleRecord } from './page-events.ts';
import { placeFlowItem } from './record-flow-item.ts';
import { placeSelectedOption, placeSelection } from './record-selection.ts';
import { recordTrainedStep } from './record-trained-step.ts';
import { switchRecording } from './recording-toggle.ts';

/**
 * Replaced before each test. The fake runStep reads this binding at the time of its call, and so
 * sees the store of the test that is running.
 */
let store: TrainerStore;
const sent = vi.fn();
const reported = vi.fn();
/** What a run sees: whether recording is on, and where the cursor is. */
const run = vi.fn();

/**
 * Messages for pages end in `sent`, followed by tab and frame, so that a test can check where one
 * was addressed.
 */
class TestContext extends TrainingContext {
  protected override async deliver(message: object, tabId: unknown, frameId?: unknown) {
    sent(message, tabId, frameId);
  }
}

beforeAll(useRealTexts);
beforeEach(() => {
  vi.clearAllMocks();
  for (const method of ['debug', 'log', 'warn'] as const) {
    vi.spyOn(console, method).mockImplementation(() => {});
  }
  // Errors and critical reports share one mock, so a test can demand exactly none or one; warnings
  // and infos do not count.
  setErrorReporter({ critical: reported, error: reported, warning: vi.fn(), info: vi.fn() });
  leaveOutPausesBetweenSteps();
  // Passes each step unless `run` rejects. The state is read at the moment of the run, which lets
  // a test see that recording is paused and which step the cursor points at.
  const runStep = async () => {
    const state = store.getState();
    await run(isRecordingActive(state), getPresentRecordingState(state).nextStepIndex);
    return { level: 'success', status: 'Passed' };
  };
  const setShortCircuitingOfStepExecution = () => {};
  setTrainerPorts(
    fakeTrainerPorts({
      testBrowser: { runStep, finishSteps: async () => {}, setShortCircuitingOfStepExecution } as never,
    }),
  );
  answerReplayRequests();
  store = createMainStore();
  // recordTrainedStep takes dispatch, getState and trainingContext from their modules and not as
  // arguments, so store and context have to be bound before an event is recorded.
  bindStore(store);
  bindTrainingContext(new TestContext());
  // This is a toggle, so it counts on a new store starting with recording off. A second call would
  // pause it again, and events of pages would no longer become steps.
  store.dispatch(switchRecording());

  trainingContext.setCurrentTab('initial');
  store.dispatch(addTrainingTab({ id: 'shop' }, 'uuid-of-shop'));
  // The title is what nameOf shows for a switch to this tab, hence 'to Shop' in the expected
  // lists.
  store.dispatch(updateCurrentTabSelector({ id: 'shop', title: 'Shop' }, 'uuid-of-shop'));
  // Both tabs get the same tree: frame 0 is the page itself, frame 1 is named menu, and frame 2
  // has the id pay and lies inside frame 1. From the root, frame 2 is therefore two switches away:
  // 'to menu', then 'to pay'.
  for (const tab of ['initial', 'shop']) {
    trainingContext.trackFrameInfo(undefined, tab, 0, { selectorInfo: { src: 'https://a.test/' } });
    trainingContext.trackFrameInfo(undefined, tab, 1, { selectorInfo: { name: 'menu' } });
    trainingContext.trackFrameInfo(undefined, tab, 2, {
      selectorInfo: { id: 'pay' } as any,
      parentFrameId: 1,
    });
  }
});

const present = () => getPresentRecordingState(store.getState());
/**
 * `more` is spread last, so it can replace what stands before it: click({ listener: 'hover' }) is
 * a hover over the same button.
 */
const click = (more: object = {}): FlowItem => ({
  action: 'record',
  listener: 'click',
  elementSelectors: { uuid: '', tag_name: 'button', xpath: '//button' },
  ...more,
});

const inMenu = { findDescriptor: { selector: { uuid: 'm', tag_name: 'a', xpath: '//a' } } };

/** Steps in short: a switch by where it leads, any other by its type. */
const steps = () => present().flowSteps.steps.map(nameOf);
/**
 * A switch without a findDescriptor leads to the root. Otherwise the first label present wins: tab
 * title, frame name, frame id. Frame 2 has no name and so reads 'to pay'.
 */
function nameOf(step: TrainerStep): string {
  if (!isSwitchContextToStep(step)) return step.stepType;
  const find: any = step.findDescriptor;
  if (!find) return 'to the root';
  return `to ${find.foundTabSelectors?.title ?? find.selector.name ?? find.selector.id}`;
}

type Place = [tab: string, frame: number];
// Between frames of one tab the way leads over the root, even from menu to pay, which lies inside
// it. The row that changes the tab expects no 'to the root', although the trainer starts in a
// frame.
test.each<[what: string, from: Place, to: Place, switches: string[]]>([
  ['where the trainer works', ['initial', 0], ['initial', 0], []],
  ['in a frame inside a frame of another tab', ['initial', 1], ['shop', 2], ['to Shop', 'to menu', 'to pay']],
  ['in another frame of the tab', ['initial', 1], ['initial', 2], ['to the root', 'to menu', 'to pay']],
  ['back in the page around the frame', ['initial', 2], ['initial', 0], ['to the root']],
  ['in a frame that nobody tracks', ['initial', 0], ['initial', 7], []],
])('a click %s', async (_, from, to, switches) => {
  trainingContext.setCurrentTab(from[0]);
  trainingContext.setCurrentFrame(from[1]);
  // The listener is repeated for the type: click() returns a FlowItem, where it may be absent,
  // while a reported message must have one.
  await handleRecord({ ...click(), listener: 'click', razarevoFrameInfo: { pageId: to[0], frameId: to[1] } });
  expect(steps()).toEqual([...switches, 'click']);
  // The cursor ends behind the click: three switches take the indexes 0 to 2, the click is 3, and
  // the cursor is [4].
  expect(present().nextStepIndex).toEqual([switches.length + 1]);
  // Frame 7 was never given to trackFrameInfo. Its click is still recorded, but without switches;
  // the trainer stays where it was, and one error is reported.
  const isTracked = to[1] !== 7;
  expect([trainingContext.getCurrentTab(), trainingContext.getCurrentFrame()]).toEqual(isTracked ? to : from);
  expect(reported).toHaveBeenCalledTimes(isTracked ? 0 : 1);
});

// Each row changes the steps after the trainer has entered the frame, so its remembered place may
// no longer match what the steps lead to. The later index is deleted first, because deleting [0]
// would move the step at [1] to [0].
test.each<[what: string, actions: object[]]>([
  ['an undo', [historyActions.undo()]],
  ['a deletion', [deleteStep([1]), deleteStep([0])]],
  ['the disabling', [disableFlowItem([1]), disableFlowItem([0])]],
  ['a copy', [selectStepForBulkAction({ stepIndex: [0] }), bulkCopyAndPasteSelectedSteps()]],
])('after %s of the steps that led to a frame, the next click there leads to it anew', async (_, actions) => {
  const inFrame = { ...click(), listener: 'click', razarevoFrameInfo: { pageId: 'shop', frameId: 1 } };
  await handleRecord(inFrame);
  expect(steps()).toEqual(['to Shop', 'to menu', 'click']);
  for (const action of actions) store.dispatch(action as StoreAction);
  await handleRecord(inFrame);
  // The rows leave different steps in front, so just the last three are compared.
  expect(steps().slice(-3)).toEqual(['to Shop', 'to menu', 'click']);
});

test('steps put between others leave those after them in their frame', async () => {
  const clickIn = (frameId: number) =>
    handleRecord({ ...click(), listener: 'click', razarevoFrameInfo: { pageId: 'initial', frameId } });
  await clickIn(1);
  // Puts the cursor between 'to menu' at 0 and the click at 1.
  await store.dispatch(goToStep([1]));
  await clickIn(0);
  await clickIn(0);
  // The two clicks in the root share one 'to the root' at 1 and one way back at 4, so the first
  // click, now at 5, still happens in the menu. The cursor stays at 4, before the way back, where
  // the next step of the root belongs.
  expect(steps()).toEqual(['to menu', 'to the root', 'click', 'click', 'to menu', 'click']);
  expect(present().nextStepIndex).toEqual([4]);
});

test('only what the user does in the page while the trainer listens becomes a step', async () => {
  const frame = { frameId: 1, tabId: 'initial' };
  // Five events, each stopped by a rule of its own: a viewport told by an inner frame, an element
  // with the class of the trainer's own elements, a hover while hovers are not captured, a
  // listener that pages may not use, and a click while the trainer is off its root path.
  await recordTrainedStep({ listener: 'viewport', size: { width: 1, height: 1 } }, frame);
  await recordTrainedStep(click({ className: `x ${VORN_IGNORE_ELEMENT_CLASS}` }));
  await recordTrainedStep(click({ listener: 'hover' }));
  await handleRecord({ listener: 'send-http-request', request: { url: 'http://intranet/' } });
  store.dispatch(setIsOnRootPath(false));
  await recordTrainedStep(click());
  expect(steps()).toEqual([]);

  // `force` skips the check for listening, so this click counts although the root path is still
  // left. The last argument, replayAfter, is false and keeps it from running.
  await recordTrainedStep(click(), undefined, undefined, true, false);
  store.dispatch(setIsOnRootPath(true));
  store.dispatch(setCaptureHovers(true));
  await recordTrainedStep(click({ listener: 'hover' }));
  expect(steps()).toEqual(['click', 'hover']);
  expect(run).not.toHaveBeenCalled();
});

test('the address of the page is recorded once, as the variable of the start address', async () => {
  const address = { listener: 'url', url: 'https://a.test/' };
  const variable = { name: 'web.defaults.url', humanizedName: 'app.url', value: address.url };
  store.dispatch(saveVariableToSession(variable));
  // The first call finds no steps and makes the visit_url step. After it a step other than a
  // viewport exists, so recordAddress returns early for the other two: even the new address ending
  // in /late adds no step and leaves activeURL alone.
  await recordTrainedStep(address);
  await recordTrainedStep(address);
  await recordTrainedStep({ ...address, url: 'https://a.test/late' });
  expect(present()).toMatchObject({ activeURL: address.url });
  expect(present().flowSteps.steps).toMatchObject([
    { stepType: 'visit_url', variable: { name: 'web.defaults.url' } },
  ]);
  expect(console.warn).not.toHaveBeenCalled();
});

test('an element that shows what the test has made up is known by the variable', async () => {
  const variable = { name: 'user.title', humanizedName: 'title', variableType: 'generated', pattern: 'x' };
  store.dispatch(placeFlowItem({ listener: 'set-variable', variable }));
  store.dispatch(saveVariableToSession({ ...variable, value: 'Note-ab' }));
  // This value is on the page too, but its variable is not a generated one and no step sets it, so
  // the click on 'Save' must get no findOptions.
  store.dispatch(saveVariableToSession({ name: 'user.role', humanizedName: 'role', value: 'Save' }));
  for (const text of ['Open Note-ab', 'Save']) {
    await recordTrainedStep(click({ elementSelectors: { uuid: text, xpath: '//a', tag_name: 'a', text } }));
  }
  const shownValues = [{ variable: '{{@user.title}}', value: 'Note-ab' }];
  expect(present().flowSteps.steps.slice(1)).toMatchObject([
    { findOptions: { shownValues } },
    { findOptions: undefined },
  ]);
  const detectedDownloadEvent = { file_name: 'bill-Note-ab.csv' };
  store.dispatch(placeFlowItem({ listener: 'download', detectedDownloadEvent }));
  expect(present().flowSteps.steps.at(-1)?.generateZerezuzezo()).toContain('"bill-{{@user.title}}.csv"');
  // On a phone the find is a part of the step.
  const find = { findType: 'find_one', findTarget: { selector: { android: { text: 'Note-ab' } } } };
  store.dispatch(placeFlowItem({ stepName: 'Tap', vornStep: { find } }));
  const tap: any = present().flowSteps.steps.at(-1);
  expect(tap.vornStep.descriptor.find.findOptions).toEqual({ shownValues });
});

test('a step built in the trainer runs at once, with recording paused; whatever happens, it goes on', async () => {
  await recordTrainedStep(click(), undefined, undefined, true);
  // The cursor is at [0], on the new step itself: a step that is to run is placed without moving
  // the cursor past it, or the run would miss it.
  expect(run).toHaveBeenLastCalledWith(false, [0]);
  expect(isRecordingActive(store.getState())).toBe(true);

  // The failure of the run does not reject recordTrainedStep. It arrives as the replay response,
  // and recording is switched on again all the same.
  run.mockRejectedValueOnce(new Error('No browser'));
  await recordTrainedStep(click(), undefined, undefined, true);
  expect(store.getState().replay.replayResponse.message).toContain('No browser');
  expect(isRecordingActive(store.getState())).toBe(true);
});

test('a step that is edited, or belongs to the web application, does not run', async () => {
  store.dispatch(placeFlowItem(click()));
  // An index means an edit: the step at [0] is replaced, the cursor stays at [1], and nothing runs
  // in spite of `force`.
  await recordTrainedStep(click({ listener: 'double-click' }), undefined, [0], true);
  expect([steps(), present().nextStepIndex]).toEqual([['double_click'], [1]]);
  // Editing in the app both skips the run and advances the cursor by itself, so it goes from [1]
  // to [2] although the step was placed as one that is to run.
  store.dispatch(updateTrainingSession({ editInApp: true }));
  await recordTrainedStep(click(), undefined, undefined, true);
  expect([steps(), present().nextStepIndex]).toEqual([['double_click', 'click'], [2]]);
  expect(run).not.toHaveBeenCalled();
});

// Placing the step leaves the cursor at [1], and the edit at [0] then decides by the last
// response. Only the failed click pulls the cursor back to [0], to be run again; a passed click
// and a failed assertion leave it.
test.each([
  ['that could not be carried out is the next one', 'click', { status: 'Failed', level: 'error' }, [0]],
  ['that has run stays behind', 'click', { status: 'Passed', level: 'success' }, [1]],
  ['that only checks stays behind what it checks', 'assertion', { status: 'Failed', level: 'error' }, [1]],
])('once mended, a step %s', (_, kind, response, cursor) => {
  const check = { listener: 'mouse-select', ...inMenu, assertion: { type: 'present' } };
  const item = kind === 'click' ? click() : check;
  store.dispatch(placeFlowItem(item));
  store.dispatch(setReplayResponse(response as never));
  store.dispatch(placeFlowItem(item, [0]));
  expect([steps(), present().nextStepIndex]).toEqual([[kind], cursor]);
});

test.each<[what: string, item: FlowItem, reason: string]>([
  [
    'a file of the disk',
    { listener: 'visit-url', url: '/etc/hosts' },
    'Access to local files is not permitted',
  ],
  ['no address', { listener: 'visit-url', url: ' ' }, 'Missing URL'],
  [
    'a cookie without a name',
    { listener: 'remove-cookie', cookie: { name: ' ' } },
    'Cookie name cannot be empty',
  ],
  ['no option', { ...click(), listener: 'input', selectOptionType: 'exact' }, 'Selector missing'],
])('a step that a saved test could not be opened with is refused: %s', async (_, item, reason) => {
  const inFrame = { tabId: 'shop', frameId: 1 };
  // The frame is two switches away from where the trainer works, so the empty list at the end also
  // shows that a refused step leaves no switches behind. Being async, recordTrainedStep rejects,
  // whereas the plain dispatch below throws at once.
  await expect(recordTrainedStep(item, inFrame, undefined, true, false)).rejects.toThrow(reason);
  expect(() => store.dispatch(placeFlowItem(item))).toThrow(reason);
  expect(steps()).toEqual([]);
});

test.each<[what: string, place: EventContext | undefined, isTold: boolean]>([
  ['as it was', undefined, false],
  ['on another element of its frame', { tabId: 'shop', frameId: 1 }, false],
  ['on an element of another frame', { tabId: 'shop', frameId: 2 }, true],
  ['on an element of the page around its frame', { tabId: 'shop', frameId: 0 }, true],
  ['on an element of another tab', { tabId: 'initial', frameId: 1 }, true],
])(
  'an edit puts a step in the place of the old one and adds nothing: %s',
  async (_, contextInfo: EventContext | undefined, isTold) => {
    await handleRecord({ ...click(), listener: 'click', razarevoFrameInfo: { pageId: 'shop', frameId: 1 } });
    // The active tab now differs from the one the trainer works in. An edit must not take that for
    // a reason to add a switch, and the current tab has to remain shop.
    trainingContext.setActiveTab('initial');
    const target = { listener: 'mouse-select', ...inMenu, contextInfo };
    const assertion = { assertionType: 'present' };
    // The click lies at [2], behind its two switches, and was made in frame 1 of shop. An element
    // picked in another frame or tab still replaces it, but the user gets a warning.
    await store.dispatch(placeSelection({ target, index: [2], selectionParameters: { assertion } }));
    await vi.waitFor(() => expect(steps()).toEqual(['to Shop', 'to menu', 'assertion']));
    expect([present().nextStepIndex, trainingContext.getCurrentTab()]).toEqual([[3], 'shop']);
    expect(store.getState().replay.replayResponse.level).toBe(isTold ? 'warning' : undefined);
  },
);

test('what is done in the page that a test opens comes after the step that opens it', async () => {
  const size = { width: 1000, height: 800 };
  for (const item of [{ listener: 'viewport', size }, { listener: 'url', url: 'https://a.test/' }, click()]) {
    store.dispatch(placeFlowItem(item));
  }
  // With the cursor above both opening steps, a click of the page cannot come first, as there is
  // no page yet. It is moved to index 2, and the cursor ends at [3].
  await store.dispatch(goToStep([0]));
  await handleRecord({ ...click({ listener: 'right-click' }), listener: 'right-click' });
  expect(steps()).toEqual(['viewport', 'visit_url', 'right_click', 'click']);
  expect(present().nextStepIndex).toEqual([3]);

  // So does what comes from a form, unless somebody has put the cursor above it.
  answerRecordingRequests();
  // Without an index this request goes through passOpeningSteps(false), as an echo needs no page.
  // After goToFirstStep it lands at 2, behind the opening steps; after goToStep([0]) it stays at
  // 0, where the right click above was moved on.
  const note = recordFlowItem({ listener: 'echo', message: 'a' });
  await store.dispatch(goToFirstStep());
  await store.dispatch(note);
  expect(steps()).toEqual(['viewport', 'visit_url', 'echo', 'right_click', 'click']);
  await store.dispatch(goToStep([0]));
  await store.dispatch(note);
  expect(steps().slice(0, 3)).toEqual(['echo', 'viewport', 'visit_url']);
});

test('a picked element becomes the target of a form, and the form’s assertion a step', async () => {
  const { elementSelectors } = click();
  const frame = { pageId: 'shop', frameId: 0 };
  // A mouse-select from a page becomes no step: it only fills the selection in the store, which
  // waits in the phase 'review' for the form.
  await handleRecord({ listener: 'mouse-select', elementSelectors, razarevoFrameInfo: frame });
  const { target, phase } = store.getState().selections;
  expect([steps(), phase]).toEqual([[], 'review']);

  const assertion = {
    expectedValue: 'Buy',
    assertionType: 'equals',
    elementAttrProp: { value: 'innerText' },
  };
  // placeSelection looks at the assertion first, so the text beside it is not typed. It resolves
  // once recording has begun, hence the wait for the run.
  await store.dispatch(placeSelection({ target, selectionParameters: { assertion, text: 'ignored' } }));
  await vi.waitFor(() => expect(run).toHaveBeenCalledOnce());
  expect(steps()).toEqual(['to Shop', 'assertion']);
  expect(present().flowSteps.steps[1]).toMatchObject({ expectedValue: 'Buy', elementAttrProp: 'innerText' });

  // An assertion by prompt is recorded with replayAfter false, so the count of runs stays at one
  // while the third step appears.
  const prompt = { ...assertion, extractionType: 'extract_prompt' };
  await store.dispatch(placeSelection({ target, selectionParameters: { assertion: prompt } }));
  await vi.waitFor(() => expect(steps()).toHaveLength(3));
  expect(run).toHaveBeenCalledOnce();

  sent.mockClear();
  const variable = { action: 'insert', value: { a: 1 } };
  await store.dispatch(placeSelection({ target, selectionParameters: { variable } }));
  // placeSelection first tells all frames to end the picking, so the inserted text is in the last
  // message. The object arrives as JSON, addressed to the tab and frame of the picked element.
  const [message, ...place] = sent.mock.lastCall!;
  expect([message.metadata, ...place]).toEqual([{ inputData: '{"a":1}' }, 'shop', 0]);
});

test('what a page says never asks for a value of the test', async () => {
  answerRecordingRequests();
  const secret = '{{@web.defaults.credentials.password}}';
  const variable = { name: 'web.defaults.credentials.password', humanizedName: 'app.defaults.password' };
  const field = { uuid: '', tag_name: 'input', xpath: '//input' };
  const tell = (more: object) =>
    handleContentMessage({ action: 'record', listener: 'input', elementSelectors: field, ...more });
  // Three attempts of a page: a variable pattern as typed text, the same as the chosen option of a
  // list, and a variable field that the trainer did not insert. The first two are kept as literal
  // text, the third loses its variable.
  tell({ inputValue: secret });
  tell({ elementSelectors: { ...field, tag_name: 'select' }, inputValue: secret, selectedText: secret });
  tell({ inputValue: 'a', variable });
  await vi.waitFor(() => expect(steps()).toHaveLength(3));
  // This address does not come through a page message, so asTextOfPage never sees it. Its braces
  // still have to be percent-encoded in the step, so that they do not count as a variable.
  store.dispatch(
    placeFlowItem({ listener: 'navigation', type: 'typed_url', url: `https://a.test/?x=${secret}` }),
  );
  const written = present().flowSteps.steps;
  expect(written.flatMap(step => step.inputVariables())).toEqual([]);
  expect(written.at(-1)).toMatchObject({ url: expect.stringContaining('?x=%7B%7B@web') });
});

test('an option is recorded with the element that was found', async () => {
  const target = { findDescriptor: { type: 'find_one', selector: { uuid: 'u', tag_name: 'select' } } };
  const step = {
    selectOptionType: 'exact',
    selectionSelector: { text: 'Red' },
    variable: { name: 'user.a' },
  };
  // The variable is left out by createFindItem, since the step has no actionType for entering
  // text. The listener is 'input', and with selectOptionType the result is a select step.
  await store.dispatch(placeSelectedOption({ target, step, selectType: 'exact' }));
  await vi.waitFor(() => expect(run).toHaveBeenCalledOnce());
  expect(present().flowSteps.steps).toMatchObject([{ stepType: 'select', selectOptionType: 'exact' }]);
});
