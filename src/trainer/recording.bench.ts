/*
 * Measures whether recording a click takes longer in a long test than in a short one. Each round
 * fills a fresh store with a mirror attached, one click after another, and times every dispatch.
 * Only the times around the two lengths are kept, and their medians are set side by side.
 */
import { type Bench, median } from '../../test/bench.ts';
import type { FlowItem } from '../model/steps/index.ts';
import { setTrainerPorts } from './host/ports.ts';
import { createMainStore } from './main/create-main-store.ts';
import { replayActionMain } from './main/sync.ts';
import { placeFlowItem } from './recording/record-flow-item.ts';
import { trainerConfiguration } from './store/configuration.ts';
import { createMirror } from './store/mirror.ts';
import { allSlices } from './store/slices.ts';
import { fakeTrainerPorts } from './testing/fake-ports.ts';

const SHORT_TEST = 10;
const LONG_TEST = 1000;
/** So many steps around each length are measured. */
const SPAN = 10;
/**
 * With 10 steps measured per round, each median rests on 150 times.
 */
const ROUNDS = 15;

/** From a click, as the main process hears of it, to its step in the trainer window's state. */
const bench: Bench = async () => {
  // Logging would otherwise be timed along with the recording.
  trainerConfiguration.STORE_LOGGER = false;
  const around = { [SHORT_TEST]: [] as number[], [LONG_TEST]: [] as number[] };
  for (let round = 0; round < ROUNDS; round++) {
    const ports = fakeTrainerPorts();
    setTrainerPorts(ports);
    const store = createMainStore();
    replayActionMain(store);
    createMirror(ports.store.openWindow(), allSlices);
    for (let step = 0; step < LONG_TEST + SPAN; step++) {
      const start = performance.now();
      // Only what happens before the dispatch returns is counted. Building the click is included,
      // at both lengths alike.
      store.dispatch(placeFlowItem(click(step)));
      const ms = performance.now() - start;
      for (const [length, times] of Object.entries(around)) {
        // Steps 10 to 19 count for the short test and 1000 to 1009 for the long one, which is why
        // the loop ends at 1010.
        if (step >= Number(length) && step < Number(length) + SPAN) times.push(ms);
      }
    }
  }
  const [short, long] = [median(around[SHORT_TEST]!), median(around[LONG_TEST]!)];
  return {
    title: 'Recording a step, until the trainer window has it',
    beside: `the same in a test of ${SHORT_TEST} steps`,
    aim: 'within 2 times',
    figures: [{ name: `in a test of ${LONG_TEST.toLocaleString('en')} steps`, ms: long, besideMs: short }],
  };
};

export default bench;

/**
 * The number goes into path, id, text and label, so no two clicks of a round are for the same
 * element.
 */
function click(step: number): FlowItem {
  const selectorPrototype = {
    tagName: 'BUTTON',
    xPath: `/html[1]/body[1]/main[1]/section[${step}]/div[2]/button[1]`,
    elementId: `buy-${step}`,
    name: 'buy',
    className: 'buy wide button-primary',
    text: `Buy article ${step} now`,
    titleAttr: 'Buy now',
    ariaLabel: `Buy article ${step}`,
  };
  return { action: 'record', listener: 'click', sourceEventTimeStamp: step + 1, selectorPrototype };
}
