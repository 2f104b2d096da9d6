import { beforeEach, expect, test, vi } from 'vitest';
import texts from '../../../../resources/texts/en/mobile-devices.json' with { type: 'json' };
import type { ApplyProxyToList } from '../../../shell/channels/settings.ts';
import { startTrainerCore } from '../../../trainer/main/start.ts';
import { fakeTrainerPorts } from '../../../trainer/testing/fake-ports.ts';
import { getAutomationServerProxy } from './automation-server.ts';
import { createCloudMobileTrainingSession } from './cloud-session.ts';
import { answerLocalMobileDevicesCheck, maybeCheckIOSAppFileIsSupported } from './device-check.ts';
import * as tools from './device-tools.ts';
import { shutdownMobileTrainingSession } from './shutdown.ts';

const service = vi.hoisted(() => ({ create: vi.fn(), read: vi.fn(), terminate: vi.fn() }));
vi.mock('../../../shell/http/service-client.ts', () => ({
  getCurrentApiClient: () => ({
    createMobileTrainingSession: service.create,
    getMobileTrainingSession: service.read,
    terminateMobileTrainingSession: service.terminate,
  }),
}));
const settings = vi.hoisted(() => ({
  proxy: undefined as string | undefined,
  applyTo: undefined as unknown,
}));
vi.mock('../../../shell/settings/secret-settings.ts', () => ({
  getProxyHostForAppAsUrl: () => settings.proxy && new URL(settings.proxy),
}));
vi.mock('../../../shell/settings/settings.ts', async original => ({
  ...(await original<object>()),
  getApplyProxyTo: () => settings.applyTo,
}));
vi.mock('./device-tools.ts', async original => ({ ...(await original<typeof tools>()) }));

const post = vi.fn();
const store = startTrainerCore({ ports: fakeTrainerPorts({ webApplication: { post } as never }) });
const progress = () => store.getState().training.mobile.initialization?.progress;

beforeEach(async () => {
  for (const level of ['debug', 'info', 'warn', 'error'] as const)
    vi.spyOn(console, level).mockImplementation(() => {});
  vi.useFakeTimers();
  service.terminate.mockResolvedValue({});
  await shutdownMobileTrainingSession();
  vi.clearAllMocks();
  return () => vi.useRealTimers();
});

const payload = { workspaceId: 'w', mobileAppFileId: 'a', mobileDeviceConfiguration: { id: 'd' } };
const queued = { id: 's', status: 'queued' };
/** The service's answers, one for each time that it is asked; the last one for ever. */
function begin(...answers: object[]) {
  service.create.mockResolvedValue(queued);
  service.read.mockImplementation(async () => {
    const answer = answers.length > 1 ? answers.shift()! : answers[0]!;
    if (answer instanceof Error) throw answer;
    return answer;
  });
  const session = createCloudMobileTrainingSession(payload);
  const outcome = session.then(
    ({ status }) => status,
    error => error.message,
  );
  return { outcome };
}

test('a device is waited for, and every stage is shown', async () => {
  const { outcome } = begin({ ...queued, status: 'scheduling' }, new Error('busy'), {
    ...queued,
    status: 'ready',
  });
  await vi.advanceTimersByTimeAsync(0);
  expect([progress(), service.read.mock.calls.length]).toEqual([40, 1]);
  await vi.advanceTimersByTimeAsync(2000);
  expect([await outcome, progress()]).toEqual(['ready', 95]);
  expect(service.create).toHaveBeenCalledExactlyOnceWith({
    mobile_app_file_id: 'a',
    mobile_device_configuration_id: 'd',
    workspace_id: 'w',
  });
});

test.each([
  ['session_closed', undefined, 'terminated'],
  ['scheduling_timeout', undefined, 'Session s scheduling timed out'],
  ['startup_timeout', undefined, 'Session s timed out waiting for startup'],
  ['startup_failed', 'No app', 'Session s failed to start: No app'],
  ['startup_failed', undefined, 'Session s failed to start: Unknown error'],
  ['no_gpus_available', undefined, 'Session s terminated: unknown'],
])(
  'a session that ends with "%s" (%s) is not asked for again',
  async (termination_reason, status_cause, told) => {
    const { outcome } = begin({ id: 's', status: 'terminated', termination_reason, status_cause });
    await vi.runAllTimersAsync();
    expect([await outcome, service.read.mock.calls.length]).toEqual([told, 1]);
  },
);

test('the waiting ends after ten minutes with what went wrong most often', async () => {
  const { outcome } = begin(new Error('once'), { ...queued });
  await vi.runAllTimersAsync();
  expect(await outcome).toBe('Timeout waiting for the session (s) to be ready');
  expect(service.read.mock.calls.length).toBeLessThanOrEqual(601);
  expect(service.read.mock.calls.length).toBeGreaterThan(590);
});

