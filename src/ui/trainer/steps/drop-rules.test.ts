/*
 * Tries drags in the step list against a real store and compares the outcome with what the bar
 * promised. The list is read as text before a drop, the expected text is worked out from that
 * reading alone, and then the planned action is dispatched and the list read again. The
 * expectation never uses the position arithmetic of the planner, so a mistake there shows up as a
 * difference.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { setErrorReporter } from '../../../model/page/index.ts';
import {
  type Flow,
  getLastStepForIndex,
  isStepWithReusableFlow,
  type StepIndex,
} from '../../../model/steps/index.ts';
import { setTrainerPorts } from '../../../trainer/host/ports.ts';
import { createMainStore } from '../../../trainer/main/create-main-store.ts';
import { setStepCursor } from '../../../trainer/replay/cursor.ts';
import { FlowActionTypes } from '../../../trainer/store/action.ts';
import { answer } from '../../../trainer/store/background-requests.ts';
import { goToStep } from '../../../trainer/store/requests/replay.ts';
import { getPresentRecordingState } from '../../../trainer/store/selectors.ts';
import {
  loadJourney,
  selectStepForBulkAction,
  toggleFlow,
} from '../../../trainer/store/slices/recording-state/actions.ts';
import { getTrainingSessionInitialState } from '../../../trainer/store/slices/training.ts';
import type { TrainerStore } from '../../../trainer/store/store.ts';
import { fakeTrainerPorts } from '../../../trainer/testing/fake-ports.ts';
import {
  type Drop,
  type DropPlace,
  planDrop,
  type StepDragItem,
  StepListItemType as Type,
} from './drop-rules.ts';
import { buildStepListEntries } from './list-entries.ts';

const script = (...names: string[]) => names.map(name => `echo("${name}")`).join('\n');
/**
 * Steps outside reusable flows come wrapped in a flow as well, but the list shows them as plain
 * top-level rows.
 */
const own = (...names: string[]) => ({ flow_type: 'zerezuzezo', script: script(...names) });
const flow = (name: string, ...names: string[]) => ({
  ...own(...names),
  invariant_id: name,
  description: name,
  reusable: true,
});

/** a, the open flow F with x and y, b, the open flow H with v and w, the closed flow G, c; the cursor before b. */
const longTest = [own('a'), flow('F', 'x', 'y'), own('b'), flow('H', 'v', 'w'), flow('G', 'z'), own('c')];

function openTest(journeyFlows: Flow[] = longTest): TrainerStore {
  const store = createMainStore();
  const session = getTrainingSessionInitialState();
  session.journey.journeyFlows = journeyFlows;
  store.dispatch(loadJourney(session));
  // Positions 1 and 3 must hold reusable flows in any list given here; in the long test they are F
  // and H, while G at 4 stays closed.
  for (const at of [1, 3]) store.dispatch(toggleFlow([at], false));
  store.dispatch(setStepCursor({ stepIndex: [2] }));
  return store;
}

interface Shown {
  text: string;
  place: DropPlace;
  isSelected: boolean;
}

/** As a person reads the list: "F1(" and ")F1" are the ends of an open flow, "|" is the cursor. */
function readList(store: TrainerStore): Shown[] {
  // The long test reads "a F( x y )F | b H( v w )H G c" at the start.
  const { flowSteps, nextStepIndex } = getPresentRecordingState(store.getState());
  return buildStepListEntries({}, flowSteps, [], nextStepIndex).map(({ stepDataType: kind, stepIndex }) => {
    const step: any = getLastStepForIndex(flowSteps, stepIndex);
    const name = isStepWithReusableFlow(step) ? step.flow!.description : step?.message;
    const isOpen = isStepWithReusableFlow(step) && !step.collapsed;
    const text = {
      cursor: '|',
      start_flow: isOpen ? `${name}(` : name,
      end_flow: `)${name}`,
      test_step: name,
    }[kind];
    // The cursor has the index of the row below it, so without this check it would pass for
    // selected along with that row.
    return { text, place: { kind, stepIndex }, isSelected: kind !== 'cursor' && Boolean(step?.isSelected) };
  });
}

const textOf = (list: Shown[]) => list.map(({ text }) => text).join(' ');
/** The cursor counts only when it is what moves. */
const withoutCursor = (text: string) => text.replace(/ ?\|/, '').trim();

/** An open flow is taken by its heading, or by the edge under it. */
const itemsOf = (shown: Shown): StepDragItem[] => {
  const item = itemOf(shown);
  return shown.text.includes('(') ? [item, { ...item, type: Type.START_EDGE }] : [item];
};

function itemOf({ place: { kind, stepIndex } }: Shown): StepDragItem {
  const type = {
    cursor: Type.CURSOR,
    start_flow: Type.START_FLOW,
    end_flow: Type.END_FLOW,
    test_step: Type.STEP,
  };
  // As at the start of a drag, the row under the pointer is the dragged row itself.
  return { type: type[kind], stepIndex, originalIndex: stepIndex };
}

