import { expect, test, vi } from 'vitest';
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
  begin,
  closeSession,
  createFlow,
  goTo,
  isUnsaved,
  opened,
  openStore,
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
  workspace,
} from '../testing/saving-stage.ts';

test('a new test is saved with its flows, shown in the web application, and updated by the next save', async () => {
  const shared = await createFlow({ reusable: true, description: 'Log in', script: 'echo("login")' });
  record('a');
  await store.dispatch(insertFlow({ flow: shared, trainingSession: session() }));
  record('b', 'c');
  expect(isUnsaved()).toBe(true);
  await save();
  expect(response()).toEqual({});
  expect(isUnsaved()).toBe(false);
  expect(await stored()).toEqual(['a', 'login', 'b c']);
  // The shared flow is as it was, so nobody writes it.
  expect(sent).toEqual([
    'POST /v1/flows?branch=master',
    'POST /v1/flows?branch=master',
    'POST /test/journeys?branch=master',
  ]);
  const { id, invariant_id } = session().journey;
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
  await save();
  expect(await stored()).toEqual(['a', 'login2', 'c']);
  // The first steps are as they were: their flow is not written again.
  expect(sent.filter(request => request.startsWith('PATCH /v1/flows'))).toHaveLength(2);
  expect((await api.flows.getFlow(shared.id!)).version).toBe(2);
  expect((await api.tests.getTest(id!)).version).toBe(2);
  expect((await api.flows.queryFlows(workspace, 'zerezuzezo')).flows!.length).toBe(3);
});

test('a test without steps, or with one that could not run, is saved by nobody', async () => {
  await save(SAVE_AND_CLOSE);
  const broken = await createFlow({ reusable: true, script: 'conditional_end()' });
  await store.dispatch(insertFlow({ flow: broken, trainingSession: session() }));
  await save(SAVE_AND_CLOSE);
  expect(sent).toEqual([]);
  expect(closeSession).not.toHaveBeenCalled();
  expect(response()).toMatchObject({ level: 'error', message: 'Validation errors on line(s) 1.1' });
});

test('a save that cannot make a new flow takes no step out of the stored test', async () => {
  const shared = await createFlow({ reusable: true, script: 'echo("login")' });
  record('a', 'b');
  await save();
  store.dispatch(goTo([1]));
  await store.dispatch(insertFlow({ flow: shared, trainingSession: session() }));
  service.fault = ({ method }) => (method === 'POST' ? 500 : undefined);
  await save();
  expect([response().level, await stored()]).toEqual(['error', ['a b']]);
  service.fault = () => undefined;
  await save();
  expect(await stored()).toEqual(['a', 'login', 'b']);
});

test('a flow is stored under the name that it gets in the test', async () => {
  store.dispatch(placeFlow({ flow: { description: 'New flow' } }));
  // No step of the test creates the variable, so the flow takes it in.
  record('{{@guest}}');
  for (const [use, name] of ['Greet "all" in C:\\new', 'Welcome'].entries()) {
    store.dispatch(saveStepDescription(escapeZerezuzezoString(name), [use]));
    expect(isUnsaved()).toBe(true);
    await save();
    expect(isUnsaved()).toBe(false);
    const [flow] = (await api.tests.getFlowsInTest(session().journey.id!, 'master')).flows!;
    expect(flow).toMatchObject({ description: name, variables: { inputs: [{ name: 'guest' }] } });
    store.dispatch(duplicateFlowItem([use]));
  }
});

