import { expect, test } from 'vitest';
import { escapeZerezuzezoString } from '../../model/page/index.ts';
import type { ExecuteFlowStep, Flow } from '../../model/steps/index.ts';
import { setTrainerPorts } from '../host/ports.ts';
import { placeFlowItem } from '../recording/record-flow-item.ts';
import { insertFlow, placeFlow } from '../recording/reusable-flows.ts';
import { answerConfigurationRequests } from '../session/session-configuration.ts';
import { INITIALIZE_TRAINING_SESSION, type StoreAction } from '../store/action.ts';
import { historyActions } from '../store/history.ts';
import { SAVE_AND_CLOSE, switchBranch } from '../store/requests/saving.ts';
import { changeSessionConfiguration } from '../store/requests/session-configuration.ts';
import { getPresentRecordingState } from '../store/selectors.ts';
import {
  deleteStep,
  duplicateFlowItem,
  loadJourney,
  saveStepDescription,
  takeUpUnsavedTest,
} from '../store/slices/recording-state/actions.ts';
import { updateTrainingSession } from '../store/slices/training.ts';
import { fakeTrainerPorts } from '../testing/fake-ports.ts';
import {
  api,
  closeSession,
  createFlow,
  opened,
  posted,
  sent,
  service,
  store,
  training,
  workspace,
} from '../testing/saving-stage.ts';

test('a new test is saved with its flows, shown in the web application, and updated by the next save', async () => {
  const shared = await createFlow({ reusable: true, description: 'Log in', script: 'echo("login")' });
  training.record('a');
  await store.dispatch(insertFlow({ flow: shared, trainingSession: training.session() }));
  training.record('b', 'c');
  expect(training.isUnsaved()).toBe(true);
  await training.save();
  expect(training.response()).toEqual({});
  expect(training.isUnsaved()).toBe(false);
  expect(await training.stored()).toEqual(['a', 'login', 'b c']);
  // The shared flow is as it was, so nobody writes it.
  expect(sent).toEqual([
    'POST /v1/flows?branch=master',
    'POST /v1/flows?branch=master',
    'POST /test/journeys?branch=master',
  ]);
  const { id, invariant_id } = training.session().journey;
  expect(await api.tests.getTest(id!)).toMatchObject({
    name: 'Buy',
    version: 1,
    url: 'https://shop.example',
  });
  expect(posted).toMatchObject([
    { action: 'TRAINER_SAVE_REFRESH', organizationId: workspace, journeyVariantId: id, branchName: 'master' },
    { action: 'TRAINER_NAV_EVENT', pushPath: `/workspaces/${workspace}/train/tests/${invariant_id}/current` },
  ]);

  // A step of the shared flow is edited, and one of the test.
  store.dispatch(placeFlowItem({ listener: 'echo', message: 'login2' }, [1, 0]));
  store.dispatch(deleteStep([2]));
  sent.length = 0;
  await training.save();
  expect(await training.stored()).toEqual(['a', 'login2', 'c']);
  // The first steps are as they were: their flow is not written again.
  expect(sent.filter(request => request.startsWith('PATCH /v1/flows'))).toHaveLength(2);
  expect((await api.flows.getFlow(shared.id!)).version).toBe(2);
  expect((await api.tests.getTest(id!)).version).toBe(2);
  expect((await api.flows.queryFlows(workspace, 'zerezuzezo')).flows!.length).toBe(3);
});

test('a test without steps, or with one that could not run, is saved by nobody', async () => {
  await training.save(SAVE_AND_CLOSE);
  const broken = await createFlow({ reusable: true, script: 'conditional_end()' });
  await store.dispatch(insertFlow({ flow: broken, trainingSession: training.session() }));
  await training.save(SAVE_AND_CLOSE);
  expect(sent).toEqual([]);
  expect(closeSession).not.toHaveBeenCalled();
  expect(training.response()).toMatchObject({ level: 'error', message: 'Validation errors on line(s) 1.1' });
});

test('a save that cannot make a new flow takes no step out of the stored test', async () => {
  const shared = await createFlow({ reusable: true, script: 'echo("login")' });
  await training.recordAndSave('a', 'b');
  store.dispatch(training.goTo([1]));
  await store.dispatch(insertFlow({ flow: shared, trainingSession: training.session() }));
  service.fault = ({ method }) => (method === 'POST' ? 500 : undefined);
  await training.save();
  expect([training.response().level, await training.stored()]).toEqual(['error', ['a b']]);
  service.fault = () => undefined;
  await training.save();
  expect(await training.stored()).toEqual(['a', 'login', 'b']);
});

