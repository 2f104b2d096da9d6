import { expect, test, vi } from 'vitest';
import type { ExecuteFlowStep, Flow } from '../../model/steps/index.ts';
import { placeFlowItem } from '../recording/record-flow-item.ts';
import { insertFlow } from '../recording/reusable-flows.ts';
import { getPresentRecordingState } from '../store/selectors.ts';
import { deleteStep, loadJourney } from '../store/slices/recording-state/actions.ts';
import { api, createFlow, opened, store, training, workspace } from '../testing/saving-stage.ts';
import { loadTrainingSession } from './branches.ts';

test('what somebody else has saved is only overwritten when the user says so', async () => {
  await training.recordAndSave('mine');
  const { id, flows } = training.session().journey;
  await api.flows.updateFlow(flows[0]!, { script: 'echo("theirs")' });
  await api.tests.updateTest(id!, { name: 'Theirs' });
  await training.recordAndSave('more');
  expect(training.response()).toMatchObject({
    level: 'error',
    message: expect.stringContaining('somebody else'),
  });
  expect(opened).toHaveBeenCalledExactlyOnceWith('open-save-conflict');
  expect(await training.stored()).toEqual(['theirs']);
  expect(training.isUnsaved()).toBe(true);

  await store.dispatch({ type: 'B_SAVE_OVER_CONFLICT' });
  expect(await training.stored()).toEqual(['mine more']);
  expect(training.isUnsaved()).toBe(false);
});

test('steps that somebody else has changed are not taken out of the test unasked', async () => {
  const shared = await createFlow({ reusable: true, description: 'Log in', script: 'echo("login")' });
  training.record('a');
  await store.dispatch(insertFlow({ flow: shared, trainingSession: training.session() }));
  await training.recordAndSave('b');
  const { flows } = training.session().journey;
  await api.flows.updateFlow(flows[2]!, { script: 'echo("b")\necho("theirs")' });
  store.dispatch(deleteStep([2]));
  await training.save();
  expect(training.response()).toMatchObject({ message: expect.stringContaining('somebody else') });
  expect(await training.stored()).toEqual(['a', 'login', 'b theirs']);
  await store.dispatch({ type: 'B_SAVE_OVER_CONFLICT' });
  expect(await training.stored()).toEqual(['a', 'login']);
});

test('who saves over the version of somebody else changes nothing that they have left alone', async () => {
  const shared = await createFlow({ reusable: true, description: 'Log in', script: 'echo("login")' });
  training.record('a');
  await store.dispatch(insertFlow({ flow: shared, trainingSession: training.session() }));
  await training.recordAndSave('b');
  const { id, flows } = training.session().journey;
  const theirs = { url: 'https://new.example', environment_id: 'staging' };
  await api.flows.updateFlow(flows[0]!, { script: 'echo("theirs")' });
  await api.tests.updateTest(id!, theirs);
  await training.recordAndSave('c');
  await store.dispatch({ type: 'B_SAVE_OVER_CONFLICT' });
  expect([await training.stored(), training.steps()]).toEqual([
    ['theirs', 'login', 'b c'],
    ['theirs', undefined, 'b', 'c'],
  ]);
  await training.recordAndSave('d');
  expect([training.response(), await training.stored()]).toEqual([{}, ['theirs', 'login', 'b c d']]);
  expect(await api.tests.getTest(id!)).toMatchObject(theirs);

  // Where both have changed the same steps, others may have gone over into them, and would be lost.
  for (const [script, list] of [
    ['echo("theirs")', flows],
    ['', flows.slice(1)],
  ] as const) {
    await api.flows.updateFlow(flows[0]!, { script });
    await api.flows.updateFlow(flows[2]!, { script: 'echo("moved")' });
    await api.tests.updateTest(id!, { flows: [...list] });
    training.record('e');
    const mine = training.steps();
    await training.save();
    await store.dispatch({ type: 'B_SAVE_OVER_CONFLICT' });
    expect([training.steps(), (await training.stored()).join(' ')]).toEqual([
      mine,
      `theirs login ${mine.slice(2).join(' ')}`,
    ]);
  }
});

