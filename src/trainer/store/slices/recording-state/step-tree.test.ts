/*
 * Checks the step tree's reductions and position arithmetic on tests written as short lines of
 * text. `read` turns a line into a state, `reduce` runs actions on it, and `write` turns the
 * outcome back into a line that is compared with the expected one. States are frozen before an
 * action sees them, so a reduction that writes to its input fails as well. The tables cover moves,
 * flow ends, removal, copies, selection and the opening and closing of flows; separate tests cover
 * single positions and selecting with Shift.
 */
import { expect, test, vi } from 'vitest';
import {
  type ExecuteFlowStep,
  isStepWithReusableFlow,
  JourneyFlows,
  type StepIndex,
  type TrainerStep,
} from '../../../../model/steps/index.ts';
import type { StoreAction } from '../../action.ts';
import { reduceSlice } from '../../slice.ts';
import { type RecordingState, recordingState } from '../recording-state.ts';
import {
  bulkCopyAndPasteSelectedSteps,
  bulkDeleteSteps,
  bulkDuplicateSelectedSteps,
  clearAllSelectedSteps,
  deleteFlow,
  deleteStep,
  deSelectStepForBulkAction,
  duplicateFlowItem,
  expandOrContractFlow,
  moveStep,
  selectStepForBulkAction,
  toggleFlow,
} from './actions.ts';
import { adjustIndexAfterMove, decrementStepIndex, incrementStepIndex } from './positions.ts';

/**
 * A test as a line of text: "1 2* F(3 4) |G[5]" has the steps 1 and 2, of which 2 is selected, the expanded flow F,
 * the cursor, and the collapsed flow G.
 */
function read(line: string): RecordingState {
  // Builds the state through `importFlow`, as the trainer's own model does it, one step at a time.
  // The digits become the waiting time of a wait step, which is how `write` recognises the step
  // later.
  const state = recordingState.initial();
  state.flowSteps = new JourneyFlows();
  // All parts of the pattern are optional, so it also matches the empty text between words, which
  // the loop skips. The inside of a flow ends at the first closing bracket, so a line cannot nest
  // flows.
  const parts = line.matchAll(/(\|)?(?:(\d+)(\*)?|([A-Z])([([])([^)\]]*)[)\]](\*)?)?/g);
  let cursor: StepIndex | undefined;
  for (const [text, bar, time, selected, flow, bracket, inside = '', selectedFlow] of parts) {
    if (!text) continue;
    const { steps } = state.flowSteps;
    // The number of steps read so far is the place before the next one: in "1 2 |3" the cursor is
    // [2].
    if (bar) cursor = [steps.length];
    if (time) {
      state.flowSteps.importFlow({ flow_type: 'zerezuzezo', script: `wait(${time})` });
      steps.at(-1)!.isSelected = Boolean(selected);
    }
    if (!flow) continue;
    // The inside of a flow is a line of its own. Reading it gives the steps for the script, their
    // selection marks and the cursor within the flow.
    const own = read(inside);
    const script = own.flowSteps.steps.map((step: any) => `wait(${step.waitTimeMilliSeconds})`).join('\n');
    // The letter is the flow's key, so a line with the same letter twice has two uses of one flow.
    // Both should be written with the same steps, as they share one list.
    state.flowSteps.importFlow({ invariant_id: flow, flow_type: 'zerezuzezo', reusable: true, script });
    own.flowSteps.steps.forEach((step, at) => {
      // A script does not hold selection marks, so they are set on the imported steps one by one.
      // This relies on the import keeping the order of the script's lines.
      state.flowSteps.importedFlowInfo[flow]!.flowSteps.steps[at]!.isSelected = step.isSelected;
    });
    // The check is needed because the inner state has a cursor even without a bar, namely at its
    // end. In "1 F(2 |3)" the inner cursor [1] is put behind the flow's position and gives [1, 1].
    if (inside.includes('|')) cursor = [steps.length - 1, ...own.nextStepIndex];
    Object.assign(steps.at(-1)!, { collapsed: bracket === '[', isSelected: Boolean(selectedFlow) });
  }
  // Without a bar the cursor stands behind the last step: "1 2" gives [2].
  return { ...state, nextStepIndex: cursor ?? [state.flowSteps.steps.length] };
}

