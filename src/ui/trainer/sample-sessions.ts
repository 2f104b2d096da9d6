/*
 * Builds trainer stores filled with made-up invoice tests, in states such as empty, recording,
 * failed and very long. The scripts are strings put together by small helpers, and openSession
 * turns them into a journey and loads it into a new store. A middleware stands in for the main
 * process and completes background requests without doing their work. The other functions start
 * from openSession and dispatch further actions to reach their state.
 */
import type { Middleware } from 'redux';
import type { Flow } from '../../model/steps/index.ts';
import {
  INITIALIZE_TRAINING_SESSION,
  isBackgroundRequest,
  type StoreAction,
} from '../../trainer/store/action.ts';
import { createTrainerStore } from '../../trainer/store/create-store.ts';
import type { ReplayResponse } from '../../trainer/store/replay-response.ts';
import { goToStep } from '../../trainer/store/requests/replay.ts';
import {
  loadJourney,
  RecordingActionTypes,
  toggleFlow,
} from '../../trainer/store/slices/recording-state/actions.ts';
import {
  setReplayResponse,
  setRunningStep,
  setTargetIndex,
  stopPlay,
} from '../../trainer/store/slices/replay.ts';
import {
  type SelectionTarget,
  setSelectionTarget,
  setSelectionTargetBackground,
} from '../../trainer/store/slices/selections.ts';
import { getTrainingSessionInitialState } from '../../trainer/store/slices/training.ts';
import type { TrainerStore } from '../../trainer/store/store.ts';

/** Sessions to look at: what the main process would carry out stays undone, but for the cursor and the target. */
const answers: Readonly<Record<string, (action: StoreAction) => StoreAction>> = {
  // The request keeps its payload and only changes its type, so the cursor moves as if the main
  // process had replied.
  [goToStep.type]: action => ({ ...action, type: RecordingActionTypes.GO_TO_STEP }),
  [setSelectionTargetBackground.type]: ({ target }) => setSelectionTarget(target as SelectionTarget),
};

const answerRequests =
  (navigate: (path: string) => void): Middleware =>
  () =>
  next =>
  dispatched => {
    const action = dispatched as StoreAction;
    if (action.navigationRequest) navigate(action.navigationRequest.path);
    const answer = answers[action.type];
    // The answer goes to `next` and not through dispatch, so it doesn't enter this middleware
    // again. It is passed on before the request returns, so the state has changed by the time the
    // caller goes on.
    if (answer) next(answer(action));
    // A background request ends here with a resolved promise, which callers can await; all other
    // actions go on to the reducers.
    return isBackgroundRequest(action) ? Promise.resolve() : next(action);
  };

/**
 * The uuid comes from the tag and the length of the fields, so it is the same on every run: the
 * button "Add" has 11 characters of fields and gets "button-11". Elements with one tag and equally
 * long fields share a uuid.
 */
const element = (tag: string, fields: string) =>
  `find_one({selector_type: "element", tag_name: "${tag}", ${fields}, uuid: "${tag}-${fields.length}"})`;
const button = (text: string) => element('button', `text: "${text}"`);
const field = (label: string, type = 'text') =>
  element('input', `label: "${label}", inputElementType: "${type}"`);

const loginSteps = [
  'set_viewport({size: {width: 1000, height: 800}})',
  'visit_url("https://shop.example/invoices")',
  'echo("### Log in")',
  `${field('Email')}.enter_text("ada@example.com")`,
  `${field('Password', 'password')}.enter_text("secret")`,
  `${button('Log in')}.click()`,
  `${element('a', 'text: "New invoice"')}.click()`,
];

/**
 * The script uses the parameter `name` through the flow variable in the second line. The wait is
 * commented out but keeps its line, so "Save" is at index 3 and not 2.
 */
const customerFlow: Flow = {
  invariant_id: 'customer',
  flow_type: 'zerezuzezo',
  reusable: true,
  description: 'Add a customer',
  parameters: [{ name: 'name', default_value: 'Ada Lovelace' }],
  script: [
    `${button('Add')}.click()`,
    `${field('Name')}.enter_text("{{@flow.name}}")`,
    '//wait(2000)',
    `${button('Save')}.click()`,
  ].join('\n'),
};

/**
 * The first step expects another total than the element's text shows, which is the mismatch that
 * failedSession reports. The conditional lines belong together: if, else and end have to stay in
 * this order.
 */
const conditionalSteps = [
  `${element('output', 'id: "total", text: "€ 1,020.00"')}.extract_attribute("innerText").evaluate_condition("equals", "€ 1,200.00").assert()`,
  `${button('Download')}.click()`,
  `${button('Accept cookies')}.evaluate_presence("present").conditional_if()`,
  `${button('Accept cookies')}.click()`,
  'conditional_else()',
  'echo("No cookies today")',
  'conditional_end()',
];

/**
 * A list of lines becomes a flow without a name, while a Flow object is used as it is. The keys of
 * `iterations` are indexes into `flows`.
 */