test('a flow that the user puts into the list while a save runs was deleted by nobody', async () => {
  const shared = await createFlow({ reusable: true, description: 'Log in', script: 'echo("login")' });
  training.record('a');
  const saving = training.save();
  await store.dispatch(insertFlow({ flow: shared, trainingSession: training.session() }));
  await saving;
  expect([await training.stored(), training.response(), training.isUnsaved()]).toEqual([['a'], {}, true]);
  await training.save();
  expect([await training.stored(), training.response()]).toEqual([['a', 'login'], {}]);
});

test('where somebody else has changed the test itself, no flow is written either', async () => {
  await training.recordAndSave('mine');
  await api.tests.updateTest(training.session().journey.id!, { name: 'Theirs' });
  await training.recordAndSave('more');
  expect([training.response().level, await training.stored()]).toEqual(['error', ['mine']]);
});

test('a shared flow that somebody else changes is never overwritten, and nothing else is written then', async () => {
  const shared = await createFlow({ reusable: true, description: 'Log in', script: 'echo("one")' });
  training.record('own');
  const listed = { ...shared };
  await api.flows.updateFlow(shared.id!, { script: 'echo("one")\necho("theirs")' } as never);
  // The list with the flow is older than that.
  await store.dispatch(insertFlow({ flow: listed, trainingSession: training.session() }));
  store.dispatch(placeFlowItem({ listener: 'echo', message: 'mine' }, [1, 0]));
  await training.save();
  expect(await training.stored()).toEqual(['own', 'mine theirs']);

  training.record('more');
  store.dispatch(placeFlowItem({ listener: 'echo', message: 'yours' }, [1, 0]));
  store.dispatch(placeFlowItem({ listener: 'echo', message: 'changed' }, [0]));
  await api.flows.updateFlow(shared.id!, { script: 'echo("theirs")' } as never);
  for (const insertion of [undefined, { flow: listed, trainingSession: training.session() }]) {
    if (insertion) await store.dispatch(insertFlow(insertion));
    await training.save();
    expect(training.response()).toMatchObject({
      level: 'error',
      message: expect.stringContaining('somebody else'),
    });
    expect(await training.stored()).toEqual(['own', 'theirs']);
  }
});

test.each([
  ['comes back', undefined],
  ['is made anew where nothing is left of it', 404],
])('what others have deleted %s when the user wants it', async (_, recovery) => {
  const shared = await createFlow({ reusable: true, description: 'Log in', script: 'echo("login")' });
  training.record('a');
  await store.dispatch(insertFlow({ flow: shared, trainingSession: training.session() }));
  await training.save();
  const { id } = training.session().journey;
  await api.flows.removeFlow(shared.id!);
  await api.tests.removeTest(id!);
  store.dispatch(placeFlowItem({ listener: 'echo', message: 'mine' }, [1, 0]));
  await training.save();
  expect(training.response()).toMatchObject({
    level: 'error',
    message: expect.stringContaining('has deleted'),
  });
  expect(training.session().saveObstacle).toEqual({ isDeleted: true });
  expect(opened).toHaveBeenCalledExactlyOnceWith('open-save-conflict');

  if (recovery) {
    const gone = Object.assign(new Error('Gone'), { status: recovery });
    vi.spyOn(api.tests, 'recoverTest').mockRejectedValueOnce(gone);
    vi.spyOn(api.flows, 'recoverFlow').mockRejectedValueOnce(gone);
  }
  await store.dispatch({ type: 'B_SAVE_OVER_CONFLICT' });
  expect([await training.stored(), training.isUnsaved(), training.response()]).toEqual([
    ['a', 'mine'],
    false,
    {},
  ]);
  expect(training.session().journey.id === id).toBe(!recovery);
  await training.recordAndSave('b');
  expect([await training.stored(), training.isUnsaved()]).toEqual([['a', 'mine', 'b'], false]);
});

