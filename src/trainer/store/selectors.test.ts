/*
 * Checks selectors against the initial state of a real trainer store, with some fields of the
 * recording and the variables replaced. A table covers when saving is disabled. The other tests
 * cover the defaults without a session, the wording of a step, and which variables a position can
 * use.
 */
import { expect, test } from 'vitest';
import { EchoStep } from '../../model/steps/index.ts';
import { createTrainerStore } from './create-store.ts';
import {
  getStep,
  getTrainingTestType,
  getVariableCollections,
  isMobileTrainingSession,
  isReplayActive,
  saveShouldBeDisabled,
} from './selectors.ts';
import type { RootState } from './state.ts';

/**
 * Both arguments are merged shallowly into the present of their histories, so a given `variables`
 * map replaces the whole initial one.
 */
const state = (recording: object = {}, variables: object = {}): RootState => {
  const initial = createTrainerStore().getState();
  const { recordingState } = initial;
  const present = { ...recordingState.present, ...recording };
  return {
    ...initial,
    recordingState: { ...recordingState, present },
    variables: { ...initial.variables, present: { ...initial.variables.present, ...variables } },
  };
};
const withEcho = (message: string) => {
  const { flowSteps } = state().recordingState.present;
  flowSteps.steps.push(new EchoStep(message));
  return { flowSteps };
};

// In the first row both pristine flags are false, so only the empty step list disables saving; in
// the last the running save does, although there is work.
test.each<[string, object, object, boolean]>([
  ['no step', { testPristine: false }, { variablesPristine: false }, true],
  ['nothing changed', withEcho(''), {}, true],
  ['only the variables changed', withEcho(''), { variablesPristine: false }, false],
  ['only the steps changed', { ...withEcho(''), testPristine: false }, {}, false],
  ['a save runs', { ...withEcho(''), testPristine: false, saveInProgress: true }, {}, true],
])('saving with %s', (_, recording, variables, isDisabled) => {
  expect(saveShouldBeDisabled(state(recording, variables))).toBe(isDisabled);
});

test('a state without a session is that of a browser test at rest', () => {
  expect([getTrainingTestType({}), isMobileTrainingSession({}), isReplayActive({})]).toEqual([
    'browser',
    false,
    false,
  ]);
  expect(isMobileTrainingSession('mobile')).toBe(true);
});

test('a step as people read it, and the variables that it can use', () => {
  const variable = (name: string, flowStepIndex: number[], more: object = {}) => ({
    name: `user.${name}`,
    humanizedName: name,
    variableType: 'generated',
    flowStepIndex,
    ...more,
  });
  const user = {
    early: variable('early', [0]),
    late: variable('late', [3], { readOnly: true }),
    given: variable('given', [], { variableType: 'input' }),
  };
  const now = state({ ...withEcho('Hello {{@user.early}}'), nextStepIndex: [3] }, { variables: { user } });
  expect(getStep(now, [0])).toMatchObject({ message: 'Hello {{@early}}' });
  // The copy is a new state with the same steps and variables, so the memoized selector must
  // return the very same object.
  expect(getStep(now, [0])).toBe(getStep({ ...now }, [0]));
  expect([getStep(now, [1]), getStep(now, undefined)]).toEqual([undefined, undefined]);

  const names = (flowStepIndex?: number[]) => {
    const { usableVariablesAsMap, editableVariablesAsList, inputVariablesAsList } = getVariableCollections(
      now,
      {
        flowStepIndex,
      },
    );
    const lists = [Object.values(usableVariablesAsMap), editableVariablesAsList, inputVariablesAsList];
    return lists.map(list => list.map(({ humanizedName }) => humanizedName));
  };
  // An empty index counts as none, so the cursor at [3] applies: `late`, which belongs to step [3]
  // itself, is not usable yet.
  expect(names([])).toEqual([['early', 'given'], ['early', 'given'], ['given']]);
  // Past step [3] `late` can be used, but being read-only it stays out of the editable list.
  expect(names([4])).toEqual([['early', 'late', 'given'], ['early', 'given'], ['given']]);
  expect(names([0])[0]).toEqual(['given']);
});
