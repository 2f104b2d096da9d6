import { expect, test } from 'vitest';
import { createBranchAndSwitch, SAVE_AND_CLOSE, switchBranch } from '../store/requests/saving.ts';
import { deleteStep } from '../store/slices/recording-state/actions.ts';
import {
  api,
  closeSession,
  opened,
  posted,
  sent,
  service,
  store,
  training,
} from '../testing/saving-stage.ts';

test('on another branch the test is saved beside the one before, and each branch loads its own', async () => {
  await training.recordAndSave('a');
  await store.dispatch(createBranchAndSwitch('new & #1/x'));
  expect(store.getState().branches).toMatchObject({
    currentBranch: { name: 'new & #1/x' },
    isSwitching: false,
  });
  expect(training.isUnsaved()).toBe(true);
  await training.recordAndSave('b');
  expect([await training.stored(), await training.stored('new & #1/x')]).toEqual([['a'], ['a b']]);
  expect(posted.at(-1)!.pushPath).toContain('/current?branch=new%20%26%20%231%2Fx');

  await store.dispatch(switchBranch({ name: 'master' }));
  expect(training.steps()).toEqual(['a']);
  expect(training.isUnsaved()).toBe(false);
  expect(store.getState().recordingState.past).toEqual([]);

  // Carried over from a branch where alone they were changed.
  await store.dispatch(switchBranch({ name: 'new & #1/x' }));
  training.record('c');
  sent.length = 0;
  await store.dispatch(switchBranch({ name: 'third' }, { persistCurrentChanges: true }));
  expect(sent).toEqual([]);
  await training.save();
  expect(await training.stored('third')).toEqual(['c a b']);

  training.record('d');
  await store.dispatch(switchBranch({ name: 'master' }, { saveBranchFirst: true }));
  expect(training.steps()).toEqual(['a']);
  expect(await training.stored('third')).toEqual(['c d a b']);
});

test('a test that was saved on a branch keeps the steps that nobody has changed there', async () => {
  await training.recordAndSave('a', 'b');
  await store.dispatch(createBranchAndSwitch('mine'));
  await training.save();
  await store.dispatch(switchBranch({ name: 'master' }));
  store.dispatch(deleteStep([0]));
  await training.save();
  expect([await training.stored(), await training.stored('mine')]).toEqual([['b'], ['a b']]);
});

test('steps that come along to a branch overwrite nothing unasked that was saved there', async () => {
  await training.recordAndSave('a');
  await store.dispatch(createBranchAndSwitch('theirs'));
  await training.save();
  await store.dispatch(switchBranch({ name: 'master' }));
  training.record('mine');
  const comeAlong = (name: string) => store.dispatch(switchBranch({ name }, { persistCurrentChanges: true }));
  await comeAlong('theirs');
  await training.save();
  expect(opened).toHaveBeenCalledExactlyOnceWith('open-save-conflict');
  expect(await training.stored('theirs')).toEqual(['a']);
  await store.dispatch({ type: 'B_SAVE_OVER_CONFLICT' });
  expect(await training.stored('theirs')).toEqual(['mine a']);

  // Back on a branch that the steps come from, only what somebody else has saved meanwhile is in the way.
  await comeAlong('master');
  await training.save();
  expect(await training.stored()).toEqual(['mine a']);
  await comeAlong('theirs');
  await api.tests.updateTest(training.session().journey.id!, { name: 'Theirs' }, 'theirs');
  opened.mockClear();
  await training.save();
  expect(opened).toHaveBeenCalledExactlyOnceWith('open-save-conflict');
});

test('a change of branch waits for the save before it, which says nothing of the new branch', async () => {
  await training.recordAndSave('a');
  training.record('b');
  const saving = training.save();
  await store.dispatch(switchBranch({ name: 'one' }, { persistCurrentChanges: true }));
  await saving;
  expect([training.steps(), training.isUnsaved(), await training.stored()]).toEqual([
    ['a', 'b'],
    true,
    ['a b'],
  ]);
});

test.each([
  ['PATCH', { saveBranchFirst: true }],
  ['GET', { saveBranchFirst: false }],
])(
  'what is recorded while a switch waits for its %s keeps the session on its branch',
  async (method, how) => {
    await training.recordAndSave('a');
    if (how.saveBranchFirst) training.record('b');
    let isLate = true;
    service.fault = request => {
      if (isLate && request.method === method) {
        isLate = false;
        training.record('late');
      }
      return undefined;
    };
    await store.dispatch(switchBranch({ name: 'other' }, how));
    expect(training.response()).toMatchObject({
      level: 'error',
      message: expect.stringContaining('The branch is the same'),
    });
    expect(training.steps()).toContain('late');
    expect(training.isUnsaved()).toBe(true);
    expect(store.getState().branches.currentBranch.name).toBe('master');
  },
);

test('a failed switch leaves the session on its branch with all its changes', async () => {
  await training.recordAndSave('a');
  training.record('b');
  service.fault = ({ method }) => (method === 'PATCH' ? 403 : undefined);
  await store.dispatch(switchBranch({ name: 'other' }, { saveBranchFirst: true }));
  expect(training.response()).toMatchObject({ level: 'error', message: 'Error saving branch before switch' });
  service.fault = () => 404;
  await store.dispatch(switchBranch({ name: 'other' }));
  expect(training.response()).toMatchObject({ level: 'error', message: 'Error loading flows on branch' });
  expect(store.getState().branches).toMatchObject({ currentBranch: { name: 'master' }, isSwitching: false });
  expect(training.steps()).toEqual(['a', 'b']);
  expect(training.isUnsaved()).toBe(true);
});

test.each([
  ['a save', 'PATCH', () => training.save(SAVE_AND_CLOSE)],
  ['a change of branch', 'GET', () => store.dispatch(switchBranch({ name: 'other' }))],
  ['a new branch', 'POST', () => store.dispatch(createBranchAndSwitch('newer'))],
])('%s that outlasts its session leaves the next one alone', async (_, method, begun) => {
  await training.recordAndSave('a');
  const { id } = training.session().journey;
  training.record('b');
  const openNext = () => {
    training.begin();
    training.record('next');
  };
  service.fault = request => {
    if (request.method === method && request.baseUrl.includes('/test/journey/')) openNext();
    return undefined;
  };
  const running = begun();
  if (method === 'POST') openNext();
  await running;
  expect([training.steps(), training.isUnsaved(), training.session().journey.id]).toEqual([
    ['next'],
    true,
    undefined,
  ]);
  expect(store.getState().branches.currentBranch.name).toBe('master');
  expect(closeSession).not.toHaveBeenCalled();
  if (method !== 'PATCH') return;
  expect(await training.stored('master', id)).toEqual(['a b']);
  expect(posted.at(-1)).toMatchObject({ action: 'TRAINER_SAVE_REFRESH', journeyVariantId: id });
});
