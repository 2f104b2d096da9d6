/*
 * Exercises the editing thunks on a real store with the features registered, while the service,
 * the test browser, the trainer window and the delivery to the pages are faked. The setup before a
 * test installs the ports, then creates the store and the training context, registers the features
 * and starts a session with a tab. The tests dispatch what a form would dispatch and read steps
 * and slices back; what leaves the store is seen in `runStep`, `toPages`, `track` and the service
 * mocks.
 */
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { useRealTexts } from '../../../test/fake-shell.ts';
import { setErrorReporter } from '../../model/page/index.ts';
import { type AssertStep, EvaluateJSStep } from '../../model/steps/index.ts';
import { setTrainerPorts } from '../host/ports.ts';
import { bindTrainingContext, TrainingContext } from '../host/training-context.ts';
import { createMainStore } from '../main/create-main-store.ts';
import { features } from '../main/features.ts';
import { unpauseRecording } from '../recording/recording-toggle.ts';
import type { StoreAction } from '../store/action.ts';
import { createAssertionAgainstFindDescriptor, editAssertionStep } from '../store/actions/assertions.ts';
import { saveEditEmailSelector } from '../store/actions/emails.ts';
import {
  highlightRepeatedElements,
  skipRepeatedElementConfiguration,
  submitRepeatedElementConfiguration,
} from '../store/actions/find-configuration.ts';
import { saveFindOneStep } from '../store/actions/finds.ts';
import { saveRequestStep } from '../store/actions/http-steps.ts';
import { cancelSetFilesStep } from '../store/actions/set-files.ts';
import { saveAndLoadSnippet, saveJavascriptStep, testCurrentCode } from '../store/actions/snippets.ts';
import { updateSearchStepsTableStateAction } from '../store/actions/step-search.ts';
import { saveCreateVariableStep } from '../store/actions/variables.ts';
import { CoreTrainerApis } from '../store/apis/standalone-app-apis.ts';
import { recordFlowItem } from '../store/requests/recording.ts';
import {
  getNextStepIndex,
  getPresentRecordingState,
  getRecordedSteps,
  getVariables,
} from '../store/selectors.ts';
import {
  backgroundCreateDatabaseQueryExecution,
  backgroundGetDatabaseQueryExecution,
  stopPollingQueryExecution,
} from '../store/slices/database-connection.ts';
import { backgroundRequestSessionEmails } from '../store/slices/emails.ts';
import { recordHovers } from '../store/slices/hover.ts';
import { setConditionalWrapState } from '../store/slices/recording-state/conditionals.ts';
import { activateSelection, promptSelectionIntent, setSelectionTarget } from '../store/slices/selections.ts';
import { setCaptureHovers, updateTrainingSession } from '../store/slices/training.ts';
import { bindStore, type TrainerStore } from '../store/store.ts';
import { fakeTrainerPorts } from '../testing/fake-ports.ts';

let store: TrainerStore;
const track = vi.fn();
const runStep = vi.fn();
const toPages = vi.fn();
const reported = vi.fn();
/**
 * Holds the service methods that these tests reach. The mocks are reset before a test, so a test
 * has to give the answers it needs.
 */
const service = {
  mailboxs: { createMailboxAddress: vi.fn() },
  executionInputs: { queryExecutionInputs: vi.fn() },
  snippets: { createSnippet: vi.fn(), updateSnippet: vi.fn() },
  databaseQueryExecutions: { runDatabaseQuery: vi.fn(), getQueryExecution: vi.fn() },
};

/**
 * Replaces the last step, the delivery to the pages: the message is noted in `toPages` and
 * answered with an empty object. The rest of the context stays real.
 */
class TestContext extends TrainingContext {
  protected override async deliver(message: object) {
    toPages(message);
    return {};
  }
}