test('the name that a flow had before can be brought back after a save', async () => {
  const nameAtService = async () =>
    (await api.tests.getFlowsInTest(session().journey.id!, 'master')).flows![0]!.description;
  store.dispatch(placeFlow({ flow: { description: 'Pay' } }));
  record('a');
  await save();
  store.dispatch(saveStepDescription('Pay it', [0]));
  await save();
  for (const [step, name] of [
    [historyActions.undo(), 'Pay'],
    [historyActions.redo(), 'Pay it'],
  ] as const) {
    store.dispatch(step as StoreAction);
    expect(isUnsaved()).toBe(true);
    await save();
    expect([await nameAtService(), isUnsaved()]).toEqual([name, false]);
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
  await store.dispatch(insertFlow({ flow: shared, trainingSession: session() }));
  await save();
  const change = (changes: object) => {
    const [step] = getPresentRecordingState(store.getState()).flowSteps.steps;
    const flow = { ...(step as ExecuteFlowStep).flow, ...changes };
    store.dispatch(placeFlow({ flow, index: [0] }));
  };
  const atService = () => api.flows.getFlow(shared.id!);
  change({ parameters: parametersOf('small') });
  expect(isUnsaved()).toBe(true);
  const saving = save();
  change({ description: 'Pay it' });
  await saving;
  expect(await atService()).toMatchObject({ parameters: parametersOf('small'), description: 'Pay' });
  expect(isUnsaved()).toBe(true);
  await save();
  expect(await atService()).toMatchObject({ parameters: parametersOf('small'), description: 'Pay it' });
  expect(isUnsaved()).toBe(false);
  sent.length = 0;
  record('a');
  await save();
  expect(sent.filter(request => request.includes('/flows'))).toHaveLength(1);
});

test('what the service has made without an answer is not made again', async () => {
  store.dispatch(placeFlow({ flow: { description: 'New shared flow' } }));
  record('a');
  store.dispatch(goTo([1]));
  record('b');
  const count = async () => {
    const [tests, flows] = [await api.tests.queryTests(workspace), await api.flows.queryFlows(workspace)];
    return [tests.journeys!.length, flows.flows!.length];
  };
  const [tests = 0, flows = 0] = await count();
  service.isAnswerLost = ({ method }) => method === 'POST';
  await save();
  service.isAnswerLost = ({ baseUrl }) => baseUrl.startsWith('/test/journeys');
  await save();
  expect(response()).toMatchObject({ level: 'error', message: expect.stringContaining('did not answer') });
  record('c');
  service.isAnswerLost = () => false;
  await save();
  expect(await count()).toEqual([tests + 1, flows + 2]);
  expect(await stored()).toEqual(['a', 'b c']);
  expect(isUnsaved()).toBe(false);

  // What is alike and belongs to another test stays there.
  const { id } = session().journey;
  begin();
  record('b', 'c');
  service.fault = ({ method }) => (method === 'POST' ? 0 : undefined);
  await save();
  service.fault = () => undefined;
  await save();
  record('mine');
  await save();
  expect(await stored()).toEqual(['b c mine']);
  expect(await stored('master', id)).toEqual(['a', 'b c']);
});

test('steps that an earlier session has left go on under their versions, and overwrite nothing unasked', async () => {
  record('a');
  await save();
  record('b');
  const { flowSteps, sessionName, sessionDescription } = getPresentRecordingState(store.getState());
  const left = { flowSteps, sessionName, sessionDescription };
  const text = JSON.stringify({ trainingSession: session(), left });
  const takeUp = () => {
    const { trainingSession, left } = JSON.parse(text);
    openStore();
    store.dispatch({ type: INITIALIZE_TRAINING_SESSION, trainingSessionState: { trainingSession } });
    store.dispatch(loadJourney(trainingSession));
    store.dispatch(takeUpUnsavedTest(left));
  };
  takeUp();
  expect([steps(), isUnsaved()]).toEqual([['a', 'b'], true]);
  await save();
  expect([await stored(), isUnsaved()]).toEqual([['a b'], false]);
  // What the save has made of the test is news to this one.
  takeUp();
  record('c');
  // The browser is on its first page again, and not where the recording had got to.
  expect(steps()).toEqual(['c', 'a', 'b']);
  await save();
  expect(response().message).toContain('somebody else has changed');
  expect(await stored()).toEqual(['a b']);
});

test.each([
  ['nothing', ''],
  ['a record of its own', { notice: 'Log in to this network' }],
])('a test is not saved when something else than the service answers with %s', async (_, answer) => {
  record('a');
  service.stranger = answer;
  await save();
  expect(response()).toMatchObject({ level: 'error', message: expect.stringContaining('did not answer') });
  expect(isUnsaved()).toBe(true);
  service.stranger = undefined;
  await save();
  expect(await stored()).toEqual(['a']);
});

test('credentials and a data table that are taken away from a test are gone with the next save', async () => {
  answerConfigurationRequests();
  const row = { id: 'row', name: 'Small', variables: [{ name: 'size', value: 'small' }] };
  const credentials = { id: 'ann', properties: { username: 'ann' } };
  const { journey } = session();
  const changes = {
    credentials,
    credentials_id: 'ann',
    journey: { ...journey, parameters: { user_variables: row } },
  };
  store.dispatch(updateTrainingSession(changes));
  record('a');
  const saved = async () => {
    await save();
    const { credentials_id, datatable_row_id } = await api.tests.getTest(session().journey.id!);
    return [credentials_id, datatable_row_id];
  };
  expect(await saved()).toEqual(['ann', 'row']);
  const url = session().url!;
  await store.dispatch(changeSessionConfiguration({ url, credentialsId: 'ann' }));
  expect(isUnsaved()).toBe(true);
  expect(await saved()).toEqual(['ann', '']);
  await store.dispatch(changeSessionConfiguration({ url }));
  expect(isUnsaved()).toBe(true);
  expect(await saved()).toEqual(['', '']);
});

test('another application is a change to save', async () => {
  answerConfigurationRequests();
  record('a');
  await save();
  const applications = { shop: { id: 'shop', name: 'Shop' } };
  store.dispatch(updateTrainingSession({ sessionConfigurationOptions: { applications } }));
  await store.dispatch(changeSessionConfiguration({ url: session().url!, applicationId: 'shop' }));
  expect(isUnsaved()).toBe(true);
  await save();
  expect([(await api.tests.getTest(session().journey.id!)).application_id, isUnsaved()]).toEqual([
    'shop',
    false,
  ]);
});

test('a refused or failed save says why, keeps the session, and can be tried again', async () => {
  begin('shared-workspace');
  record('a');
  await save(SAVE_AND_CLOSE);
  expect(response()).toMatchObject({ level: 'error', message: expect.stringContaining('not allowed') });
  expect(closeSession).not.toHaveBeenCalled();
  expect(isUnsaved()).toBe(true);

  begin();
  const shared = await createFlow({ reusable: true, description: 'Pay', script: 'echo("pay")' });
  record('a');
  await store.dispatch(insertFlow({ flow: shared, trainingSession: session() }));
  record('b');
  service.fault = ({ body }) => ((body as Flow).script === 'echo("b")' ? 0 : undefined);
  await save();
  expect(response()).toMatchObject({ level: 'error', message: expect.stringContaining('did not answer') });
  // A creation whose answer was lost is not repeated, nor is one that has succeeded.
  expect(sent.filter(request => request.startsWith('POST /v1/flows'))).toHaveLength(3);
  service.fault = () => undefined;
  sent.length = 0;
  await save();
  // What had been written by then is there, and stays as it is.
  expect(sent).toEqual(['POST /v1/flows?branch=master', 'POST /test/journeys?branch=master']);
  expect(await stored()).toEqual(['a', 'pay', 'b']);
});

test('a write whose answer was lost is no conflict with itself', async () => {
  record('a');
  await save();
  record('b');
  const lost = new Set<string>();
  service.isAnswerLost = ({ method, baseUrl }) =>
    method === 'PATCH' && !lost.has(baseUrl) && Boolean(lost.add(baseUrl));
  await save();
  expect([lost.size, opened.mock.calls, isUnsaved()]).toEqual([2, [], false]);
  record('c');
  await save();
  expect(await stored()).toEqual(['a b c']);

  // Whose write is in the way cannot be read: the user is asked.
  record('d');
  lost.clear();
  service.fault = ({ method }) => (method === 'GET' && lost.size ? 403 : undefined);
  await save();
  expect([opened.mock.calls.length, isUnsaved()]).toEqual([1, true]);
});

test.each([
  ['its own branch', 'master'],
  ['another branch', 'other'],
])('an earlier save whose answers never came is nobody else’s: on %s', async (_, name) => {
  record('a');
  await save();
  if (name !== 'master') await store.dispatch(switchBranch({ name }, { persistCurrentChanges: true }));
  record('b');
  store.dispatch(goTo([0]));
  store.dispatch(placeFlow({ flow: { description: 'New' } }));
  record('new');
  service.isAnswerLost = ({ method }) => method !== 'GET';
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  let isOver = false;
  const saving = save().finally(() => {
    isOver = true;
  });
  while (!isOver) {
    await new Promise(setImmediate);
    await vi.advanceTimersByTimeAsync(100);
  }
  vi.useRealTimers();
  await saving;
  expect(response()).toMatchObject({ level: 'error', message: expect.stringContaining('did not answer') });
  service.isAnswerLost = () => false;
  record('newer');
  await save();
  expect([response(), opened.mock.calls]).toEqual([{}, []]);
  expect(await stored(name)).toEqual(['new newer', 'a b']);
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
  record('a');
  await save();
  record('b');
  setTrainerPorts(fakeTrainerPorts({ service: { api: () => Promise.reject(error) } as never }));
  await save();
  expect(response()).toMatchObject({ level: 'error', message: expect.stringContaining(reason) });
});

test('a write that fails for a while is tried again; save and close ends the session', async () => {
  record('a');
  await save();
  const { id } = session().journey;
  record('b');
  let failures = 3;
  service.fault = ({ baseUrl, method }) =>
    method === 'PATCH' && baseUrl.includes('/test/journey/') && failures-- > 0 ? 500 : undefined;
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  let isOver = false;
  const saving = save(SAVE_AND_CLOSE).finally(() => {
    isOver = true;
  });
  while (!isOver) {
    await new Promise(setImmediate);
    await vi.advanceTimersByTimeAsync(100);
  }
  vi.useRealTimers();
  await saving;
  expect(await stored('master', id)).toEqual(['a b']);
  expect(closeSession).toHaveBeenCalledOnce();
  expect(steps()).toEqual([]);
  expect(posted.at(-1)!.pushPath).toContain(`/workspaces/${workspace}/`);
});

test('what is recorded while the last save runs keeps the session open', async () => {
  record('a');
  let isLate = true;
  service.fault = () => {
    if (isLate) record('b');
    isLate = false;
    return undefined;
  };
  await save(SAVE_AND_CLOSE);
  expect(response()?.message).toContain('Save once more');
  expect([steps(), isUnsaved(), await stored()]).toEqual([['a', 'b'], true, ['a']]);
  expect(closeSession).not.toHaveBeenCalled();
  await save(SAVE_AND_CLOSE);
  expect(closeSession).toHaveBeenCalledOnce();
});
