import { expect, test } from 'vitest';
import type { Flow } from '../../model/steps/index.ts';
import { takeBackSavesLeft } from '../../shell/main/whole-saves.ts';
import { placeFlowItem } from '../recording/record-flow-item.ts';
import { insertFlow } from '../recording/reusable-flows.ts';
import { api, createFlow, opened, service, store, training } from '../testing/saving-stage.ts';

/** A saved test with a shared flow, and changes to all of it that take a new flow, too. */
async function changeTest(): Promise<Flow> {
  const shared = await createFlow({ reusable: true, description: 'Log in', script: 'echo("login")' });
  const other = await createFlow({ reusable: true, description: 'Pay', script: 'echo("pay")' });
  training.record('a');
  await store.dispatch(insertFlow({ flow: shared, trainingSession: training.session() }));
  await training.recordAndSave('b');
  store.dispatch(placeFlowItem({ listener: 'echo', message: 'a2' }, [0]));
  store.dispatch(placeFlowItem({ listener: 'echo', message: 'login2' }, [1, 0]));
  store.dispatch(placeFlowItem({ listener: 'echo', message: 'b2' }, [2]));
  store.dispatch(training.goTo([3]));
  await store.dispatch(insertFlow({ flow: other, trainingSession: training.session() }));
  training.record('c');
  return shared;
}
const before = ['a', 'login', 'b'];
const after = ['a2', 'login2', 'b2', 'pay', 'c'];

/** Of a new flow, three changed ones, and the test. */
const writes = [1, 2, 3, 4, 5];

test.each(writes)(
  'a save whose write %i is refused leaves nothing of itself, and the next one is whole',
  async at => {
    const shared = await changeTest();
    let count = 0;
    service.fault = ({ method }) => (method !== 'GET' && ++count === at ? 403 : undefined);
    await training.save();
    expect([await training.stored(), training.response().level, training.isUnsaved()]).toEqual([
      before,
      'error',
      true,
    ]);
    expect((await api.flows.getFlow(shared.id!)).script).toBe('echo("login")');
    await training.save();
    expect([await training.stored(), training.response(), training.isUnsaved(), opened.mock.calls]).toEqual([
      after,
      {},
      false,
      [],
    ]);
  },
);

test.each(writes)('a save that is cut off at write %i is taken back at the next log-in', async at => {
  await changeTest();
  let count = 0;
  service.fault = ({ method }) => {
    service.isGone ||= method !== 'GET' && ++count === at;
    return service.isGone ? 403 : undefined;
  };
  await training.save();
  Object.assign(service, { isGone: false, fault: () => undefined });
  await takeBackSavesLeft(api);
  expect(await training.stored()).toEqual(before);
  await training.save();
  expect([await training.stored(), opened.mock.calls]).toEqual([after, []]);
});