beforeAll(useRealTexts);
beforeEach(() => {
  vi.resetAllMocks();
  for (const level of ['debug', 'log', 'error'] as const) vi.spyOn(console, level).mockReturnValue();
  // All levels share one mock, so a test can tell that something was reported but not how severe
  // it was.
  setErrorReporter({ critical: reported, error: reported, warning: reported, info: reported });
  setTrainerPorts(
    fakeTrainerPorts({
      track,
      service: { api: async () => service } as never,
      testBrowser: {
        runStep,
        finishSteps: async () => {},
        setShortCircuitingOfStepExecution: () => {},
      } as never,
      trainerWindow: {
        send: () => true,
        focus: () => {},
        uiLoaded: () => {},
        closeSecondaryWindow: () => {},
      } as never,
    }),
  );
  store = createMainStore();
  bindStore(store);
  bindTrainingContext(new TestContext());
  for (const register of features) register();
  // The id has ten characters on purpose: the service is expected to get the first eight,
  // `01234567`, as the context. The organization `w` comes back as the workspace.
  store.dispatch({
    type: 'INITIALIZE_TRAINING_SESSION',
    trainingSessionState: {
      trainingSession: {
        ...store.getState().training.trainingSession,
        id: '0123456789',
        organizationId: 'w',
      },
    },
  });
  // The same tab id stands in `inFrame` further down, so picked elements belong to the current
  // tab.
  store.dispatch({ type: 'SET_CURRENT_TAB', tabId: 'initial' });
  store.dispatch({ type: 'SET_ACTIVE_TAB', tabId: 'initial' });
});

/**
 * Takes plain objects and thunks alike and returns `any`, which spares the tests a cast for each
 * form's data.
 */
const dispatch = (action: unknown): any => store.dispatch(action as StoreAction);
const steps = () => getRecordedSteps(store.getState());
const types = () => steps().map(({ stepType }) => stepType);

test('a script step takes up the wish for a condition, runs at once and closes its form', async () => {
  // The wish is set before the save and concerns the next step: one saved script becomes three
  // steps, as the else and the end come with it.
  dispatch(setConditionalWrapState('IF'));
  await dispatch(saveJavascriptStep({ body: 'MQ==' }));
  expect(types()).toEqual(['evaluate-js', 'conditional_else', 'conditional_end']);
  // Saving does not wait for the run, hence the wait here.
  await vi.waitFor(() => expect(runStep).toHaveBeenCalledExactlyOnceWith(steps()[0], false));
  // The wish has been used up; otherwise the next step would open a condition too.
  expect(getPresentRecordingState(store.getState()).wrapNextStepInConditional).toBe(false);

  // With `editInApp` set, saved steps are recorded but not run, so `runStep` keeps its single
  // call.
  dispatch(updateTrainingSession({ editInApp: true }));
  // The index replaces the step at `[0]`, while the save without one adds a step: three steps stay
  // three, then become four.
  await dispatch(saveJavascriptStep({ body: 'Mg==' }, undefined, [0]));
  await dispatch(saveJavascriptStep({ body: 'Mw==' }));
  expect(runStep).toHaveBeenCalledOnce();
  expect(steps()).toHaveLength(4);
});

test('an edited condition stays the condition that it was, whatever its form knows of it', async () => {
  // The first round records a condition with its else and end, the second adds an ELSEIF step
  // behind the first: four steps, with the two conditions at `[0]` and `[1]`.
  for (const wrapNextStepInConditionalType of ['IF', 'ELSEIF']) {
    const wish = { wrapNextStepInConditional: true, wrapNextStepInConditionalType };
    await dispatch(recordFlowItem({ listener: 'evaluate-js-snippet', snippet: { body: 'MQ==' }, ...wish }));
  }
  const variable = { name: 'user.a', humanizedName: 'a' };
  const check = { listener: 'assert-variable', variable, assertion: { type: 'present' } };
  // Neither this edit nor the next one mentions a condition. The new steps must take it over from
  // the ones they replace, even where the step type changes.
  await dispatch(recordFlowItem(check, [0]));
  await dispatch(saveJavascriptStep({ body: 'Mg==' }, [], [1]));
  expect(types()).toEqual(['assert-variable', 'evaluate-js', 'conditional_else', 'conditional_end']);
  expect(steps()[0]).toMatchObject({ wrapInConditional: true, wrapInConditionalType: 'IF' });
  expect(steps()[1]).toMatchObject({ wrapInConditional: true, wrapInConditionalType: 'ELSEIF' });
});

