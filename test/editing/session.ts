import { expect } from 'vitest';
import { escapeZerezuzezoString } from '../../src/model/page/index.ts';
import {
  type Flow,
  flowKeyOf,
  getStepsForFlow,
  isStepWithReusableFlow as isFlow,
  type TrainerStep,
} from '../../src/model/steps/index.ts';
import type { StoreAction } from '../../src/trainer/store/action.ts';
import { getFlowSteps, getNextStepIndex } from '../../src/trainer/store/selectors.ts';
import { lengthOfListAt } from '../../src/trainer/store/slices/recording-state/positions.ts';
import type { TrainerStore } from '../../src/trainer/store/store.ts';

/** The session in which a test is being edited at random. */
export const session = {} as {
  store: TrainerStore;
  /** From 0 up to 1. */
  random: () => number;
  /** The service's flows that the test may take in. */
  shared: Flow[];
};

export const state = () => session.store.getState();
export const tree = () => getFlowSteps(state());
export const dispatch = (action: unknown): any => session.store.dispatch(action as StoreAction);

export const upTo = (limit: number) => Math.floor(session.random() * limit);
export const anyOf = <Item>(items: readonly Item[]): Item | undefined => items[upTo(items.length)];

export const idOf = (step: TrainerStep): string => {
  // Recorded steps have none before they are copied.
  if (!step.stepId()) step.setStepId(crypto.randomUUID());
  return step.stepId()!;
};

/** A step with all that its user has put into it. */
export const contentOf = (step: any): string =>
  JSON.stringify([
    step.message ?? step.variable.name,
    step.disabled,
    step.annotations?.description || '',
    step.annotations?.note || '',
  ]);

export const stepsOfFlow = (step: TrainerStep) => getStepsForFlow(tree(), flowKeyOf(step));

/** Of all steps of the test; those of a flow that it uses several times are there once. */
export function contents(): string[] {
  const { steps } = tree();
  const flows = new Map(steps.filter(isFlow).map(step => [flowKeyOf(step), stepsOfFlow(step)]));
  return [...steps.filter(step => !isFlow(step)), ...[...flows.values()].flat()].map(contentOf).sort();
}

/** The test as the service has to have it. */
export const outline = () =>
  tree().steps.map(step => {
    if (!isFlow(step)) return contentOf(step);
    if (!step.flow) return { missing: step.flowInvariantId };
    const { description, parameters = [] } = step.flow as Flow;
    const name = step.annotations?.description || escapeZerezuzezoString(description);
    return { name, parameters, steps: stepsOfFlow(step).map(contentOf) };
  });

/** The steps after the cursor in its list, and which list that is. */
export function placeOfCursor() {
  const cursor = getNextStepIndex(state());
  const { flowSteps, stepPath } = tree().toStepContext(cursor);
  expect(cursor.at(-1)).toBeLessThanOrEqual(lengthOfListAt({ flowSteps: tree() }, cursor));
  expect(flowSteps).toBeDefined();
  const ids = flowSteps!.steps.map(idOf);
  return {
    list: cursor.length > 1 ? idOf(stepPath.at(-2)!) : 'own',
    ids,
    following: ids.slice(cursor.at(-1)),
  };
}

/** What an undo brings back: the steps and the cursor, but not what the session or the service has learned since. */
export const undone = (): string =>
  JSON.stringify([
    tree().steps.map(step => (isFlow(step) ? stepsOfFlow(step).map(contentOf) : contentOf(step))),
    getNextStepIndex(state()),
  ]);