test('after a save the list has what others have made of flows that the user left alone', async () => {
  const shared = await createFlow({ reusable: true, description: 'Log in', script: 'echo("login")' });
  const other = await createFlow({ reusable: true, description: 'Pay', script: 'echo("pay")' });
  for (const flow of [shared, other]) {
    await store.dispatch(insertFlow({ flow, trainingSession: training.session() }));
  }
  await training.recordAndSave('a');
  const stepsOf = (flow: Flow) =>
    getPresentRecordingState(store.getState())
      .flowSteps.importedFlow(flow.invariant_id)
      ?.flowSteps.steps.map((step: any) => step.message);
  await api.flows.updateFlow(shared.id!, { script: 'echo("one")\necho("two")' } as never);
  await training.recordAndSave('b');
  expect(training.response()).toMatchObject({
    level: 'warning',
    message: expect.stringContaining('changed “Log in”'),
  });
  expect([stepsOf(shared), training.isUnsaved()]).toEqual([['one', 'two'], false]);
  // From here on it can be changed as if it had been opened like that.
  store.dispatch(placeFlowItem({ listener: 'echo', message: 'three' }, [0, 2]));
  await training.save();
  expect([training.response(), (await api.flows.getFlow(shared.id!)).script]).toEqual([
    {},
    expect.stringContaining('three'),
  ]);

  await api.flows.removeFlow(other.id!);
  await api.tests.updateTest(training.session().journey.id!, { name: 'Buy it' });
  await training.recordAndSave('c');
  await store.dispatch({ type: 'B_SAVE_OVER_CONFLICT' });
  expect(training.response()).toMatchObject({
    level: 'warning',
    message: expect.stringContaining('deleted “Pay”'),
  });
  expect(getPresentRecordingState(store.getState())).toMatchObject({
    sessionName: 'Buy it',
    flowSteps: { steps: [{}, { flowError: 'missing' }, {}, {}, {}] },
  });
  expect([stepsOf(other), training.isUnsaved()]).toEqual([undefined, false]);
  await training.recordAndSave('d');
  expect((await api.tests.getTest(training.session().journey.id!)).flows).toContain(other.invariant_id);
});

test('after a save the list has the steps that others have given the test beside those of the user', async () => {
  const shared = await createFlow({ reusable: true, description: 'Log in', script: 'echo("login")' });
  training.record('a');
  await store.dispatch(insertFlow({ flow: shared, trainingSession: training.session() }));
  await training.recordAndSave('b');
  const [first] = (await api.tests.getFlowsInTest(training.session().journey.id!)).flows!;
  await api.flows.updateFlow(first!.id!, { script: 'echo("a")\necho("theirs")' } as never);
  await training.recordAndSave('c');
  expect(training.response()).toMatchObject({
    level: 'warning',
    message: expect.stringContaining('changed steps of this test'),
  });
  expect([training.steps(), training.isUnsaved()]).toEqual([['a', 'theirs', undefined, 'b', 'c'], false]);
  // Recording goes on where it was, and their steps can be changed like the others.
  training.record('d');
  store.dispatch(deleteStep([0]));
  await training.save();
  expect([training.response(), await training.stored()]).toEqual([{}, ['theirs', 'login', 'b c d']]);
});

test('a shared flow that somebody has deleted keeps its place, and the others their settings', async () => {
  const shared = (description: string) =>
    createFlow({ reusable: true, description, script: 'echo("shared")' });
  const [gone, pay] = [await shared('Log in'), await shared('Pay')];
  const flows = [gone.invariant_id!, pay.invariant_id!];
  const iterations = { 1: { iteration_type: 'fixed', iteration_value: 5 } };
  const { id } = await api.tests.createTest({
    organization_id: workspace,
    name: 'Buy',
    flows,
    iterations,
  } as never);
  await api.flows.removeFlow(gone.id!);
  const opened = { ...training.session(), journey: { ...training.session().journey, id: id! } };
  await store.dispatch(
    loadTrainingSession(
      opened,
      'master',
      () => {},
      () => {},
    ),
  );
  store.dispatch(loadJourney(opened));
  const [missing, kept] = getPresentRecordingState(store.getState()).flowSteps.steps as ExecuteFlowStep[];
  expect([missing!.flowError, kept!.flow!.description, kept!.iterationConfig]).toEqual([
    'missing',
    'Pay',
    iterations[1],
  ]);
  await training.recordAndSave('a');
  expect((await api.tests.getTest(id!)).flows).toEqual(expect.arrayContaining(flows));
});