test('a flow is stored under the name that it gets in the test', async () => {
  store.dispatch(placeFlow({ flow: { description: 'New flow' } }));
  // No step of the test creates the variable, so the flow takes it in.
  training.record('{{@guest}}');
  for (const [use, name] of ['Greet "all" in C:\\new', 'Welcome'].entries()) {
    store.dispatch(saveStepDescription(escapeZerezuzezoString(name), [use]));
    expect(training.isUnsaved()).toBe(true);
    await training.save();
    expect(training.isUnsaved()).toBe(false);
    const [flow] = (await api.tests.getFlowsInTest(training.session().journey.id!, 'master')).flows!;
    expect(flow).toMatchObject({ description: name, variables: { inputs: [{ name: 'guest' }] } });
    store.dispatch(duplicateFlowItem([use]));
  }
});

test('the name that a flow had before can be brought back after a save', async () => {
  const nameAtService = async () =>
    (await api.tests.getFlowsInTest(training.session().journey.id!, 'master')).flows![0]!.description;
  store.dispatch(placeFlow({ flow: { description: 'Pay' } }));
  await training.recordAndSave('a');
  store.dispatch(saveStepDescription('Pay it', [0]));
  await training.save();
  for (const [step, name] of [
    [historyActions.undo(), 'Pay'],
    [historyActions.redo(), 'Pay it'],
  ] as const) {
    store.dispatch(step as StoreAction);
    expect(training.isUnsaved()).toBe(true);
    await training.save();
    expect([await nameAtService(), training.isUnsaved()]).toEqual([name, false]);
  }
});

test('the parameters and the name that a form gives to a shared flow are saved, also those of a moment ago', async () => {
  const parametersOf = (...sizes: string[]) => sizes.map(default_value => ({ name: 'size', default_value }));
  const shared = await createFlow({
    reusable: true,
    description: 'Pay',
    script: 'echo("pay")',
    parameters: parametersOf('big'),
  });
  await store.dispatch(insertFlow({ flow: shared, trainingSession: training.session() }));
  await training.save();
  const change = (changes: object) => {
    const [step] = getPresentRecordingState(store.getState()).flowSteps.steps;
    const flow = { ...(step as ExecuteFlowStep).flow, ...changes };
    store.dispatch(placeFlow({ flow, index: [0] }));
  };
  const atService = () => api.flows.getFlow(shared.id!);
  change({ parameters: parametersOf('small') });
  expect(training.isUnsaved()).toBe(true);
  const saving = training.save();
  change({ description: 'Pay it' });
  await saving;
  expect(await atService()).toMatchObject({ parameters: parametersOf('small'), description: 'Pay' });
  expect(training.isUnsaved()).toBe(true);
  await training.save();
  expect(await atService()).toMatchObject({ parameters: parametersOf('small'), description: 'Pay it' });
  expect(training.isUnsaved()).toBe(false);
  sent.length = 0;
  await training.recordAndSave('a');
  expect(sent.filter(request => request.includes('/flows'))).toHaveLength(1);
});

test('what the service has made without an answer is not made again', async () => {
  store.dispatch(placeFlow({ flow: { description: 'New shared flow' } }));
  training.record('a');
  store.dispatch(training.goTo([1]));
  training.record('b');
  const count = async () => {
    const [tests, flows] = [await api.tests.queryTests(workspace), await api.flows.queryFlows(workspace)];
    return [tests.journeys!.length, flows.flows!.length];
  };
  const [tests = 0, flows = 0] = await count();
  service.isAnswerLost = ({ method }) => method === 'POST';
  await training.save();
  service.isAnswerLost = ({ baseUrl }) => baseUrl.startsWith('/test/journeys');
  await training.save();
  expect(training.response()).toMatchObject({
    level: 'error',
    message: expect.stringContaining('did not answer'),
  });
  training.record('c');
  service.isAnswerLost = () => false;
  await training.save();
  expect(await count()).toEqual([tests + 1, flows + 2]);
  expect(await training.stored()).toEqual(['a', 'b c']);
  expect(training.isUnsaved()).toBe(false);

  // What is alike and belongs to another test stays there.
  const { id } = training.session().journey;
  training.begin();
  training.record('b', 'c');
  service.fault = ({ method }) => (method === 'POST' ? 0 : undefined);
  await training.save();
  service.fault = () => undefined;
  await training.save();
  await training.recordAndSave('mine');
  expect(await training.stored()).toEqual(['b c mine']);
  expect(await training.stored('master', id)).toEqual(['a', 'b c']);
});