test('the wish for a condition ends with the step that fulfils it', async () => {
  // The condition is named twice: as a wish in the state and in the fields of the step below.
  dispatch(setConditionalWrapState('IF'));
  const findDescriptor = { type: 'find_first', primarySelectors: { css_query: 'td' } };
  const check = {
    stepType: 'assertion',
    findDescriptor,
    wrapInConditional: true,
    wrapInConditionalType: 'IF',
  };
  // The step brings its own condition, and saving it must clear the wish in the state as well.
  await dispatch(saveFindOneStep(check, undefined, undefined, 'Custom Find Form'));
  await dispatch(saveJavascriptStep({ body: 'MQ==' }));
  // The script lands between the check and the else, inside the branch, and opens no second
  // condition.
  expect(types()).toEqual(['assertion', 'evaluate-js', 'conditional_else', 'conditional_end']);
  expect(steps()[1]).toMatchObject({ wrapInConditional: false });
});

test('a mailbox variable is there with its address once the service has made it', async () => {
  service.mailboxs.createMailboxAddress.mockResolvedValue({ email_address: 'a@mail.test' });
  const variable = {
    name: 'user.mail',
    humanizedName: 'mail',
    variableType: 'vornMailbox',
    flowStepIndex: [0],
  };
  // The save ends with the step recorded; the address may come later, so the value is waited for
  // separately.
  await dispatch(saveCreateVariableStep(variable));
  expect(types()).toEqual(['create_variable']);
  await vi.waitFor(() => expect(getVariables(store.getState())['user.mail']?.value).toBe('a@mail.test'));
  expect(service.mailboxs.createMailboxAddress).toHaveBeenCalledWith({
    workspace_id: 'w',
    context_id: '01234567',
  });
  // The cursor stands behind the new step.
  expect(getNextStepIndex(store.getState())).toEqual([1]);

  // From here on the service refuses, and the same variable is saved once more.
  service.mailboxs.createMailboxAddress.mockRejectedValue(new Error('offline'));
  await dispatch(saveCreateVariableStep(variable));
  // The callback gives the whole state as soon as a message has a level, so the wait and the read
  // see the same state.
  const { replay } = await vi.waitUntil(
    () => store.getState().replay.replayResponse.level && store.getState(),
  );
  // The message uses the readable name `mail`, not `user.mail`.
  expect(replay.replayResponse.message).toBe('The service gave no address for "mail".');
});

test('a request step goes in at the cursor, its variables into the session', async () => {
  // The stub lasts for the save alone. It is taken away before the expectations, so one that fails
  // cannot leave it to later tests.
  vi.stubGlobal('window', { desktopApi: { send: vi.fn() } });
  await dispatch(saveRequestStep([0], true, { url: '/' }, {}, [], [{ name: 'token' }]));
  vi.unstubAllGlobals();
  expect(types()).toEqual(['send-http-request']);
  // The form gave the bare name `token`. The session keeps it under `user.token`, with the bare
  // name for display, an empty value and the index of the step that fills it.
  expect(getVariables(store.getState())['user.token']).toEqual({
    name: 'user.token',
    humanizedName: 'token',
    variableType: 'api',
    flowStepIndex: [0],
    value: '',
    source: 'API step',
  });
});

