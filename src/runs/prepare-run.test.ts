/*
 * Checks prepareRun against small fakes of the service: which tests it refuses and with what
 * words, and that it reads from the branch it is given.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { useRealTexts } from '../../test/fake-shell.ts';
import { prepareRun } from './prepare-run.ts';

// The expected reasons are pieces of the English texts.
beforeAll(useRealTexts);

test.each([
  [{ test_type: 'api' }, [], 'API tests run in their own editor'],
  [{}, [{ flow_type: 'zerezuzezo' }, { flow_type: 'api', description: 'Orders' }], 'the flow “Orders”'],
  [{}, [{ flow_type: 'check_links' }], 'the flow “check_links”'],
])('a run that would leave out what it can’t do says so: %j %j', async (kind, flows, reason) => {
  // The fake knows nothing but tests, so a refusal has to come before features or credentials are
  // asked for.
  const tests = { getTest: async () => kind, getFlowsInTest: async () => ({ flows }) };
  await expect(prepareRun('r', { testId: 't' }, { api: { tests } } as never)).rejects.toThrow(reason);
});

test('a run takes the test and its flows as they are on its branch', async () => {
  const service = {
    api: {
      tests: {
        // If the branch were not passed on, “master” would show up in the result, for the test and
        // its flows separately.
        getTest: async (_: string, branch = 'master') => ({ name: `Buy on ${branch}` }),
        getFlowsInTest: async (_: string, branch = 'master') => ({ flows: [{ id: `flow on ${branch}` }] }),
      },
    },
    getEnabledAccountFeaturesByWorkspaceId: vi.fn(async () => ({})),
    getEnabledLabsFeaturesForWorkspace: vi.fn(async () => ({})),
  };
  const message = { testId: 't', branchName: 'new-shop' };
  const { journey, context } = await prepareRun('r', message, service as never);
  expect([journey.name, context.flows]).toEqual(['Buy on new-shop', [{ id: 'flow on new-shop' }]]);
});