test('steps that an earlier session has left go on under their versions, and overwrite nothing unasked', async () => {
  await training.recordAndSave('a');
  training.record('b');
  const { flowSteps, sessionName, sessionDescription } = getPresentRecordingState(store.getState());
  const left = { flowSteps, sessionName, sessionDescription };
  const text = JSON.stringify({ trainingSession: training.session(), left });
  const takeUp = () => {
    const { trainingSession, left } = JSON.parse(text);
    training.openStore();
    store.dispatch({ type: INITIALIZE_TRAINING_SESSION, trainingSessionState: { trainingSession } });
    store.dispatch(loadJourney(trainingSession));
    store.dispatch(takeUpUnsavedTest(left));
  };
  takeUp();
  expect([training.steps(), training.isUnsaved()]).toEqual([['a', 'b'], true]);
  await training.save();
  expect([await training.stored(), training.isUnsaved()]).toEqual([['a b'], false]);
  // What the save has made of the test is news to this one.
  takeUp();
  training.record('c');
  // The browser is on its first page again, and not where the recording had got to.
  expect(training.steps()).toEqual(['c', 'a', 'b']);
  await training.save();
  expect(training.response().message).toContain('somebody else has changed');
  expect(await training.stored()).toEqual(['a b']);
});

test.each([
  ['nothing', ''],
  ['a record of its own', { notice: 'Log in to this network' }],
])('a test is not saved when something else than the service answers with %s', async (_, answer) => {
  training.record('a');
  service.stranger = answer;
  await training.save();
  expect(training.response()).toMatchObject({
    level: 'error',
    message: expect.stringContaining('did not answer'),
  });
  expect(training.isUnsaved()).toBe(true);
  service.stranger = undefined;
  await training.save();
  expect(await training.stored()).toEqual(['a']);
});

test('credentials and a data table that are taken away from a test are gone with the next save', async () => {
  answerConfigurationRequests();
  const row = { id: 'row', name: 'Small', variables: [{ name: 'size', value: 'small' }] };
  const credentials = { id: 'ann', properties: { username: 'ann' } };
  const { journey } = training.session();
  const changes = {
    credentials,
    credentials_id: 'ann',
    journey: { ...journey, parameters: { user_variables: row } },
  };
  store.dispatch(updateTrainingSession(changes));
  training.record('a');
  const saved = async () => {
    await training.save();
    const { credentials_id, datatable_row_id } = await api.tests.getTest(training.session().journey.id!);
    return [credentials_id, datatable_row_id];
  };
  expect(await saved()).toEqual(['ann', 'row']);
  const url = training.session().url!;
  await store.dispatch(changeSessionConfiguration({ url, credentialsId: 'ann' }));
  expect(training.isUnsaved()).toBe(true);
  expect(await saved()).toEqual(['ann', '']);
  await store.dispatch(changeSessionConfiguration({ url }));
  expect(training.isUnsaved()).toBe(true);
  expect(await saved()).toEqual(['', '']);
});

test('another application is a change to save', async () => {
  answerConfigurationRequests();
  await training.recordAndSave('a');
  const applications = { shop: { id: 'shop', name: 'Shop' } };
  store.dispatch(updateTrainingSession({ sessionConfigurationOptions: { applications } }));
  await store.dispatch(changeSessionConfiguration({ url: training.session().url!, applicationId: 'shop' }));
  expect(training.isUnsaved()).toBe(true);
  await training.save();
  expect([
    (await api.tests.getTest(training.session().journey.id!)).application_id,
    training.isUnsaved(),
  ]).toEqual(['shop', false]);
});

