/*
 * Measures two costs of a trainer window beside a long session: bringing one action to the
 * window's mirror, and reading the whole state into a new window. Each figure is the median of 30
 * rounds and stands beside a baseline, the same kind of action without a window or the bare
 * parsing of the steps. The order of the measurements matters, because windows opened for one
 * would weigh on the next.
 */
import { newHistory } from 'redux-undo';
import { type Bench, median } from '../../test/bench.ts';
import type { JourneyFlows } from '../model/steps/index.ts';
import { setTrainerPorts } from './host/ports.ts';
import { createMainStore } from './main/create-main-store.ts';
import { replayActionMain } from './main/sync.ts';
import { trainerConfiguration } from './store/configuration.ts';
import { createTrainerStore } from './store/create-store.ts';
import { createMirror } from './store/mirror.ts';
import { setWebAuthToken } from './store/slices/web-auth.ts';
import { allSlices } from './store/slices.ts';
import type { RootState } from './store/state.ts';
import { fakeTrainerPorts } from './testing/fake-ports.ts';

const STEPS = 1000;
const UNDO_STEPS = 10;
const ROUNDS = 30;

/** What a window costs, the transport aside: messages go through their text as they do between processes. */
const bench: Bench = async () => {
  // Logging would otherwise be counted in the times.
  trainerConfiguration.STORE_LOGGER = false;
  const ports = fakeTrainerPorts();
  setTrainerPorts(ports);
  const main = createMainStore(longSession());
  replayActionMain(main);

  const openWindow = () => createMirror(ports.store.openWindow(), allSlices);
  const reading = timesOf(openWindow);
  // The 30 windows of the reading rounds are removed here, so that the next line times the action
  // with none. Exactly one is opened afterwards for the mirrored rounds.
  ports.store.pages.length = 0;
  const alone = timesOf(() => main.dispatch(setWebAuthToken('alone')));
  openWindow();
  const mirrored = timesOf(() => main.dispatch(setWebAuthToken('mirrored')));
  // Made outside the timed function, so that the baseline holds the parsing alone.
  const text = JSON.stringify(main.getState().recordingState.present.flowSteps);
  const plain = timesOf(() => JSON.parse(text));
  return {
    title: `A window beside a session of ${STEPS.toLocaleString('en')} steps`,
    beside: 'the action without a window, or reading the steps’ bare text',
    aim: 'an action reaches a window in under 5 ms, a new window reads the state in under 100 ms',
    figures: [
      { name: 'an action, until the window has applied it', ms: median(mirrored), besideMs: median(alone) },
      { name: 'a new window reads the state', ms: median(reading), besideMs: median(plain) },
    ],
  };
};

export default bench;

/**
 * Nothing is awaited: only what run does before it returns is timed, so work that it puts off
 * would be missed.
 */
function timesOf(run: () => unknown): number[] {
  return Array.from({ length: ROUNDS }, () => {
    const start = performance.now();
    run();
    return performance.now() - start;
  });
}

/** With everything that can be undone. */
function longSession(): RootState {
  const state = createTrainerStore().getState();
  const { present } = state.recordingState;
  const journey = present.flowSteps;
  // Records into the journey of the present state itself, and must come before the past is cut
  // from its steps.
  recordClicks(journey);
  // Gives 10 past states of 990, 991 and so on up to 999 steps; the present has all 1000.
  const past = Array.from({ length: UNDO_STEPS }, (_, step) => {
    const steps = journey.steps.slice(0, STEPS - UNDO_STEPS + step);
    // Each past state gets a selectors map of its own, but the entries in it are shared. It also
    // keeps the selectors of the steps that were cut off.
    const selectors = { selectors: { ...journey.flowSelectors.selectors } };
    return {
      ...present,
      flowSteps: { ...journey, steps, flowSelectors: selectors } as unknown as JourneyFlows,
    };
  });
  return { ...state, recordingState: newHistory(past, present, []) };
}

function recordClicks(journey: JourneyFlows): void {
  for (let step = 0; step < STEPS; step++) {
    // Path, id and texts carry the step's number, so that no two steps point at the same element.
    const selectorPrototype = {
      tagName: 'BUTTON',
      xPath: `/html[1]/body[1]/main[1]/section[${step}]/div[2]/button[1]`,
      id: `buy-${step}`,
      name: 'buy',
      className: 'buy wide button-primary',
      text: `Buy article ${step} now`,
      title: 'Buy now',
      ariaLabel: `Buy article ${step}`,
    };
    const item = { action: 'record', listener: 'click', sourceEventTimeStamp: step + 1, selectorPrototype };
    journey.recordStep(item as never, [step], 'add');
  }
}
