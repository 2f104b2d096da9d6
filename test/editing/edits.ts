/*
 * Draws random edits of the test that the session holds. An entry of the table looks at the
 * current steps, picks a place with the session's random numbers and returns an Edit: a function
 * that dispatches the action, and what should come, go or move once it has run. The expectations
 * are worked out from the state before the action. Entries for a selection dispatch while they are
 * drawn as well, because the selection has to stand before the edit can be described.
 */
import { escapeZerezuzezoString } from '../../src/model/page/index.ts';
import {
  type ExecuteFlowStep,
  FlowSteps,
  flowKeyOf,
  isStepWithReusableFlow as isFlow,
  type StepIndex,
  type TrainerStep,
} from '../../src/model/steps/index.ts';
import { placeFlowItem } from '../../src/trainer/recording/record-flow-item.ts';
import { insertFlow, placeFlow } from '../../src/trainer/recording/reusable-flows.ts';
import { getTrainingSessionState } from '../../src/trainer/store/selectors.ts';
import {
  bulkCopyAndPasteSelectedSteps,
  bulkDeleteSteps,
  bulkDuplicateSelectedSteps,
  clearAllSelectedSteps,
  deleteFlow,
  deleteStep,
  disableFlowItem,
  duplicateFlowItem,
  enableFlowItem,
  expandOrContractFlow,
  moveStep,
  saveStepAnnotations,
  saveStepDescription,
  selectStepForBulkAction,
  toggleFlow,
} from '../../src/trainer/store/slices/recording-state/actions.ts';
import { walkSteps } from '../../src/trainer/store/slices/recording-state/selection.ts';
import { dragAnything } from './drags.ts';
import { anyOf, contentOf, dispatch, idOf, session, state, stepsOfFlow, tree, upTo } from './session.ts';

/**
 * Contents are the strings of contentOf, so two steps with equal text, annotations and disabled
 * state look the same. A move changes none of these, which is why it is told by ids.
 */
export interface Edit {
  /**
   * Dispatches when it is called, not when the edit is drawn, so a caller can note the state in
   * between.
   */
  run: () => unknown;
  /** What comes into the test and what goes out of it. */
  come?: string[];
  gone?: string[];
  /** By their ids. */
  moved?: string[];
}
type Place = ReturnType<typeof walkSteps>[number];

/**
 * One counter for messages, flow names and parameter values, so that none of them repeats: "step
 * 1" may be followed by "Flow 2".
 */
let names = 0;
export const echo = () => ({ listener: 'echo', message: `step ${++names}` });
/**
 * Texts that escaping could damage: in the first a backslash stands before an n and must not
 * become a line break, in the last one stands before a quote.
 */
const words = ['C:\\new', 'Say "hi"', 'two\nlines', '', 'ログイン \\" \\\\n'];
const anyWords = () => escapeZerezuzezoString(anyOf(words));

const plainSteps = (): Place[] => walkSteps(tree()).filter(({ step }) => !isFlow(step));
/** One that others have deleted has nothing left to edit. */
const flows = (): Place[] => walkSteps(tree()).filter(({ step }) => isFlow(step) && step.flow);
/**
 * The step itself is counted, so 1 means that no other step uses the flow.
 */
const usesOf = (step: TrainerStep) =>
  flows().filter(other => flowKeyOf(other.step) === flowKeyOf(step)).length;

/**
 * If there is a flow, four draws in ten lead into one, the others into the test's own list. The +
 * 1 admits the place behind the last step: with 3 steps upTo(4) gives 0 to 3, and an empty list
 * gives 0.
 */
export function anyPosition(): StepIndex {
  const flow = anyOf(flows());
  return flow && session.random() < 0.4
    ? [...flow.index, upTo(stepsOfFlow(flow.step).length + 1)]
    : [upTo(tree().steps.length + 1)];
}

/** An edit of the place that is drawn; none where there is no such place. */
const at = (places: () => Place[], edit: (place: Place) => Edit) => () => {
  // The places are looked up at each draw, since earlier edits have changed the tree. Of an empty
  // list anyOf gives undefined, and that is returned instead of an edit.
  const place = anyOf(places());
  return place && edit(place);
};
const onPlainStep = (edit: (place: Place) => Edit) => at(plainSteps, edit);
const onFlow = (edit: (place: Place) => Edit) => at(flows, edit);

/** An edit of some steps that have been selected one by one. */
const onSelection = (edit: (steps: TrainerStep[]) => Edit) => () => {
  // Takes a step with a chance of 0.3, so about 3 of 10. If none is taken, nothing is dispatched
  // and an earlier selection stays.
  const chosen = plainSteps().filter(() => session.random() < 0.3);
  if (!chosen.length) return undefined;
  // What an earlier edit has left selected would otherwise mix into this selection.
  dispatch(clearAllSelectedSteps());
  for (const { index } of chosen) dispatch(selectStepForBulkAction({ stepIndex: index }));
  // Read again, as the marks are set only now. The Set keeps a step once even if the walk meets it
  // at several uses of its flow.
  return edit([...new Set(plainSteps().flatMap(({ step }) => (step.isSelected ? step : [])))]);
};

