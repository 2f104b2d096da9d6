/*
 * Saves go to a local service that is started once and shared by the tests below, so they compare
 * counts with those taken before instead of expecting an empty workspace. A document in its form
 * values goes through `toSave` into `saveApiTest`, and what the service then holds is read back
 * through its own API or `loadApiTest`. Failures come in through `getApiWrapper`, which may give a
 * wrapper with one operation replaced. The `partial` of the error from a failed save then goes
 * into the next one as `earlierAttempt`, which is how most of the repeated attempts are made.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startLocalService } from '../../../test/local-service.ts';
import type { Plan } from '../../api/models/index.ts';
import { createNewApiFlow } from '../document/new-flows.ts';
import { prepareApiFlowForSave, prepareApiTestForSave } from '../document/saved-form.ts';
import type { ApiTestFormValues } from '../document/types.ts';
import { loadApiTest, newApiTestFormValues, suppliedVariables } from './load-test.ts';
import type { ApiTestSaveError } from './save-error.ts';
import { type ApiTestSave, formValuesAfterSave, planForNewTest, saveApiTest } from './save-test.ts';

let service: Awaited<ReturnType<typeof startLocalService>>;
beforeAll(async () => {
  service = await startLocalService();
});
// `service` is still undefined when the start has failed; the optional call keeps that first error
// the one that is reported.
afterAll(() => service?.close());

const workspaceId = 'sample-workspace';

/**
 * `more` is spread last, so a test can replace the branch or the API wrapper as well as add
 * options. The flows keep the keys of the document, because `newTest.flows` refers to them by
 * these.
 */
const toSave = (values: ApiTestFormValues, more: Partial<ApiTestSave> = {}): ApiTestSave => ({
  newTest: prepareApiTestForSave(values),
  newFlowsById: Object.fromEntries(
    Object.entries(values.flows).map(([key, flow]) => [key, prepareApiFlowForSave(flow)]),
  ),
  branch: 'master',
  getApiWrapper: async () => service.api,
  ...more,
});

/** The service, but for one address that fails as often as it is told, from the given request on. */
function failing(path: string, times: number, status = 500, from = 1) {
  // The count belongs to the call of `failing`, not to the wrapper it hands out. An attempt that
  // is repeated with the same `getApiWrapper` therefore counts on and gets past the failure.
  let count = 0;
  const { api } = service;
  // A copy of the resource takes the replaced operation, so the shared service goes on working for
  // direct calls in the same test.
  const refuse = (resource: object, name: string) => ({
    ...resource,
    [name]: (...args: unknown[]) => {
      // The count goes up with each call, whether it fails or not. With `from` 2 and `times` 1,
      // call 1 passes (1 < 2), call 2 fails (2 >= 2 and 2 < 3), and call 3 passes again.
      const isDue = ++count >= from && count < from + times;
      // The request is refused before it reaches the service, so nothing of it is stored. The
      // message in the body is what turns up in brackets in the text of the save error.
      if (isDue) return Promise.reject(Response.json({ message: 'Out of space' }, { status }));
      return (resource as Record<string, (...given: unknown[]) => unknown>)[name]!(...args);
    },
  });
  const [resource, name] = path.split('.') as ['flows', string];
  // Everything but the one resource is inherited from the real API, so the other requests of a
  // save are carried out as usual.
  return async () => Object.create(api, { [resource]: { value: refuse(api[resource], name) } });
}