test('steps run the new version of a saved snippet; a failed save changes nothing', async () => {
  // Versions of one snippet share `invariant_id` and differ in `id`; this is how a step is matched
  // with the new version.
  const saved = { id: 'v1', invariant_id: 's', version: 1, workspace_id: 'w', body: 'MQ==', parameters: [] };
  await dispatch(saveJavascriptStep(saved));
  // The snippet has an id, so the save is an update, answered with version 2.
  service.snippets.updateSnippet.mockResolvedValue({ ...saved, id: 'v2', version: 2 });
  await expect(dispatch(saveAndLoadSnippet(saved))).resolves.toMatchObject({ id: 'v2' });
  // The step was recorded with `v1` and has been moved to `v2` without an edit of its own.
  expect((steps()[0] as EvaluateJSStep).javaScript).toMatchObject({ snippetId: 'v2' });
  expect(store.getState().snippets).toMatchObject({
    latestByInvariantId: { s: { id: 'v2' } },
    currentSnippet: { id: 'v2' },
    currentParameterOverrides: [],
  });
  service.snippets.createSnippet.mockRejectedValue(new Error('offline'));
  // A snippet without an id is created instead of updated. The refusal must reach the caller.
  await expect(dispatch(saveAndLoadSnippet({ body: '' }))).rejects.toThrow('offline');
  expect(reported).toHaveBeenCalled();
  // The snippet from the last successful save is still the current one.
  expect(store.getState().snippets.currentSnippet).toMatchObject({ id: 'v2' });
});

test('the code in the editor is tried out in the tested page', async () => {
  // The result of the run is nested in `data`; the output in the state has `value` at its top
  // level.
  runStep.mockResolvedValueOnce({ success: true, data: { value: 7 } });
  await dispatch(testCurrentCode('return n', [{ name: 'n', currentValue: 7 }]));
  expect(runStep.mock.lastCall![0]).toBeInstanceOf(EvaluateJSStep);
  // The editor's `currentValue` becomes the `value` of an override in the step.
  expect(runStep.mock.lastCall![0].javaScript.parameterOverrides).toEqual([{ name: 'n', value: 7 }]);
  expect(store.getState().snippets).toMatchObject({
    codeRunning: false,
    testOutput: { success: true, value: 7 },
  });
  // Code that fails is a normal answer with `success: false`, not a rejection, and its message
  // must get to the output.
  runStep.mockResolvedValueOnce({ success: false, message: 'n is not defined' });
  await dispatch(testCurrentCode('return n'));
  expect(store.getState().snippets.testOutput).toMatchObject({ success: false, message: 'n is not defined' });
});

test('hovers become steps before the click that they lead to', async () => {
  // The spy lets the events through and notes them, so the last one can be examined.
  const pushed = vi.spyOn(CoreTrainerApis.trainerEventChannel, 'emitEvent');
  // Recording must be on as well as the capture of hovers.
  dispatch(unpauseRecording());
  dispatch(setCaptureHovers(true));
  // Positions count from 0 and contexts from 1: `/a` gets 1, `/b` 2 and `/c` 3.
  for (const [at, xPath] of ['/a', '/b', '/c'].entries()) {
    dispatch({ type: 'RECEIVE_HOVER', eventMessage: { listener: 'hover', xPath, context: at + 1 } });
  }
  dispatch({ type: 'REMOVE_HOVER', hoverIndex: 1 });
  // Three hovers less one leave two, numbered 0 and 1 without a gap.
  expect(store.getState().hover.hoverXpathToIndex).toEqual({ '/a': 0, '/b': 1 });
  // Forgets the events of the setup, so that the last call below stems from the recording.
  pushed.mockClear();
  // Deliberately not awaited: the steps must be there as soon as the dispatch returns, or a click
  // that follows could be recorded before them.
  void dispatch(recordHovers());
  expect(types()).toEqual(['hover', 'hover']);
  // The sequence is emptied, so the same hovers are not recorded again, and the empty index is
  // sent out too.
  expect(store.getState().hover.hoverSequence).toEqual([]);
  expect(pushed.mock.lastCall![0].body).toEqual({ updateType: 'hoverXpathToIndex', updateValue: {} });
});

