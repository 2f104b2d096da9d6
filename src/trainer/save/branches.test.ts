import { expect, test } from 'vitest';
import { createBranchAndSwitch, SAVE_AND_CLOSE, switchBranch } from '../store/requests/saving.ts';
import { deleteStep } from '../store/slices/recording-state/actions.ts';
import {
  api,
  begin,
  closeSession,
  isUnsaved,
  opened,
  posted,
  record,
  response,
  save,
  sent,
  service,
  session,
  steps,
  store,
  stored,
} from '../testing/saving-stage.ts';

test('on another branch the test is saved beside the one before, and each branch loads its own', async () => {
  record('a');
  await save();
  await store.dispatch(createBranchAndSwitch('new & #1/x'));
  expect(store.getState().branches).toMatchObject({
    currentBranch: { name: 'new & #1/x' },
    isSwitching: false,
  });
  expect(isUnsaved()).toBe(true);
  record('b');
  await save();
  expect([await stored(), await stored('new & #1/x')]).toEqual([['a'], ['a b']]);
  expect(posted.at(-1)!.pushPath).toContain('/current?branch=new%20%26%20%231%2Fx');

  await store.dispatch(switchBranch({ name: 'master' }));
  expect(steps()).toEqual(['a']);
  expect(isUnsaved()).toBe(false);
  expect(store.getState().recordingState.past).toEqual([]);

  // Carried over from a branch where alone they were changed.
  await store.dispatch(switchBranch({ name: 'new & #1/x' }));
  record('c');
  sent.length = 0;
  await store.dispatch(switchBranch({ name: 'third' }, { persistCurrentChanges: true }));
  expect(sent).toEqual([]);
  await save();
  expect(await stored('third')).toEqual(['c a b']);

  record('d');
  await store.dispatch(switchBranch({ name: 'master' }, { saveBranchFirst: true }));
  expect(steps()).toEqual(['a']);
  expect(await stored('third')).toEqual(['c d a b']);
});

test('a test that was saved on a branch keeps the steps that nobody has changed there', async () => {
  record('a', 'b');
  await save();
  await store.dispatch(createBranchAndSwitch('mine'));
  await save();
  await store.dispatch(switchBranch({ name: 'master' }));
  store.dispatch(deleteStep([0]));
  await save();
  expect([await stored(), await stored('mine')]).toEqual([['b'], ['a b']]);
});

test('steps that come along to a branch overwrite nothing unasked that was saved there', async () => {
  record('a');
  await save();
  await store.dispatch(createBranchAndSwitch('theirs'));
  await save();
  await store.dispatch(switchBranch({ name: 'master' }));
  record('mine');
  const comeAlong = (name: string) => store.dispatch(switchBranch({ name }, { persistCurrentChanges: true }));
  await comeAlong('theirs');
  await save();
  expect(opened).toHaveBeenCalledExactlyOnceWith('open-save-conflict');
  expect(await stored('theirs')).toEqual(['a']);
  await store.dispatch({ type: 'B_SAVE_OVER_CONFLICT' });
  expect(await stored('theirs')).toEqual(['mine a']);

  // Back on a branch that the steps come from, only what somebody else has saved meanwhile is in the way.
  await comeAlong('master');
  await save();
  expect(await stored()).toEqual(['mine a']);
  await comeAlong('theirs');
  await api.tests.updateTest(session().journey.id!, { name: 'Theirs' }, 'theirs');
  opened.mockClear();
  await save();
  expect(opened).toHaveBeenCalledExactlyOnceWith('open-save-conflict');
});

test('a change of branch waits for the save before it, which says nothing of the new branch', async () => {
  record('a');
  await save();
  record('b');
  const saving = save();
  await store.dispatch(switchBranch({ name: 'one' }, { persistCurrentChanges: true }));
  await saving;
  expect([steps(), isUnsaved(), await stored()]).toEqual([['a', 'b'], true, ['a b']]);
});

test.each([
  ['PATCH', { saveBranchFirst: true }],
  ['GET', { saveBranchFirst: false }],
])(
  'what is recorded while a switch waits for its %s keeps the session on its branch',
  async (method, how) => {
    record('a');
    await save();
    if (how.saveBranchFirst) record('b');
    let isLate = true;
    service.fault = request => {
      if (isLate && request.method === method) {
        isLate = false;
        record('late');
      }
      return undefined;
    };
    await store.dispatch(switchBranch({ name: 'other' }, how));
    expect(response()).toMatchObject({
      level: 'error',
      message: expect.stringContaining('The branch is the same'),
    });
    expect(steps()).toContain('late');
    expect(isUnsaved()).toBe(true);
    expect(store.getState().branches.currentBranch.name).toBe('master');
  },
);

test('a failed switch leaves the session on its branch with all its changes', async () => {
  record('a');
  await save();
  record('b');
  service.fault = ({ method }) => (method === 'PATCH' ? 403 : undefined);
  await store.dispatch(switchBranch({ name: 'other' }, { saveBranchFirst: true }));
  expect(response()).toMatchObject({ level: 'error', message: 'Error saving branch before switch' });
  service.fault = () => 404;
  await store.dispatch(switchBranch({ name: 'other' }));
  expect(response()).toMatchObject({ level: 'error', message: 'Error loading flows on branch' });
  expect(store.getState().branches).toMatchObject({ currentBranch: { name: 'master' }, isSwitching: false });
  expect(steps()).toEqual(['a', 'b']);
  expect(isUnsaved()).toBe(true);
});

test.each([
  ['a save', 'PATCH', () => save(SAVE_AND_CLOSE)],
  ['a change of branch', 'GET', () => store.dispatch(switchBranch({ name: 'other' }))],
  ['a new branch', 'POST', () => store.dispatch(createBranchAndSwitch('newer'))],
])('%s that outlasts its session leaves the next one alone', async (_, method, begun) => {
  record('a');
  await save();
  const { id } = session().journey;
  record('b');
  const openNext = () => {
    begin();
    record('next');
  };
  service.fault = request => {
    if (request.method === method && request.baseUrl.includes('/test/journey/')) openNext();
    return undefined;
  };
  const running = begun();
  if (method === 'POST') openNext();
  await running;
  expect([steps(), isUnsaved(), session().journey.id]).toEqual([['next'], true, undefined]);
  expect(store.getState().branches.currentBranch.name).toBe('master');
  expect(closeSession).not.toHaveBeenCalled();
  if (method !== 'PATCH') return;
  expect(await stored('master', id)).toEqual(['a b']);
  expect(posted.at(-1)).toMatchObject({ action: 'TRAINER_SAVE_REFRESH', journeyVariantId: id });
});