test('a test that runs a flow twice is saved, opened and saved again', async () => {
  const values = newApiTestFormValues({ test: { name: 'Orders' }, workspaceId });
  const [instance] = values.flowInstances;
  // The second instance refers to the same flow key with parameters of its own. `test.flows` then
  // lists one key twice, while `flows` holds a single record.
  const twice = { ...instance!, id: 'second', flowConfiguration: { parameters: { who: 'Bob' } } };
  values.flowInstances.push(twice);
  values.test.flows!.push(instance!.flowReferenceId);
  const flowCount = async () => (await service.api.flows.queryFlows(workspaceId)).flows!.length;
  const before = await flowCount();

  const saved = await saveApiTest(toSave(values));
  // `saveApiTest` reduces the listed keys to a set before writing, so two runs of a flow make one
  // record.
  expect(await flowCount()).toBe(before + 1);
  const after = formValuesAfterSave(values, saved);
  expect(after.flowInstances.map(({ id }) => id)).toEqual([instance!.id, 'second']);
  // Both places in the list are mapped from the same old key to the same new one; the order and
  // the number of runs survive.
  expect(after.test.flows).toEqual(Array(2).fill(Object.keys(after.flows)[0]));

  const opened = await loadApiTest(service.api, { testId: saved.updatedTest.invariant_id! });
  expect(opened.flows).toEqual(after.flows);
  expect(opened.flowInstances[1]!.flowConfiguration).toEqual({ parameters: { who: 'Bob' } });
  opened.test.name = 'Orders 2';
  // Saved on another branch, the test keeps its `invariant_id`. Reading it without a branch must
  // still give the former name, and the flow must not be counted as a new one.
  const again = await saveApiTest(toSave(opened, { branch: 'other' }));
  expect(again.updatedTest).toMatchObject({ name: 'Orders 2', invariant_id: saved.updatedTest.invariant_id });
  expect(await service.api.tests.getTest(saved.updatedTest.invariant_id!)).toMatchObject({ name: 'Orders' });
  expect(await flowCount()).toBe(before + 1);
});

// One row for each stage of a save: flows, test, plan. The further the first attempt gets, the
// more the second has to take over from `partial`. Status 413 has a text of its own without the
// service's reason.
test.each([
  ['flows.createFlow', 'Unable to save test! (Out of space)', 500],
  ['tests.createTest', 'Test too large to save. Please split into smaller tests and try again.', 413],
  ['plans.updateRunPolicy', 'Unable to save plan! (Out of space)', 500],
])('after a failure in %s the next attempt writes nothing twice', async (path, message, status) => {
  // The plan is stored first so that it has an id; without one `addToPlan` would call
  // `createRunPolicy`, and the failing `updateRunPolicy` would not be reached.
  const plan: Plan = await service.api.plans.createRunPolicy({
    name: path,
    organization_id: workspaceId,
  } as Plan);
  const values = newApiTestFormValues({ test: { name: path }, workspaceId });
  // With two new flows, the failure of one `createFlow` leaves the other written, which is the
  // case where a careless repetition would make a duplicate.
  const second = createNewApiFlow(workspaceId);
  values.flows[second.id!] = second;
  values.test.flows!.push(second.id!);
  values.flowInstances.push({ id: 'b', flowReferenceId: second.id! });
  const counts = async () => [
    (await service.api.flows.queryFlows(workspaceId)).flows!.length,
    (await service.api.tests.queryTests(workspaceId)).journeys!.length,
  ];
  const [flows, tests] = (await counts()) as [number, number];

  const attempt = toSave(values, { planForNewTest: plan, getApiWrapper: failing(path, 1, status) });
  // The failure handler is the second argument of `then`, not a `catch` behind it, so the error
  // thrown by `expect.fail` is not mistaken for the save error.
  const error: ApiTestSaveError = await saveApiTest(attempt).then(
    () => expect.fail('saved'),
    failure => failure,
  );
  expect(error.message).toBe(message);
  const { updatedTest, updatedPlan } = await saveApiTest({ ...attempt, earlierAttempt: error.partial });
  // Counted over both attempts. Where one of two `createFlow` calls failed, the first attempt made
  // one flow and the second adds the missing one: 2 in all, not 3.
  expect(await counts()).toEqual([flows + 2, tests + 1]);
  expect(updatedPlan!.execution_stages).toEqual([
    { journeys: [{ journey_id: updatedTest.invariant_id }], concurrency: 'parallel' },
  ]);
});

