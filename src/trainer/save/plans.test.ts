import { expect, test, vi } from 'vitest';
import { initiateCloudRun } from '../store/requests/saving.ts';
import { api, posted, sent, service, store, training, workspace } from '../testing/saving-stage.ts';
import { createPlan, updatePlanWithJourney } from './plans.ts';

test('the saved test runs in the cloud and joins a plan', async () => {
  training.record('a');
  await store.dispatch(initiateCloudRun());
  expect(training.response()).toMatchObject({
    level: 'error',
    message: expect.stringContaining('Save the test'),
  });
  await training.save();
  await store.dispatch(initiateCloudRun());
  expect(training.response()).toMatchObject({
    level: 'error',
    message: expect.stringContaining('has no machines'),
  });
  service.hasMachines = true;
  await store.dispatch(initiateCloudRun());
  expect(training.response()).toMatchObject({ level: 'success', message: 'Started test run in cloud ' });
  expect(training.response().appLink).toContain(posted.at(-1)!.pushPath);
  service.fault = () => 500;
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  await store.dispatch(initiateCloudRun());
  vi.useRealTimers();
  expect(training.response()).toMatchObject({ level: 'error' });

  service.fault = () => undefined;
  const { invariant_id = '' } = training.session().journey;
  const plan = await createPlan(workspace, undefined, 'Nightly', '', [], [], []);
  plan.execution_stages!.push({ concurrency: 'sequential', journeys: [{ journey_id: 'other' }] });
  service.fault = () => 403;
  await expect(updatePlanWithJourney(plan, invariant_id)).rejects.toThrow();
  service.fault = () => undefined;
  await updatePlanWithJourney(plan, invariant_id);
  sent.length = 0;
  expect(await updatePlanWithJourney(plan, invariant_id)).toBe(plan);
  expect(sent).toEqual([]);
  const kept = await api.schedules.getRunPolicy(plan.id!);
  expect(kept.execution_stages!.map(({ journeys }) => journeys!.map(({ journey_id }) => journey_id))).toEqual(
    [[], ['other', invariant_id]],
  );
});