test('the pages let the user pick as long as a form asks', async () => {
  dispatch(activateSelection('browser', 'assert'));
  expect(toPages).toHaveBeenLastCalledWith({ action: 'ACTIVATE_SELECTION', mode: 'assert' });
  dispatch({ type: 'CANCEL_SELECTION' });
  expect(toPages).toHaveBeenLastCalledWith({ action: 'DEACTIVATE_SELECTION' });
  // A second cancel finds no active selection and sends nothing: the count stays at two, one
  // message for the start and one for the end.
  dispatch({ type: 'CANCEL_SELECTION' });
  expect(toPages).toHaveBeenCalledTimes(2);
});

// A row gives the fields of the saved assertion and what the form should offer for them. The
// expected value goes to the attributes or, with `extract_css_properties`, to the styles. Without
// a property the attributes are an empty object, and a prompt offers neither, even with
// `elementAttrProp` set.
test.each<[string, Partial<AssertStep>, object]>([
  [
    'text',
    { elementAttrProp: 'innerText', expectedValue: 'Buy' },
    { availableAttrProps: { innerText: 'Buy' } },
  ],
  ['nothing yet', {}, { availableAttrProps: {} }],
  [
    'style',
    { elementAttrProp: 'color', expectedValue: 'red', extractionType: 'extract_css_properties' },
    { availableCssProps: { color: 'red' } },
  ],
  ['prompt', { elementAttrProp: 'innerText', extractionType: 'extract_prompt' }, {}],
])('the form of an assertion opens with what it checks: %s', async (_, fields, offered) => {
  const findDescriptor = { type: 'find_one' };
  dispatch(editAssertionStep([0], { selectionType: 'element', findDescriptor, ...fields } as never));
  const { phase, target } = store.getState().selections;
  expect(phase).toBe('review');
  // `toEqual` also fails on additional values, so a row proves what is not offered as well.
  expect(target).toEqual({ listener: 'mouse-select', selectionType: 'element', findDescriptor, ...offered });
  // The form has a path of its own, so the window has left the root.
  expect(store.getState().mainUI.isOnRootPath).toBe(false);
});

test('an assertion about an e-mail that another step has found', async () => {
  // The selector comes in as `emailSelector` and goes on as `selector`, with its type added.
  dispatch(createAssertionAgainstFindDescriptor({ type: 'email', emailSelector: { subject: 'Hi' } }));
  const { target } = store.getState().selections;
  expect(target).toMatchObject({
    listener: 'assert-email',
    selectionType: 'element',
    findDescriptor: { type: 'email', selector: { selector_type: 'email', subject: 'Hi' } },
  });
  // Styles can be chosen although no value has been read for them yet.
  expect(target.availableCssProps).toMatchObject({ color: '' });
});

test('a query counts as running until it has ended or nobody waits for it', async () => {
  const { runDatabaseQuery, getQueryExecution } = service.databaseQueryExecutions;
  // A function, because the slice is replaced by updates and a kept reference would show old
  // values.
  const state = () => store.getState().databaseConnection;
  runDatabaseQuery.mockResolvedValue({ id: 'q', status: 'running' });
  await dispatch(backgroundCreateDatabaseQueryExecution({ query: 'x' }));
  // The service's answer has no query text; `x` is carried over from the request.
  expect(state()).toMatchObject({ polling: true, queryExecution: { id: 'q', query: 'x' } });
  const result = { rows: [1] };
  // This answer stays for later calls too, which the stopped query below relies on.
  getQueryExecution.mockResolvedValue({ id: 'q', status: 'complete', result });
  await dispatch(backgroundGetDatabaseQueryExecution('q'));
  expect(state()).toMatchObject({ polling: false, queryResults: result });

  await dispatch(backgroundCreateDatabaseQueryExecution({ query: 'y' }));
  // Nobody waits any longer, yet the service still answers the next request with a complete
  // result.
  dispatch(stopPollingQueryExecution());
  await dispatch(backgroundGetDatabaseQueryExecution('q'));
  // The late result is dropped, and the rows of the first query are gone since the second one
  // started.
  expect(state().queryResults).toBeUndefined();
  runDatabaseQuery.mockRejectedValue(new Error('offline'));
  await dispatch(backgroundCreateDatabaseQueryExecution({ query: 'z' }));
  // A query that could not start does not count as running, and its error is kept.
  expect(state()).toMatchObject({ polling: false, error: 'offline' });
});