test('a plan keeps the tests that it has got since the window was opened', async () => {
  const fields = { name: 'Nightly', organization_id: workspaceId } as Plan;
  const plan = await service.api.plans.createRunPolicy(fields);
  // Each call passes the same `plan` object, which was read before any test was in it. The entries
  // of the others survive because `addToPlan` reads the plan again by its id.
  const add = async (name: string) => {
    const values = newApiTestFormValues({ test: { name }, workspaceId });
    const { updatedTest } = await saveApiTest(toSave(values, { planForNewTest: plan }));
    return { journey_id: updatedTest.invariant_id! };
  };
  // The first is added alone and creates the stage. The other three run at the same time and may
  // read the same version of the plan; one that is refused as a conflict starts over from the plan
  // as it is then.
  const ids = [await add('One'), ...(await Promise.all([add('Two'), add('Three'), add('Four')]))];
  const { execution_stages: stages } = await service.api.plans.getRunPolicy(plan.id!);
  // Compared as sets, because the order of the three parallel additions is not fixed.
  expect(new Set(stages![0]!.journeys)).toEqual(new Set(ids));
});

test('what somebody else has saved meanwhile is overwritten only by who knows of it', async () => {
  const shared = { ...createNewApiFlow(workspaceId, 'Log in'), reusable: true } as never;
  const { invariant_id: sharedId } = await service.api.flows.createFlow(shared);
  const flow = await service.api.flows.getFlow(sharedId!);
  const values = newApiTestFormValues({ test: { name: 'Two' }, workspaceId });
  values.flows = { [sharedId!]: flow as never };
  values.test.flows = [sharedId!];
  values.flowInstances = [{ id: 'a', flowReferenceId: sharedId! }];
  const { updatedTest } = await saveApiTest(toSave(values));
  const testId = updatedTest.invariant_id!;
  // Two windows opened on the same state: whichever saves second does so from an outdated version.
  const [mine, theirs] = [
    await loadApiTest(service.api, { testId }),
    await loadApiTest(service.api, { testId }),
  ];
  theirs.test.name = 'Theirs';
  theirs.flows[sharedId!]!.description = 'Their log-in';
  await saveApiTest(toSave(theirs));

  mine.flows[sharedId!]!.description = 'My log-in';
  // Flows are written before the test, so the conflict arises at the shared flow and their
  // description stays.
  await expect(saveApiTest(toSave(mine))).rejects.toThrow('Unable to save');
  expect((await service.api.flows.getFlow(sharedId!)).description).toBe('Their log-in');

  mine.test.name = 'Mine';
  // Now the flow counts as untouched and is not written, although this document still holds
  // another description. The conflict comes from the test record alone.
  const attempt = toSave(mine, { untouchedFlows: new Set([sharedId!]) });
  const error: ApiTestSaveError = await saveApiTest(attempt).then(
    () => expect.fail('saved'),
    failure => failure,
  );
  expect(error.partial.overwrites).toBe(true);
  expect((await service.api.tests.getTest(testId)).name).toBe('Theirs');
  // `overwrites` in the partial save lets this attempt replace their test. The shared flow is
  // still read from the service and kept, so their description outlives it.
  const { updatedTest: saved } = await saveApiTest({ ...attempt, earlierAttempt: error.partial });
  expect(saved.name).toBe('Mine');
  expect((await service.api.flows.getFlow(sharedId!)).description).toBe('Their log-in');
});

test('what others have made of flows that the user left alone stays, and is shown after a save', async () => {
  const values = newApiTestFormValues({ test: { name: 'Two flows' }, workspaceId });
  const second = createNewApiFlow(workspaceId);
  values.flows[second.id!] = second;
  values.test.flows!.push(second.id!);
  values.flowInstances.push({ id: 'b', flowReferenceId: second.id! });
  let mine = formValuesAfterSave(values, await saveApiTest(toSave(values)));
  const [one, two] = mine.test.flows as [string, string];
  const namesOf = ({ flows }: ApiTestFormValues) => [one, two].map(key => flows[key]!.description);
  // Saves a document with the given descriptions and marks the other flows as untouched. A first
  // failure is answered with one more attempt that knows of it; a second one rejects.
  const change = async (values: ApiTestFormValues, names: Record<string, string>, name: string) => {
    values.test.name = name;
    for (const [key, description] of Object.entries(names)) values.flows[key]!.description = description;
    const untouchedFlows = new Set([one, two].filter(key => !Object.hasOwn(names, key)));
    const attempt = toSave(values, { untouchedFlows });
    const again = ({ partial }: ApiTestSaveError) => saveApiTest({ ...attempt, earlierAttempt: partial });
    return formValuesAfterSave(values, await saveApiTest(attempt).catch(again));
  };
  const open = () => loadApiTest(service.api, { testId: mine.test.invariant_id! });
  // Each row gives the others' changes, their name for the test, and the descriptions expected for
  // both flows after this window has changed the second. In the second row the new name makes the
  // test conflict, yet the lists of flows agree, so the first flow stays theirs. In the third both
  // changed flow two: `hasSharedChange` has this window write its own flows, and "New" replaces
  // "Newer".
  for (const [theirs, name, expected] of [
    [{ [one]: 'Theirs' }, 'Two flows', ['Theirs', 'Mine 1']],
    [{ [one]: 'New' }, 'Renamed', ['New', 'Mine 2']],
    // Where both have changed the same flow, requests may have gone from one to another.
    [{ [one]: 'Newer', [two]: 'Both' }, 'Again', ['New', 'Mine 3']],
  ] as const) {
    await change(await open(), theirs, name);
    mine = await change(structuredClone(mine), { [two]: expected[1] }, 'Two flows');
    // The document shown after the save and a fresh load must agree, so flows that were kept have
    // to come back in the result too.
    expect([namesOf(mine), namesOf(await open())]).toEqual([expected, expected]);
  }
});