/**
 * The reverse of `read`, with `above` as the path to the list being written. Uses of a flow are
 * written from the one list in `importedFlowInfo`, so an edit shows in each of them.
 */
function write({ flowSteps, nextStepIndex }: RecordingState): string {
  const list = (steps: TrainerStep[], above: StepIndex): string => {
    // Indices are compared as joined text, so [1] and [1, 0] differ.
    const isCursor = (at: number) => [...above, at].join() === nextStepIndex.join();
    const words = steps.map((step, at) => {
      const word = isStepWithReusableFlow(step)
        ? flowWord(step, [...above, at])
        : (step as any).waitTimeMilliSeconds;
      return `${isCursor(at) ? '|' : ''}${word}${step.isSelected ? '*' : ''}`;
    });
    // A cursor behind the last step has no word to lead, so it gets one of its own, as in "1 2 |".
    return [...words, ...(isCursor(steps.length) ? ['|'] : [])].join(' ');
  };
  const flowWord = (step: ExecuteFlowStep, index: StepIndex) => {
    const { flowSteps: own } = flowSteps.importedFlowInfo[step.flowInvariantId!]!;
    const inside = list(own.steps, index);
    return `${step.flowInvariantId}${step.collapsed ? `[${inside}]` : `(${inside})`}`;
  };
  return list(flowSteps.steps, []);
}

/** A reduction that changes the state it was given fails. */
function freeze<Value>(value: Value): Value {
  // Goes down through all enumerable values. The object is frozen before its values are visited,
  // so objects that refer to each other do not make it run forever. In a module, which is strict
  // code, writing to a frozen object throws.
  if (typeof value === 'object' && value !== null && !Object.isFrozen(value)) {
    Object.values(Object.freeze(value)).forEach(freeze);
  }
  return value;
}

/**
 * The outcome of one action is frozen before the next is applied, so the later reductions are held
 * to the same rule.
 */
const reduce = (line: string, ...actions: StoreAction[]): RecordingState =>
  actions.reduce((state, action) => reduceSlice(recordingState, freeze(state), action), read(line));

// Each row is checked in both directions. An open flow is entered, from [1] to [1, 0], and the
// place behind its last step is a stop too: [1, 2] in "1 F(2 3) 4", and [1, 0] in an empty flow. A
// collapsed flow is passed in one go, from [1] to [2].
test.each<[from: string, next: StepIndex | undefined, index: StepIndex]>([
  ['1 2', [1], [0]],
  ['1 F(2 3) 4', [1, 0], [1]],
  ['1 F[2 3] 4', [2], [1]],
  ['1 F(2 3) 4', [1, 2], [1, 1]],
  ['1 F(2 3) 4', [2], [1, 2]],
  ['1 F() 4', [2], [1, 0]],
])('positions: in "%s", %j comes after %j', (line, next, index) => {
  const state = read(line);
  expect(incrementStepIndex(state, index)).toEqual(next);
  expect(decrementStepIndex(state, next!)).toEqual(index);
});

test('positions: both ends of the list are the last stop', () => {
  expect(decrementStepIndex(read('1'), [0])).toEqual([0]);
  // Nine steps forward are more than there are: the index ends at [2], behind the last entry of
  // the top list.
  expect(incrementStepIndex(read('1 F(2)'), [0], 9)).toEqual([2]);
  expect(decrementStepIndex(read('F(1)'), [0, 0])).toEqual([0, 0]);
});

// In the fourth row the step at [2] goes to the start of the flow at 3. Its leaving pulls the flow
// back to 2, and its arrival pushes the inner place from 1 to 2, so [3, 1] becomes [2, 2]. In the
// last row the cursor stood at the moved step and keeps its number, as one step left there and one
// came in before it.
test.each<[StepIndex, StepIndex, StepIndex, StepIndex]>([
  [[5], [2], [7], [4]],
  [[5], [7], [2], [6]],
  [[3, 1], [2], [7], [2, 1]],
  [[3, 1], [2], [3, 0], [2, 2]],
  [[5], [5], [1], [5]],
])('positions: %j after a move from %j to %j is %j', (index, source, target, adjusted) => {
  expect(adjustIndexAfterMove(index, source, target)).toEqual(adjusted);
});

