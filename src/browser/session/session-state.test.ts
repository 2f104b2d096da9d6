import { expect, test, vi } from 'vitest';
import { openFakeShell, useRealTexts } from '../../../test/fake-shell.ts';
import { startServiceInProcess } from '../../../test/service-in-process.ts';
import { startTrainerCore } from '../../trainer/main/start.ts';
import { fakeTrainerPorts } from '../../trainer/testing/fake-ports.ts';
import { RazarevoTrainingContext } from '../pages/razarevo-training-context.ts';
import { setUpTrainingState } from './session-state.ts';

test('a test whose credentials, environment and values were deleted opens, and says so', async () => {
  openFakeShell();
  await useRealTexts();
  for (const level of ['debug', 'log'] as const) vi.spyOn(console, level).mockImplementation(() => {});
  const { api, makeRequest } = startServiceInProcess();
  const ports = fakeTrainerPorts({ service: { api: async () => api, makeRequest } as never });
  const store = startTrainerCore({ ports, context: new RazarevoTrainingContext() });

  const workspaceId = 'sample-workspace';
  const gone = { credentials_id: 'c', environment_id: 'e', datatable_row_id: 'r' };
  const { id } = await api.tests.createTest({ organization_id: workspaceId, name: 'Buy', ...gone } as never);
  const payload = {
    testId: id!,
    workspaceId,
    branchName: 'master',
    url: 'https://shop.test/',
    width: 1,
    height: 1,
    quickEditMode: true,
    credentialsId: 'c',
    environmentId: 'e',
  };
  const { journey } = await setUpTrainingState(payload, 'edit');
  expect(journey).toMatchObject(gone);
  const { level, message } = store.getState().replay.replayResponse;
  expect(level).toBe('warning');
  for (const missing of ['credentials', 'environment', 'row of the data table'])
    expect(message).toContain(missing);

  // What cannot be read just now may be there.
  const failure = Object.assign(new Error('Not now'), { status: 503 });
  vi.spyOn(api.credentials, 'getCredentials').mockRejectedValue(failure);
  await expect(setUpTrainingState(payload, 'edit')).rejects.toThrow('Not now');
});