test('a new flow that cannot be made takes no request out of the stored test', async () => {
  const values = newApiTestFormValues({ test: { name: 'Split' }, workspaceId });
  const saved = formValuesAfterSave(values, await saveApiTest(toSave(values)));
  const [key] = saved.test.flows as [string];
  const second = createNewApiFlow(workspaceId);
  // `splice(0)` moves the requests out of the stored flow, which is now empty in the document.
  // Were that flow updated before the new one exists, the requests would be in neither.
  second.api_steps!.item = saved.flows[key]!.api_steps!.item!.splice(0);
  saved.flows[second.id!] = second;
  saved.test.flows!.push(second.id!);
  const attempt = toSave(saved, { getApiWrapper: failing('flows.createFlow', 1) });
  await expect(saveApiTest(attempt)).rejects.toThrow();
  const { flows } = await service.api.tests.getFlowsInTest(saved.test.invariant_id!);
  expect(flows![0]!.api_steps!.item).toHaveLength(1);
});

// The number is the call that fails. With two flows, 1 and 2 leave a different one of them
// written; for `updateTest` both are written by then.
test.each([
  ['flows.updateFlow', 1],
  ['flows.updateFlow', 2],
  ['tests.updateTest', 1],
])(
  'a save that fails in %s leaves nothing of itself, and the next attempt is whole: %i',
  async (path, at) => {
    const values = newApiTestFormValues({ test: { name: 'Whole' }, workspaceId });
    const second = createNewApiFlow(workspaceId);
    values.flows[second.id!] = second;
    values.test.flows!.push(second.id!);
    values.flowInstances.push({ id: 'b', flowReferenceId: second.id! });
    const changed = formValuesAfterSave(values, await saveApiTest(toSave(values)));
    const names = async () => {
      const { test, flows } = await loadApiTest(service.api, { testId: changed.test.invariant_id! });
      return [test.name, ...test.flows!.map(key => flows[key]!.description)];
    };
    const before = await names();
    // Cloned before the changes below, so that the stored forms keep the former descriptions.
    const { newFlowsById: storedFlows } = toSave(structuredClone(changed));
    changed.test.name = 'New';
    for (const flow of Object.values(changed.flows)) flow.description = 'New';
    const kept: unknown[] = [];
    const attempt = toSave(changed, {
      getApiWrapper: failing(path, 1, 500, at),
      keepUnderWay: async save => void kept.push(save?.flows.length),
    });
    // `Object` as the failure handler returns the error itself, since it gives back any object it
    // is passed.
    const { partial }: ApiTestSaveError = await saveApiTest(attempt).then(() => expect.fail('saved'), Object);
    // What had gone through was taken back, so the service shows the state before the attempt and
    // no mixture.
    expect(await names()).toEqual(before);
    // Also from a window that knows of no earlier attempt, as after a crash.
    await saveApiTest({ ...attempt, ...(at === 1 ? { earlierAttempt: partial } : { storedFlows }) });
    expect(await names()).toEqual(['New', 'New', 'New']);
    // Each attempt reports its two flows before it writes them, and undefined at the end: the
    // first after taking them back, the second after the test is written.
    expect(kept).toEqual([2, undefined, 2, undefined]);
  },
);

