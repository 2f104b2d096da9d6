import { expect, test, vi } from 'vitest';
import { prepareRun } from './prepare-run.ts';

test('a run takes the test and its flows as they are on its branch', async () => {
  const service = {
    api: {
      tests: {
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