test('a refused or failed save says why, keeps the session, and can be tried again', async () => {
  training.begin('shared-workspace');
  training.record('a');
  await training.save(SAVE_AND_CLOSE);
  expect(training.response()).toMatchObject({
    level: 'error',
    message: expect.stringContaining('not allowed'),
  });
  expect(closeSession).not.toHaveBeenCalled();
  expect(training.isUnsaved()).toBe(true);

  training.begin();
  const shared = await createFlow({ reusable: true, description: 'Pay', script: 'echo("pay")' });
  training.record('a');
  await store.dispatch(insertFlow({ flow: shared, trainingSession: training.session() }));
  training.record('b');
  service.fault = ({ body }) => ((body as Flow).script === 'echo("b")' ? 0 : undefined);
  await training.save();
  expect(training.response()).toMatchObject({
    level: 'error',
    message: expect.stringContaining('did not answer'),
  });
  // A creation whose answer was lost is not repeated, nor is one that has succeeded.
  expect(sent.filter(request => request.startsWith('POST /v1/flows'))).toHaveLength(3);
  service.fault = () => undefined;
  sent.length = 0;
  await training.save();
  // What had been written by then is there, and stays as it is.
  expect(sent).toEqual(['POST /v1/flows?branch=master', 'POST /test/journeys?branch=master']);
  expect(await training.stored()).toEqual(['a', 'pay', 'b']);
});

test('a write whose answer was lost is no conflict with itself', async () => {
  await training.recordAndSave('a');
  training.record('b');
  const lost = new Set<string>();
  service.isAnswerLost = ({ method, baseUrl }) =>
    method === 'PATCH' && !lost.has(baseUrl) && Boolean(lost.add(baseUrl));
  await training.save();
  expect([lost.size, opened.mock.calls, training.isUnsaved()]).toEqual([2, [], false]);
  await training.recordAndSave('c');
  expect(await training.stored()).toEqual(['a b c']);

  // Whose write is in the way cannot be read: the user is asked.
  training.record('d');
  lost.clear();
  service.fault = ({ method }) => (method === 'GET' && lost.size ? 403 : undefined);
  await training.save();
  expect([opened.mock.calls.length, training.isUnsaved()]).toEqual([1, true]);
});

test.each([
  ['its own branch', 'master'],
  ['another branch', 'other'],
])('an earlier save whose answers never came is nobody else’s: on %s', async (_, name) => {
  await training.recordAndSave('a');
  if (name !== 'master') await store.dispatch(switchBranch({ name }, { persistCurrentChanges: true }));
  training.record('b');
  store.dispatch(training.goTo([0]));
  store.dispatch(placeFlow({ flow: { description: 'New' } }));
  training.record('new');
  service.isAnswerLost = ({ method }) => method !== 'GET';
  await training.saveInNoTime();
  expect(training.response()).toMatchObject({
    level: 'error',
    message: expect.stringContaining('did not answer'),
  });
  service.isAnswerLost = () => false;
  await training.recordAndSave('newer');
  expect([training.response(), opened.mock.calls]).toEqual([{}, []]);
  expect(await training.stored(name)).toEqual(['new newer', 'a b']);
});

test.each([
  [
    'has ended',
    new (class extends Error {
      statusCode = 401;
    })(),
    'log-in has ended',
  ],
  ['is not reached', new Error('connect ECONNREFUSED 127.0.0.1'), 'did not answer'],
])('a save that fails since the log-in or the service %s says so', async (_, error, reason) => {
  await training.recordAndSave('a');
  training.record('b');
  setTrainerPorts(fakeTrainerPorts({ service: { api: () => Promise.reject(error) } as never }));
  await training.save();
  expect(training.response()).toMatchObject({ level: 'error', message: expect.stringContaining(reason) });
});

test('a write that fails for a while is tried again; save and close ends the session', async () => {
  await training.recordAndSave('a');
  const { id } = training.session().journey;
  training.record('b');
  let failures = 3;
  service.fault = ({ baseUrl, method }) =>
    method === 'PATCH' && baseUrl.includes('/test/journey/') && failures-- > 0 ? 500 : undefined;
  await training.saveInNoTime(SAVE_AND_CLOSE);
  expect(await training.stored('master', id)).toEqual(['a b']);
  expect(closeSession).toHaveBeenCalledOnce();
  expect(training.steps()).toEqual([]);
  expect(posted.at(-1)!.pushPath).toContain(`/workspaces/${workspace}/`);
});

test('what is recorded while the last save runs keeps the session open', async () => {
  training.record('a');
  let isLate = true;
  service.fault = () => {
    if (isLate) training.record('b');
    isLate = false;
    return undefined;
  };
  await training.save(SAVE_AND_CLOSE);
  expect(training.response()?.message).toContain('Save once more');
  expect([training.steps(), training.isUnsaved(), await training.stored()]).toEqual([
    ['a', 'b'],
    true,
    ['a'],
  ]);
  expect(closeSession).not.toHaveBeenCalled();
  await training.save(SAVE_AND_CLOSE);
  expect(closeSession).toHaveBeenCalledOnce();
});