test('what was saved on a branch stays there, whatever is changed on the one before', async () => {
  const values = newApiTestFormValues({ test: { name: 'Branched' }, workspaceId });
  const { updatedTest } = await saveApiTest(toSave(values));
  const testId = updatedTest.invariant_id!;
  const open = (branch: string) => loadApiTest(service.api, { testId, branch });
  const copy = await open('mine');
  copy.test.name = 'Mine';
  const [key] = copy.test.flows as [string];
  // The flow is marked as untouched, but its `source_control_tags` have no entry for this branch
  // yet, so it is written there all the same. Otherwise the later change on master would show
  // through here.
  await saveApiTest(toSave(copy, { branch: 'mine', untouchedFlows: new Set([key]) }));
  const changed = await open('master');
  changed.flows[key]!.description = 'Changed';
  await saveApiTest(toSave(changed));
  const names = await Promise.all(
    ['master', 'mine'].map(async branch => Object.values((await open(branch)).flows)[0]!.description),
  );
  expect(names).toEqual(['Changed', copy.flows[key]!.description]);
});

test('what was saved without an answer is neither a conflict nor saved twice', async () => {
  /** The service carries it out, and the connection breaks before it can say so. */
  const losing = (name: 'tests' | 'flows', operation: string) => async () => {
    // The real operation runs to its end and only then is the promise rejected, with an error that
    // has no status. The save can't tell this from a request that never arrived.
    const resource = service.api[name] as unknown as Record<string, (...args: unknown[]) => Promise<unknown>>;
    const lose = (...args: unknown[]) =>
      resource[operation]!(...args).then(() => Promise.reject(new TypeError('Failed to fetch')));
    return Object.create(service.api, { [name]: { value: { ...resource, [operation]: lose } } });
  };
  // The text changes between the two attempts, so the second has to recognise the stored record by
  // what was sent before, not by what it sends itself.
  const saveTwice = async (values: ApiTestFormValues, ...[name, operation]: Parameters<typeof losing>) => {
    const lost = toSave(values, { getApiWrapper: losing(name, operation) });
    const { partial }: ApiTestSaveError = await saveApiTest(lost).then(() => expect.fail('saved'), Object);
    values.test.name += '!';
    Object.values(values.flows)[0]!.description += '!';
    return formValuesAfterSave(values, await saveApiTest(toSave(values, { earlierAttempt: partial })));
  };
  const values = newApiTestFormValues({ test: { name: 'Lost' }, workspaceId });
  const made = await saveTwice(values, 'tests', 'createTest');
  const { journeys } = await service.api.tests.queryTests(workspaceId);
  // The repeated save found the first test by its name "Lost" and its flows, and renamed it
  // instead of making a second.
  expect(journeys!.filter(({ name }) => name?.startsWith('Lost')).map(({ name }) => name)).toEqual(['Lost!']);
  // The inner call runs first. Each round adds one mark to the name: "Lost!" becomes "Lost!!"
  // after `updateTest` and "Lost!!!" after `updateFlow`.
  const updated = await saveTwice(await saveTwice(made, 'tests', 'updateTest'), 'flows', 'updateFlow');
  const opened = await loadApiTest(service.api, { testId: made.test.invariant_id! });
  expect(opened.test.name).toBe('Lost!!!');
  expect(opened.flows).toEqual(updated.flows);
});

test('what somebody else has deleted is brought back by who saves once more', async () => {
  const values = newApiTestFormValues({ test: { name: 'Gone' }, workspaceId });
  const opened = formValuesAfterSave(values, await saveApiTest(toSave(values)));
  const { invariant_id: id, flows } = opened.test;
  await service.api.flows.removeFlow(flows![0]!);
  await service.api.tests.removeTest(id!);
  opened.test.name = 'Back';
  const failure: ApiTestSaveError = await saveApiTest(toSave(opened)).catch(error => error);
  // The failed attempt also sets `restores`, and with that in its `partial` the next one brings
  // the records back under the same ids.
  expect(failure.kind).toBe('deleted');
  await saveApiTest(toSave(opened, { earlierAttempt: failure.partial }));
  expect(await loadApiTest(service.api, { testId: id! })).toMatchObject({ test: { name: 'Back', flows } });
});