// Rows in which both lines are equal show an action that is refused or finds nothing, such as a
// flow moved into a flow. Rows with a flow that stands twice show that both uses change while the
// cursor keeps to its own use.
test.each<[what: string, from: string, action: StoreAction, to: string]>([
  // Moves
  ['a step moves down', '1 2 3 |4', moveStep([0], [2]), '2 3 1 |4'],
  ['a step passes the one after the cursor', '1 2 |3 4', moveStep([0], [2]), '2 |3 1 4'],
  ['a step moves up', '1 2 3 |4', moveStep([2], [0]), '3 1 2 |4'],
  ['the cursor stays where the step left', '1 2 |3 4', moveStep([2], [0]), '3 1 2 |4'],
  ['a selection moves in its order', '1* 2 3* 4 |', moveStep([0], [4]), '2 4 1 3 |'],
  ['a selection moves to the cursor', '1 |2 3* 4*', moveStep([2], [1]), '1 3 4 |2'],
  ['a selection stays together at its first step', '1 |2* 3 4*', moveStep([1], [1]), '1 2 4 |3'],
  ['a selection moves into a flow', '1* 2* F(3) |', moveStep([0], [2, 1]), 'F(3 1 2) |'],
  ['a selection moves inside a flow', 'F(1* 2 3*) |', moveStep([0, 0], [0, 3]), 'F(2 1 3) |'],
  ['another step than the selected ones moves alone', '1* 2 3 |', moveStep([1], [0]), '2 1 3 |'],
  ['the cursor goes with its flow', '1 F(2 |3) 4 5', moveStep([1], [3]), '1 4 5 F(2 |3)'],
  ['a step passes the flow of the cursor', '1 2 F(3 |4)', moveStep([0], [2]), '2 F(3 |4) 1'],
  ['a step leaves a flow that stands twice', 'F(1 2) F(1 |2) 3', moveStep([1, 0], [2]), 'F(2) F(|2) 1 3'],
  ['a step joins a flow that stands twice', '3 F(1 2) F(1 |2)', moveStep([0], [1, 0]), 'F(3 1 2) F(3 1 |2)'],
  ['a step moves in both uses', 'F(1 2 3) F(1 |2 3)', moveStep([0, 0], [0, 2]), 'F(2 3 1) F(|2 3 1)'],
  ['no flow moves into a flow', 'F[1] 2 G(3) |', moveStep([0], [2, 0]), 'F[1] 2 G(3) |'],

  // The ends of a flow
  ['its start takes steps in', '1 2 F(3) |', expandOrContractFlow('start', [2], [0]), 'F(1 2 3) |'],
  ['its end takes steps in', 'F(1) 2 3 4 |', expandOrContractFlow('end', [0], [2]), 'F(1 2 3) 4 |'],
  ['its start lets steps out', 'F(1 2 3) 4 |', expandOrContractFlow('start', [0], [0, 1]), '1 2 F(3) 4 |'],
  ['its end lets steps out', 'F(1 2 3) 4 |', expandOrContractFlow('end', [0], [0, 1]), 'F(1) 2 3 4 |'],
  ['other selected steps stay', '1 2* F(3) 4* |', expandOrContractFlow('start', [2], [1]), '1 F(2 3) 4 |'],
  ['it takes in no flow', 'G[1] 2 F(3) |', expandOrContractFlow('start', [2], [0]), 'G[1] 2 F(3) |'],
  ['it does not end in another flow', 'F(1) G(2) |', expandOrContractFlow('end', [0], [1, 0]), 'F(1) G(2) |'],

  // Removal
  ['a step before the cursor goes', '1 2 |3', deleteStep([0]), '2 |3'],
  ['a step before the flow that the cursor is in goes', '1 F(2 |3)', deleteStep([0]), 'F(2 |3)'],
  ['a step in a flow goes, the cursor outside', 'F(1 2) |3', deleteStep([0, 0]), 'F(2) |3'],
  ['a step goes from every use of its flow', 'F(1 2) F(1 2) |3', deleteStep([0, 0]), 'F(2) F(2) |3'],
  ['a flow is dissolved', '1 F[2 3] 4 |5', deleteStep([1]), '1 2 3 4 |5'],
  ['a flow that holds the cursor is dissolved', '1 F(2 3 |4) 5', deleteStep([1]), '1 2 |3 4 5'],
  ['a flow goes with its steps', '1 F[2 3] 4 |5', deleteFlow([1]), '1 4 |5'],
  ['a flow goes that holds the cursor', '1 F(2 |3) 4', deleteFlow([1]), '1 |4'],
  ['no flow begins there', '1 |2', deleteFlow([0]), '1 |2'],
  ['the selected steps go', '1* 2 F(3* 4) 5* |6', bulkDeleteSteps(), '2 F(4) |6'],

  // Copies
  ['copies keep the cursor before its step', '1* 2* |3*', bulkDuplicateSelectedSteps(), '1 1 2 2 |3 3'],
  ['copies inside a flow', 'F(1* |2) F(1* 2)', bulkDuplicateSelectedSteps(), 'F(1 1 |2) F(1 1 2)'],
  ['one step is copied', '1 2 |', duplicateFlowItem([0]), '1 1 2 |'],
  ['copies go to the cursor', '1* 2 3* |4', bulkCopyAndPasteSelectedSteps(), '1 2 3 1 3 |4'],
  ['copies go into a flow', '1* F(2 |3)', bulkCopyAndPasteSelectedSteps(), '1 F(2 1 |3)'],

  // Selection
  ['a step is selected', '1* 2 |', selectStepForBulkAction({ stepIndex: [1] }), '1* 2* |'],
  ['a step is selected no more', '1* 2* |', deSelectStepForBulkAction({ stepIndex: [1] }), '1* 2 |'],
  ['nothing is selected', '1* F(2*) |', clearAllSelectedSteps(), '1 F(2) |'],
  ['a position without a step', '1 |', selectStepForBulkAction({ stepIndex: [4] }), '1 |'],

  // Flows open and close
  ['the cursor leaves a flow that closes', '1 F(2 |3)', toggleFlow([1], true), '1 |F[2 3]'],
  ['a replay goes on in it', '1 F(2 |3)', toggleFlow([1], true, true), '1 F[2 |3]'],
])('%s', (_, from, action, to) => {
  // Refused actions can warn on the console, as pasting a flow into a flow does; the mock keeps
  // that out of the test output.
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  expect(write(reduce(from, action))).toBe(to);
  warn.mockRestore();
});

test('with Shift, the steps from the one selected last are selected as well, through open flows', () => {
  // The top positions are 0 and 1 for the steps 1 and 2, 2 for F, 3 for G, and 4 and 5 for the
  // steps 6 and 7.
  const line = '1 2 F(3 4) G[5] 6 7 |';
  const [anchor, end] = [{ stepIndex: [1] }, { stepIndex: [4], shiftKey: true }];
  const down = reduce(line, selectStepForBulkAction(anchor), selectStepForBulkAction(end));
  expect(write(down)).toBe('1 2* F(3* 4*) G[5] 6* 7 |');
  // Counted are 2, 3, 4 and 6. The flow steps themselves are not selected, nor is step 5 in the
  // collapsed flow. The end of the range becomes the step selected last.
  expect(down.bulkEditSteps).toEqual({ selectedCount: 4, lastSelected: [4] });
  // Starts from a fresh line, so the range runs upwards from the same anchor, [1], to [0].
  const up = selectStepForBulkAction({ stepIndex: [0], shiftKey: true });
  expect(write(reduce(line, selectStepForBulkAction(anchor), up))).toBe('1* 2* F(3 4) G[5] 6 7 |');
});