test('mails of the session: those of its mailboxes, none without a session, the last ones after a failure', async () => {
  const emails = () => store.getState().emails;
  service.executionInputs.queryExecutionInputs.mockResolvedValueOnce({ execution_inputs: [{ id: 'm' }] });
  await expect(dispatch(backgroundRequestSessionEmails())).resolves.toEqual([{ id: 'm' }]);
  // The mailboxes are looked up by workspace and by the first eight characters of the session id,
  // with the last two arguments left open.
  expect(service.executionInputs.queryExecutionInputs.mock.lastCall).toEqual([
    'w',
    '01234567',
    undefined,
    undefined,
  ]);
  // The failure does not reject the dispatch: polling ends and the mail received earlier stays.
  service.executionInputs.queryExecutionInputs.mockRejectedValueOnce(new Error('offline'));
  await dispatch(backgroundRequestSessionEmails());
  expect(emails()).toMatchObject({
    pollingForVariableMailbox: false,
    receivedEmailsForVariableMailbox: [{ id: 'm' }],
  });
  // An empty id stands for no session, and the result is then an empty list.
  dispatch(updateTrainingSession({ id: '' }));
  await expect(dispatch(backgroundRequestSessionEmails())).resolves.toEqual([]);
});

/**
 * The uuid also makes the xpath, so cell `a` is recognised as `/a` in the highlights.
 */
const cell = (uuid: string, text: string) => ({ uuid, text, tag_name: 'td', xpath: `/${uuid}` });
const inFrame = { tabId: 'initial', frameId: 0 };
const picked = { findDescriptor: { type: 'find_one', selector: cell('a', 'One') }, contextInfo: inFrame };

test('a form goes on with the element that was meant, and the page shows which ones are like it', async () => {
  // The second cell is marked as chosen at first, and the picked target has its text, `Two`. The
  // test then goes on with the first cell.
  const selectionRepeats = [cell('a', 'One'), cell('b', 'Two')].map((targetSelector, index) => ({
    index,
    targetSelector,
    groupSelectorRole: 'target' as const,
    chosen: index === 1,
    availableAttrProps: { innerText: targetSelector.text },
  }));
  const picked = { availableAttrProps: { innerText: 'Two' }, contextInfo: inFrame, listener: 'mouse-select' };
  dispatch(promptSelectionIntent(picked));
  // The second argument decides which element is chosen, not the `chosen` flags in the list.
  await dispatch(highlightRepeatedElements(selectionRepeats, selectionRepeats[0]));
  // The page counts from 1: list index 0 becomes highlight 1.
  expect(toPages.mock.lastCall![0]).toMatchObject({
    action: 'ACTIVATE_QUERY_OVERLAY',
    target: {
      selectionType: 'element_group',
      elementHighlights: [
        { index: 1, role: 'chosen', xpath: '/a' },
        { index: 2, role: 'other', xpath: '/b' },
      ],
    },
  });
  // The descriptor points to cell `a`. Its text must be taken from the matching repeat, so the
  // form shows `One` and not the `Two` that was picked.
  const findDescriptor = { type: 'find_one', selector: selectionRepeats[0]!.targetSelector };
  dispatch(
    submitRepeatedElementConfiguration({ findDescriptor, selectorSearchResult: { selectionRepeats } }),
  );
  expect(store.getState().selections).toMatchObject({
    phase: 'review',
    target: { findDescriptor, listener: 'mouse-select', availableAttrProps: { innerText: 'One' } },
  });
  // Skipping leads to the same review, but with the picked element unchanged.
  dispatch(promptSelectionIntent(picked));
  dispatch(skipRepeatedElementConfiguration());
  expect(store.getState().selections).toMatchObject({ phase: 'review', target: picked });
});