test('an answer that is no record of the service is no save', async () => {
  const stranger = Object.create(service.api, {
    flows: { value: { createFlow: async () => ({ notice: 'Log in' }) } },
  });
  const values = newApiTestFormValues({ test: { name: 'Orders' }, workspaceId });
  const failure = await saveApiTest(toSave(values, { getApiWrapper: async () => stranger })).catch(
    error => error,
  );
  // `buildSaveError` passes on an `ApiTestSaveError` as it is, so this kind isn't turned into the
  // general one for tests.
  expect(failure).toMatchObject({ kind: 'unanswered' });
});

test('a change to a shared flow that was undone after a failed save is undone in the service too', async () => {
  const values = newApiTestFormValues({ test: { name: 'Undone' }, workspaceId });
  Object.values(values.flows)[0]!.reusable = true;
  const stored = formValuesAfterSave(values, await saveApiTest(toSave(values)));
  const [key, { invariant_id: id }] = Object.entries(stored.flows)[0]!;
  // The change is made in a clone, so `stored` still has the description to go back to.
  const changed = structuredClone(stored);
  changed.flows[key]!.description = 'Changed';
  const error: ApiTestSaveError = await saveApiTest(
    toSave(changed, { getApiWrapper: failing('tests.updateTest', 1) }),
  ).then(
    () => expect.fail('saved'),
    failure => failure,
  );
  // The flow is listed as untouched, but the earlier attempt has sent it, so it stands in
  // `flowsByOldKey` or `unanswered` of the partial save. That takes it off the untouched ones and
  // it is written again.
  await saveApiTest(toSave(stored, { untouchedFlows: new Set([key]), earlierAttempt: error.partial }));
  expect((await service.api.flows.getFlow(id!)).description).toBe(stored.flows[key]!.description);
});

test('nothing is written of a test whose flow is missing', async () => {
  const values = newApiTestFormValues({ test: { name: 'Lost' }, workspaceId });
  // `writeFlows` resolves every key before it sends the first flow, so the one good flow of this
  // test isn't written either.
  values.test.flows!.push('gone');
  const before = (await service.api.flows.queryFlows(workspaceId)).flows!.length;
  await expect(saveApiTest(toSave(values))).rejects.toThrow(
    'Unable to save test! (Unable to resolve flow being saved)',
  );
  expect((await service.api.flows.queryFlows(workspaceId)).flows).toHaveLength(before);
  await expect(loadApiTest(service.api, { testId: 'no-such-test' })).rejects.toMatchObject({ status: 404 });
});

test('what credentials and environment supply is never part of the test', async () => {
  const context = {
    apiUrlOverride: 'http://api.example',
    credentials: { id: 'c', properties: { password: 'secret' } },
    environmentOverride: { id: 'e', variables: { host: 'staging' } },
  };
  // The test's own input has the same name as a variable of the environment. Its default "own"
  // must be saved, not the supplied "staging".
  const inputs = [{ name: 'host', default_value: 'own' }];
  const values = newApiTestFormValues({
    ...context,
    test: { name: 'T', variables: { inputs } },
    workspaceId,
  });
  expect(values.test).toMatchObject({
    api_url: 'http://api.example',
    credentials_id: 'c',
    environment_id: 'e',
  });
  expect(prepareApiTestForSave(values).variables).toEqual({ inputs });
  // Properties of the credentials get a prefix and are listed as secret; the variable of the
  // environment keeps its plain name.
  expect(suppliedVariables(context)).toEqual({
    values: { 'api.url': 'http://api.example', 'app.defaults.password': 'secret', host: 'staging' },
    secretNames: ['app.defaults.password'],
  });
  // Without an id the plan is filled up with defaults; one that has an id is merely cloned.
  expect(planForNewTest({ plan: { name: 'New' } as Plan, workspaceId })).toMatchObject({ enabled: true });
});