/** What people do with a test; nothing where it offers no place for it. */
export const edits: Record<string, () => Edit | undefined> = {
  record: () => {
    const item = echo();
    // As much of a step as contentOf reads; missing annotations count as empty ones.
    const step = { message: item.message, disabled: false };
    return { run: () => dispatch(placeFlowItem(item)), come: [contentOf(step)] };
  },
  'create a variable': () => {
    // Just v0, v1 and v2, so the same variable is sometimes created again.
    const name = `v${upTo(3)}`;
    const variable = {
      name: `user.${name}`,
      humanizedName: name,
      variableType: 'generated',
      pattern: 'x',
      value: 'x',
    };
    // Without a message contentOf falls back to the name of the variable, such as user.v1.
    return {
      run: () => dispatch(placeFlowItem({ listener: 'set-variable', variable })),
      come: [contentOf({ variable, disabled: false })],
    };
  },
  replace: onPlainStep(({ step, index }) => {
    const item = echo();
    // Annotations and the disabled state are expected to outlast the replacement.
    const edited = { ...step, message: item.message };
    return {
      run: () => dispatch(placeFlowItem(item, index)),
      gone: [contentOf(step)],
      come: [contentOf(edited)],
    };
  }),
  annotate: onPlainStep(({ step, index }) => {
    const annotations = { description: anyWords(), note: anyWords() };
    return {
      run: () => dispatch(saveStepAnnotations(annotations, index)),
      gone: [contentOf(step)],
      come: [contentOf({ ...step, annotations })],
    };
  }),
  'disable or enable': onPlainStep(({ step, index }) => ({
    run: () => dispatch(step.disabled ? enableFlowItem(index) : disableFlowItem(index)),
    gone: [contentOf(step)],
    come: [contentOf({ ...step, disabled: !step.disabled })],
  })),
  delete: onPlainStep(({ step, index }) => ({
    run: () => dispatch(deleteStep(index)),
    gone: [contentOf(step)],
  })),
  duplicate: onPlainStep(({ step, index }) => ({
    run: () => dispatch(duplicateFlowItem(index)),
    come: [contentOf(step)],
  })),
  move: onPlainStep(({ step, index }) => {
    const target = anyPosition();
    // With a selected step the others go, too.
    const moved = step.isSelected
      ? plainSteps().flatMap(other => (other.step.isSelected ? other.step : []))
      : [step];
    // idOf gives an id to a step that has none, here still before the move, so the step can be
    // found again afterwards.
    return { run: () => dispatch(moveStep(index, target)), moved: moved.map(idOf) };
  }),
  drag: dragAnything,
  'delete a selection': onSelection(steps => ({
    run: () => dispatch(bulkDeleteSteps()),
    gone: steps.map(contentOf),
  })),
  'duplicate a selection': onSelection(steps => ({
    run: () => dispatch(bulkDuplicateSelectedSteps()),
    come: steps.map(contentOf),
  })),
  'paste a selection': onSelection(steps => ({
    run: () => dispatch(bulkCopyAndPasteSelectedSteps()),
    come: steps.map(contentOf),
  })),
  'move a selection': onSelection(steps => {
    // There is a first one, because onSelection stops before this if it has chosen nothing.
    const [first] = plainSteps().filter(({ step }) => step.isSelected);
    const target = anyPosition();
    return { run: () => dispatch(moveStep(first!.index, target)), moved: steps.map(idOf) };
  }),
  'make a flow of a selection': onSelection(() => ({
    // Nothing comes or goes: contents counts steps inside flows like those outside.
    run: () => dispatch(placeFlow({ flow: { description: `Flow ${++names}` } })),
  })),

  'insert a flow': () => {
    // Needs at least one flow in session.shared.
    const flow = anyOf(session.shared)!;
    // Steps of a flow count once however often it is used, so a further use brings nothing new.
    const isUsed = flows().some(({ step }) => flowKeyOf(step) === flow.invariant_id);
    const stored = new FlowSteps();
    stored.import(flow, {}, {});
    const trainingSession = getTrainingSessionState(state());
    return {
      run: () => dispatch(insertFlow({ flow, trainingSession })),
      come: isUsed ? [] : stored.steps.map(contentOf),
    };
  },
  'rename a flow': onFlow(({ index }) => ({
    run: () => dispatch(saveStepDescription(`Name ${++names}`, index)),
  })),
  'change parameters': onFlow(({ step, index }) => {
    const flow = {
      ...(step as ExecuteFlowStep).flow,
      parameters: [{ name: 'size', default_value: `${++names}` }],
    };
    return { run: () => dispatch(placeFlow({ flow, index })) };
  }),
  'duplicate a flow': onFlow(({ step, index }) => ({
    // Copies of a flow with an invariant id share its steps; without one the copy is expected to
    // bring its own.
    run: () => dispatch(duplicateFlowItem(index)),
    come: (step as ExecuteFlowStep).flowInvariantId ? [] : stepsOfFlow(step).map(contentOf),
  })),
  'remove a flow': onFlow(({ step, index }) => ({
    // While another use is left, the steps stay in the test.
    run: () => dispatch(deleteFlow(index)),
    gone: usesOf(step) > 1 ? [] : stepsOfFlow(step).map(contentOf),
  })),
  'dissolve a flow': onFlow(({ step, index }) => ({
    // The steps stay behind as plain ones. With two uses the other one keeps the flow's steps, so
    // these are added; with a single use they merely leave the flow, which contents does not
    // notice.
    run: () => dispatch(deleteStep(index)),
    come: usesOf(step) > 1 ? stepsOfFlow(step).map(contentOf) : [],
  })),
  'move an end of a flow': onFlow(({ index }) => {
    const target = anyPosition();
    return {
      run: () => dispatch(expandOrContractFlow(session.random() < 0.5 ? 'start' : 'end', index, target)),
    };
  }),
  'open or close a flow': onFlow(({ step, index }) => ({
    run: () => dispatch(toggleFlow(index, !(step as ExecuteFlowStep).collapsed)),
  })),
};