test.each(['insufficient_quota', 'no_gpus_available', 'startup_failed', 'session_expired', 'anything else'])(
  'who gets no device because of "%s" is told what to do, whatever else there is to say',
  async termination_reason => {
    for (const status_cause of [undefined, 'No app']) {
      service.create.mockResolvedValue({ id: 's', status: 'terminated', termination_reason, status_cause });
      const error = await createCloudMobileTrainingSession(payload).catch(problem => problem);
      expect(texts[error.textKey as keyof typeof texts]).toMatch(/Start|Try|Ask|choose/);
    }
  },
);

test('a session without a device is refused at once', async () => {
  service.create.mockResolvedValue({
    id: 's',
    status: 'terminated',
    termination_reason: 'insufficient_quota',
  });
  await expect(createCloudMobileTrainingSession(payload)).rejects.toThrow(
    'Session terminated due to insufficient_quota',
  );
  await shutdownMobileTrainingSession();
  expect([service.read.mock.calls.length, service.terminate.mock.calls.length]).toEqual([0, 0]);
});

test('no device is left running: its end is asked for once, at the shutdown or before the next start', async () => {
  const { outcome } = begin({ ...queued, status: 'ready' });
  await outcome;
  const second = begin({ ...queued, id: 't', status: 'ready' });
  await second.outcome;
  expect(service.terminate).toHaveBeenCalledExactlyOnceWith('s', 'session_closed');
  service.terminate.mockRejectedValue(new Error('gone'));
  await shutdownMobileTrainingSession();
  await shutdownMobileTrainingSession();
  expect(service.terminate).toHaveBeenCalledTimes(2);
});

test('a session that is closed while its device starts is not connected to', async () => {
  const { outcome } = begin(queued, { ...queued, status: 'ready' });
  await vi.advanceTimersByTimeAsync(0);
  await shutdownMobileTrainingSession();
  await vi.runAllTimersAsync();
  expect(await outcome).toBe('terminated');
  expect(service.terminate).toHaveBeenCalledOnce();
});

test.each([
  ['https://proxy.test', undefined, { host: 'proxy.test', port: 443 }],
  [
    'http://u%40c:p%25@proxy.test:8080',
    'both',
    { port: 8080, credentials: { username: 'u@c', password: 'p%' } },
  ],
  ['http://ada@proxy.test', 'vorn', { host: 'proxy.test', port: 80 }],
  ['socks5://ada:secret@proxy.test', 'vorn', { host: 'proxy.test', port: 80 }],
  ['http://proxy.test', 'test', undefined],
  [undefined, undefined, undefined],
])('the proxy %s, applied to %s', (proxy, applyTo, expected) => {
  Object.assign(settings, { proxy, applyTo: applyTo as ApplyProxyToList | undefined });
  const given = getAutomationServerProxy();
  if (!expected) expect(given).toBeUndefined();
  else expect(given).toMatchObject(expected);
  if (proxy?.includes('ada@')) expect(given).not.toHaveProperty('credentials');
  expect(vi.mocked(console.warn).mock.calls.flat().join()).not.toContain('secret');
});

const isMac = process.platform === 'darwin';
test.skipIf(isMac)('a machine without devices says what it lacks, and asks no tools of Apple', async () => {
  const simulators = vi.spyOn(tools, 'systemIsSimulatorReady');
  vi.stubEnv('ANDROID_HOME', '/nowhere').stubEnv('ANDROID_SDK_ROOT', '').stubEnv('HOME', '/nowhere');
  await answerLocalMobileDevicesCheck();
  vi.unstubAllEnvs();
  expect(simulators).not.toHaveBeenCalled();
  const [answer] = post.mock.calls[0]!;
  expect(answer).toMatchObject({
    action: 'LOCAL_MOBILE_DEVICES_CHECKED',
    emulators: [],
    simulators: [],
    emulatorSystemCheck: { requirementsMet: false, checks: { androidSdkCheck: { requirementsMet: false } } },
    simulatorSystemCheck: { requirementsMet: false, checks: { xcode: { requirementsMet: false } } },
  });
});

test.each([
  [{ supportedPlatforms: ['iPhoneSimulator'] }, true, 'Simulator support verified in supported platforms'],
  [
    { supportedPlatforms: ['iPhoneOS'] },
    false,
    'Builds supported platforms does not include iPhone simulator',
  ],
  [{}, true, 'Unable to confidently verify simulator support in build'],
  [new Error('No plutil'), true, 'Unable to confidently verify simulator support, overall check failed'],
])('an app for iOS that says %o', async (info, meetsRequirements, message) => {
  vi.spyOn(tools, 'getIOSAppFileInfo').mockImplementation(async () => {
    if (info instanceof Error) throw info;
    return info as { supportedPlatforms?: string[] };
  });
  expect(await maybeCheckIOSAppFileIsSupported('a.app')).toEqual({ meetsRequirements, message });
});