beforeEach(() => {
  vi.spyOn(console, 'debug').mockImplementation(() => {});
  setErrorReporter({ critical: vi.fn(), error: vi.fn(), warning: vi.fn(), info: vi.fn() });
  setTrainerPorts(fakeTrainerPorts());
  // A drop of the cursor yields a request instead of a store action. Answering it with the cursor
  // action makes the dispatch move the cursor in this store.
  answer(goToStep, setStepCursor);
});

/** What goes along: the selection, or all of a flow that moves as a whole. */
function draggedWith(source: Shown, list: Shown[], { action }: Drop): Shown[] {
  // Dragging a selected row takes the whole selection along, so this comes before the question of
  // a whole flow.
  if (source.isSelected) return list.filter(entry => entry.isSelected);
  // A heading and its edge have the same text; only the planned action tells a move of the flow
  // from a move of its boundary.
  const isWholeFlow = source.text.includes('(') && action.type === FlowActionTypes.MOVE_FLOW_ITEM;
  if (!isWholeFlow) return [source];
  const [position] = source.place.stepIndex;
  // For F at 1 this takes F(, x, y and )F. The cursor is left out because it may share that first
  // index without being part of the flow.
  return list.filter(({ place }) => place.kind !== 'cursor' && place.stepIndex[0] === position);
}

/** The list after what is dragged has gone to the side of the place that shows the bar. */
function expectation(list: Shown[], dragged: Shown[], at: Shown, side: 'above' | 'below'): string {
  // The bar is a gap between entries, so below means one further on.
  const bar = list.indexOf(at) + (side === 'below' ? 1 : 0);
  const rest = (part: Shown[]) => part.filter(entry => !dragged.includes(entry));
  // The dragged entries are removed from both halves after the cut, so the gap needs no
  // correction. With a dropped below b, the list becomes "F( x y )F | b a H( v w )H G c".
  return textOf([...rest(list.slice(0, bar)), ...dragged, ...rest(list.slice(bar))]);
}

// The selections are none, then a with b, then y, b and v from three different lists.
test.each<[string, StepIndex[]]>([
  ['one thing', []],
  ['a selection', [[0], [2]]],
  ['a selection from several lists', [[1, 1], [2], [3, 0]]],
])('%s lands where the bar was', (_, selected) => {
  const size = readList(openTest()).length;
  let accepted = 0;
  const wrong: string[] = [];
  // Sources are kept as places in the list, not as entries, because each attempt reads its own
  // list and the later lookups compare entries by identity.
  const items = readList(openTest()).flatMap((shown, from) =>
    itemsOf(shown).map(({ type }) => ({ type, from })),
  );
  for (const { type, from } of items) {
    for (let to = 0; to < size; to++) {
      // A drop changes the store, so each pair of source and target starts from a fresh one.
      const store = openTest();
      for (const stepIndex of selected) store.dispatch(selectStepForBulkAction({ stepIndex }));
      const list = readList(store);
      const [source, target] = [list[from]!, list[to]!];
      // The type is set apart from the row, since an open heading is tried both as the flow and as
      // its edge.
      const drop = planDrop(
        getPresentRecordingState(store.getState()).flowSteps,
        { ...itemOf(source), type },
        target.place,
      );
      // Refused drops are not judged here; this test is only about where accepted ones land.
      if (!drop) continue;
      accepted++;
      const dragged = draggedWith(source, list, drop);
      const before = textOf(list);
      const expected = expectation(list, dragged, target, drop.side);
      store.dispatch(drop.action as never);
      const after = textOf(readList(store));
      // When steps move, the cursor's place among them is not part of the expectation, so it is
      // taken out of both texts.
      const seen = source.text === '|' ? (text: string) => text : withoutCursor;
      if (seen(after) !== seen(expected))
        wrong.push(
          `${source.text} ${drop.side} ${target.text} of [${before}]: [${after}], not [${expected}]`,
        );
    }
  }
  // Without this lower bound the test would pass even if every drop were refused.
  expect(accepted).toBeGreaterThan(80);
  expect(wrong).toEqual([]);
});

test('a step that is dragged from one use of a flow to another one moves in both', () => {
  const store = openTest([own('a'), flow('F', 'x', 'y', 'z'), own('b'), flow('F', 'x', 'y', 'z')]);
  const list = readList(store);
  const { flowSteps } = getPresentRecordingState(store.getState());
  // x comes from the first use, at [1, 0], and y from the second, at [3, 1].
  const [x, y] = [list.find(({ text }) => text === 'x')!, list.findLast(({ text }) => text === 'y')!];
  const drop = planDrop(flowSteps, itemOf(x), y.place);
  expect(drop?.side).toBe('below');
  store.dispatch(drop!.action as never);
  // Below y is [3, 2]. The two uses share their steps, so taking x out closes a gap before that
  // position and it becomes [3, 1]: x lands between y and z in both.
  expect(withoutCursor(textOf(readList(store)))).toBe('a F( y x z )F b F( y x z )F');
});