test('a step that finds its element another way takes the place of the one before', async () => {
  // The `configuration` key is missing, not undefined, unless one is given; this makes the first
  // click count as not configured.
  const click = (selector: object, configuration?: object) => ({
    stepType: 'click',
    findDescriptor: { type: 'find_one', selector, ...(configuration && { configuration }) },
    // A function does not belong in stored step data, and the last part of the test checks that it
    // has been removed.
    humanize: () => '',
  });
  await dispatch(saveFindOneStep(click(cell('a', 'One')), undefined, undefined, 'Find One Form'));
  const preferences = { propertyPreferences: { text: { intended: true } } };
  const edited = click(cell('a', 'One'), preferences);
  // The index and the earlier step together make this an edit: the list keeps its length of one.
  await dispatch(saveFindOneStep(edited, [0], steps()[0] as object, 'Find Criteria Form'));
  expect(steps()).toHaveLength(1);
  expect(steps()[0]).toMatchObject({ findDescriptor: { configuration: preferences } });
  expect(steps()[0]).not.toHaveProperty('humanize');
  // Neither the first save nor the edit runs the step in the browser.
  expect(runStep).not.toHaveBeenCalled();
  // Both clicks select cell `a`, so the element counts as the same; just the configuration went
  // from none to some.
  expect(track.mock.lastCall![0]).toMatchObject({
    event: 'Razarevo Find Step Saved',
    properties: { isSameElement: true, configuredBefore: false, configuredAfter: true },
  });
});

// Saving and cancelling are two ways out of a form, and both must clear the picked element.
test.each<[string, () => unknown]>([
  ['saved', () => saveFindOneStep({ stepType: 'click', ...picked } as never, undefined, undefined, 'Form')],
  ['left', () => cancelSetFilesStep()],
])('an element that was picked for a form goes with it when the form is %s', async (_, close) => {
  dispatch(setSelectionTarget(picked));
  await dispatch(close());
  // A target left behind would turn up in the next form.
  expect(store.getState().selections.target).toEqual({});
});

test('an assertion about another e-mail keeps what it checks', async () => {
  const edited = {
    stepType: 'assertion',
    findDescriptor: { type: 'email', emailSelector: { subject: 'Welcome' } },
    selectionType: 'email',
    elementAttrProp: 'subject',
    expectedValue: 'Hi',
    assertionType: 'contains',
    onFailure: 'fail_test_at_end',
  };
  // Puts a click at `[0]` for the assertion to replace, so a field found afterwards must come from
  // the edited step.
  await dispatch(recordFlowItem({ listener: 'click', findDescriptor: { selector: cell('a', 'One') } }));
  // The selector is the subject of this save, but the comparison, the expected value and the
  // property must come through with it.
  await dispatch(saveEditEmailSelector(edited as never, [0]));
  expect(steps()).toHaveLength(1);
  expect(steps()[0]).toMatchObject({
    stepType: 'assertion',
    assertionType: 'contains',
    elementAttrProp: 'subject',
    expectedValue: 'Hi',
    findDescriptor: { emailSelector: { subject: 'Welcome' } },
  });
});

test('the analytics hear when the search opens and closes, not what is typed', () => {
  // Changes are partial: a key that is left out keeps its value in the state.
  const change = (next: object) => dispatch(updateSearchStepsTableStateAction(next));
  change({ showSearchBar: true });
  // Typing alone tells the analytics nothing, and neither does the next change, as the bar is open
  // already.
  change({ searchQuery: 'pay' });
  change({ showSearchBar: true, searchQuery: 'pay n' });
  // The query is cleared in the same change that closes the bar, so the event has to take the text
  // from before it, `pay n`.
  change({ showSearchBar: false, searchQuery: '' });
  const heard = track.mock.calls.map(([{ properties }]) => properties);
  // Matching an array also checks its length: four changes, exactly two events.
  expect(heard).toMatchObject([{ showSearchBar: true }, { showSearchBar: false, searchQuery: 'pay n' }]);
});