export function openSession(
  flows: readonly (Flow | string[])[],
  iterations?: Record<number, object>,
  /** Hears where the window is sent. */
  navigate: (path: string) => void = () => {},
): TrainerStore {
  const store = createTrainerStore([answerRequests(navigate)]);
  const session = getTrainingSessionInitialState();
  session.journey = {
    ...session.journey,
    id: 'test',
    name: 'Invoices',
    source_control_tags: { master: 1 },
    journeyFlows: flows.map(flow =>
      Array.isArray(flow) ? { flow_type: 'zerezuzezo', script: flow.join('\n') } : flow,
    ),
    ...(iterations && { iterations }),
  };
  store.dispatch({
    type: INITIALIZE_TRAINING_SESSION,
    trainingSessionState: { trainingSession: session, journeyName: 'Invoices' },
  });
  // Loaded from the same session object that was just initialised. The store is returned right
  // after, and longSession reads its steps at once, so loading has to be finished when dispatch
  // returns.
  store.dispatch(loadJourney(session));
  return store;
}

const goTo = (stepIndex: number[]): StoreAction => ({ type: RecordingActionTypes.GO_TO_STEP, stepIndex });
const startRecording: StoreAction = { type: RecordingActionTypes.UNPAUSE_ACTIVE_RECORDING };

/** Nothing is recorded yet. */
export function emptySession(): TrainerStore {
  const store = openSession([]);
  store.dispatch(startRecording);
  return store;
}

export function recordingSession(): TrainerStore {
  const store = openSession([loginSteps]);
  store.dispatch(startRecording);
  // One past the last step: with seven login steps, at 0 to 6, the cursor goes to 7, where new
  // steps would be added.
  store.dispatch(goTo([loginSteps.length]));
  return store;
}

/** Call `replay` once the trainer is shown: it keeps the outcomes itself. */
export function failedSession(): { store: TrainerStore; replay: () => void } {
  // The slice leaves only the click on "Log in", so the indexes are easy to follow: 0 is that
  // click, 1 the customer flow, 2 the assertion and 3 the download. The iteration key 1 means the
  // customer flow, which repeats three times.
  const store = openSession([loginSteps.slice(5, 6), customerFlow, conditionalSteps], {
    1: { iteration_type: 'fixed', iteration_value: 3 },
  });
  store.dispatch(toggleFlow([1], false));
  store.dispatch(goTo([0]));
  // The response carries no index of its own, so it is dispatched while its step is set as the
  // running one. The last call, without an index, clears the running step again.
  const run = (stepIndex: number[], response: ReplayResponse) => {
    store.dispatch(setRunningStep(stepIndex));
    store.dispatch(setReplayResponse(response));
    store.dispatch(setRunningStep());
  };
  const replay = () => {
    store.dispatch(setTargetIndex(9));
    for (const index of [[0], [1, 0], [1, 1]]) run(index, { level: 'success' });
    // Index 2 inside the flow is the commented-out wait, so the run goes from [1, 1] to [1, 3].
    // This step succeeds, but with an element other than the recorded one.
    run([1, 3], {
      level: 'success',
      logInfo: 'The button has changed since the step was recorded and is now the "Save customer" button.',
      find: { healedSelector: { tag_name: 'button', text: 'Save customer' } },
    });
    run([2], {
      level: 'error',
      message: 'Assertion failed: It reads “€ 1,020.00”, not “€ 1,200.00”.',
      assertResult: { success: false, shortReason: 'It reads “€ 1,020.00”, not “€ 1,200.00”.' },
    });
    // The run ends at the failed assertion. The steps after it get no response, and the cursor is
    // placed right behind it, at 3.
    store.dispatch(stopPlay());
    store.dispatch(goTo([3]));
  };
  return { store, replay };
}

/** A button of which the page has several: its conditions are being chosen, or are there already. */
export function repeatedElementSession(): TrainerStore {
  const hints = 'trainingHints: {repeatedElementDetected: ["target"], confidenceLevel: "low"}';
  // The configuration is inserted behind the closing brace of the selector, still inside the outer
  // object. It therefore has to be empty or begin with a comma, as `configured` does.
  const buy = (configuration: string) =>
    `find_one({selector: {selector_type: "element", tag_name: "button", text: "Buy", class_name: "buy <wide>", aria_label: "Buy the blue lamp", uuid: "buy"}${configuration}}, {${hints}, waitUntil: {timeoutSeconds: 20}})`;
  const configured = `, configuration: {propertyPreferences: {text: {intended: true, comparator: "contains", value: "Buy"}}, ordinalPreference: {position: 1, ascending: false}}`;
  return openSession([[`${buy('')}.click()`, `${buy(configured)}.click()`, ...loginSteps]]);
}

/** As many steps as people have in their longest tests. */
export function longSession(count = 1000): TrainerStore {
  // Rounded up, so any positive count gives at least one block; 1000 gives 50 blocks.
  const blocks = Math.ceil(count / 20);
  // Each block is a pair of a list of lines and a named flow. Every flow gets its own id and
  // description, so that the blocks count as different flows and not as one that is used again.
  const flows = Array.from({ length: blocks }, (_, at): (Flow | string[])[] => [
    [`echo("## Order ${at + 1}")`, ...loginSteps.slice(3), ...conditionalSteps],
    { ...customerFlow, invariant_id: `customer-${at}`, description: `Add customer ${at + 1}` },
  ]);
  // Flattens one level only: the pairs are opened, while the lists of lines inside them stay
  // whole.
  const store = openSession(flows.flat());
  // Goes through the steps as they were before the first toggle. Only flows at a top-level index
  // below 100 are toggled; the later ones stay as they were loaded.
  for (const [at, step] of store.getState().recordingState.present.flowSteps.steps.entries()) {
    if (step.stepType === 'execute_flow' && at < 100) store.dispatch(toggleFlow([at], false));
  }
  return store;
}
