import { randomUUID } from 'node:crypto';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { text } from 'node:stream/consumers';
import { afterEach, expect, test, vi } from 'vitest';
import { RollbarUtil, setErrorReporter } from '../../model/page/reporting.ts';
import { registerErrorLogging } from '../channels/error-reporting.ts';
import { calculateServerRoot, configureRollbarForCurrentUser, ServiceReporter } from './error-reports.ts';

const server = createServer(async (request, response) => {
  reports.push(JSON.parse(await text(request)).data);
  response.end('{"err":0}');
});
const reports: any[] = [];
const secret = randomUUID();

afterEach(() => {
  setErrorReporter();
  server.close();
  vi.restoreAllMocks();
});

test('errors reach the service with the last person and without secrets; warnings stay in the log', async () => {
  for (const name of ['error', 'warn'] as const) vi.spyOn(console, name).mockImplementation(() => {});
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve));
  const { port } = server.address() as AddressInfo;
  setErrorReporter(
    new ServiceReporter({
      accessToken: 'token',
      enabled: true,
      endpoint: `http://127.0.0.1:${port}/`,
      ignoredMessages: ['cb is not a function'],
      host: 'razarevo',
      payload: { environment: 'prod', platform: 'client', server: { root: '/opt/vorn/' } },
    }),
  );
  configureRollbarForCurrentUser({ name: 'Ann', email: 'ann@vorn.example' });
  RollbarUtil.warning('only a warning');
  RollbarUtil.error('Uncaught: CB is not a function');
  const refusal = new Error(`refused https://ann:${secret}@proxy/`);
  RollbarUtil.error('Could not log in', refusal, { refreshToken: secret, baseUrl: '/x' });
  await vi.waitFor(() => expect(reports).toHaveLength(1));
  expect(reports[0]).toMatchObject({
    level: 'error',
    person: { id: 'unknown', username: 'Ann', email: 'ann@vorn.example' },
    platform: 'client',
    server: { host: 'razarevo', root: '/opt/vorn/' },
    custom: { baseUrl: '/x' },
  });
  expect(JSON.stringify(reports[0])).not.toContain(secret);
});

test('errors that nobody caught are logged once', () => {
  const before = process.listenerCount('uncaughtException');
  registerErrorLogging();
  registerErrorLogging();
  expect(process.listenerCount('uncaughtException')).toBe(before + 1);
});

test('the server root is the folder of the archive', () => {
  expect(calculateServerRoot('/opt/vorn/vorn-app.archive/main/main.js')).toBe('/opt/vorn/');
  expect(calculateServerRoot('/srv/vorn/dist/main/main.js')).toBeUndefined();
});
