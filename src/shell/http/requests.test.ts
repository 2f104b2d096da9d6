import { createServer } from 'node:http';
import { createServer as createTlsServer } from 'node:https';
import type { AddressInfo } from 'node:net';
import { text } from 'node:stream/consumers';
import { afterAll, afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type PasswordProxy, startPasswordProxy } from '../../../test/password-proxy.ts';
import { setErrorReporter } from '../../model/page/reporting.ts';
import { FakeDesktop } from '../../platform/testing/fake-desktop.ts';
import { ApplyProxyToList, LoggingType, NetworkSetting } from '../channels/settings.ts';
import { setDesktop } from '../desktop.ts';

/** For localhost; known to nobody but this test. */
const key = `-----BEGIN PRIVATE KEY-----
MIGHAgEAMBMGByqGSM49AgEGCCqGSM49AwEHBG0wawIBAQQgRXllxOc9HkAMaddw
9fmbo9ycl78+09MochTsZUmBQQmhRANCAARAhrc1muNAo5i07wv05EKsNDmi+CAC
AVTO7zFF1nOFzoyifFiJ+PXlOmlNtWlB9XKiPq7TQ4WDEol4h0+7IUVD
-----END PRIVATE KEY-----`;
const cert = `-----BEGIN CERTIFICATE-----
MIIBmjCCAUGgAwIBAgIUbyOGbMNRoeoTFZl4PYI+helZBBQwCgYIKoZIzj0EAwIw
FDESMBAGA1UEAwwJbG9jYWxob3N0MCAXDTI3MDEwMTAzMzU1OVoYDzIxMjYxMjA4
MDMzNTU5WjAUMRIwEAYDVQQDDAlsb2NhbGhvc3QwWTATBgcqhkjOPQIBBggqhkjO
PQMBBwNCAARAhrc1muNAo5i07wv05EKsNDmi+CACAVTO7zFF1nOFzoyifFiJ+PXl
OmlNtWlB9XKiPq7TQ4WDEol4h0+7IUVDo28wbTAdBgNVHQ4EFgQUDJVItx104KDI
l6RQbyWzTV5g8tIwHwYDVR0jBBgwFoAUDJVItx104KDIl6RQbyWzTV5g8tIwDwYD
VR0TAQH/BAUwAwEB/zAaBgNVHREEEzARgglsb2NhbGhvc3SHBH8AAAEwCgYIKoZI
zj0EAwIDRwAwRAIgW52K5gQIs4bM71JBZsQqlIiVbPtbxip0v6kM8YEj93kCIETY
6Mi36UQ6rY/ax0nCXHvSp0vUgkSzZbAgepCoo2U4
-----END CERTIFICATE-----`;

interface Seen {
  request: string;
  headers: Record<string, string | string[] | undefined>;
  body: string;
}
const seen: Seen[] = [];

/** Answers with the status that the address names, as JSON but for "/page"; "/silent" breaks the connection off, and an old token is refused. */
const answer: Parameters<typeof createServer>[1] = async (request, response) => {
  seen.push({
    request: `${request.method} ${request.url}`,
    headers: request.headers,
    body: await text(request),
  });
  if (request.url!.includes('silent')) return void request.socket.destroy();
  const isOld = request.headers.authorization === 'Bearer old';
  const status = isOld ? 401 : Number(/\d{3}/.exec(request.url!)?.[0] ?? 200);
  const type = request.url!.includes('page') ? 'text/html' : 'application/json';
  response.writeHead(status, { 'content-type': type, etag: '"7"' });
  response.end(JSON.stringify({ password: 's3cret', name: 'Ann' }));
};
const plain = createServer(answer);
const secure = createTlsServer({ key, cert }, answer);
const addresses = await Promise.all(
  [plain, secure].map(async server => {
    await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve));
    return `127.0.0.1:${(server.address() as AddressInfo).port}`;
  }),
);
const api = `http://${addresses[0]}/api`;
const secureAddress = `https://${addresses[1]}`;

// The configuration is read when its module loads.
process.env.VORN_API_URL = api;
const { makeRequest, makeNonVornRequest } = await import('./requests.ts');
const { getVornApiClient } = await import('./service-client.ts');
const { setAccessTokenAccessor } = await import('./access-token.ts');
const { getApiWrapper, isSessionExpiredError } = await import('./api-wrapper.ts');
const { withAnswerLimit } = await import('./answer-limit.ts');
const { fetchForTest } = await import('./test-requests.ts');
const { getProxyForTestBrowser } = await import('./test-browser-proxy.ts');
const { reachLocalhostNames } = await import('./localhost-names.ts');
const { validateProxy } = await import('./proxy-check.ts');
const { downloadPdfFile } = await import('./pdf-download.ts');
const { fetchLatestAppVersion } = await import('./latest-version.ts');
const { platform } = await import('../config/platform.ts');
const { liveUpdateLoggingSettings } = await import('./network-logging.ts');
const { setNetworkMode, setApplyProxyTo } = await import('../settings/settings.ts');
const { setProxyHost, setConfiguredProxySslVerify } = await import('../settings/secret-settings.ts');

const warning = vi.fn();
const error = vi.fn();
let desktop: FakeDesktop;
let proxy: PasswordProxy;

beforeEach(async () => {
  vi.spyOn(console, 'debug').mockImplementation(() => {});
  desktop = new FakeDesktop();
  setDesktop(desktop);
  setErrorReporter({ critical: error, error, warning, info: warning });
  setNetworkMode(NetworkSetting.node);
  setAccessTokenAccessor(async () => 'my-token');
  proxy = await startPasswordProxy('ann@corp', '100%:sure');
});
afterEach(() => {
  proxy.close();
  setProxyHost('');
  setConfiguredProxySslVerify();
  setApplyProxyTo();
  liveUpdateLoggingSettings({ networkRequests: LoggingType.off, networkResponses: LoggingType.off });
  vi.clearAllMocks();
  vi.restoreAllMocks();
  seen.length = 0;
});
afterAll(() => {
  setErrorReporter();
  for (const server of [plain, secure]) server.close();
});

test('the service is asked by path, with the log-in and the method that fits', async () => {
  const headers: Record<string, string>[] = [];
  const body = await makeRequest({
    baseUrl: '/v1/flows',
    body: { a: 1 },
    headerHandler: all => headers.push(all),
  });
  await makeRequest({
    baseUrl: api.replace('http', 'HTTP'),
    idToken: 'other',
    extraHeaders: { 'if-match': '7' },
  });
  expect(seen.map(({ request }) => request)).toEqual(['POST /api/v1/flows', 'GET /api']);
  expect(seen[0]!.headers).toMatchObject({
    authorization: 'Bearer my-token',
    'content-type': 'application/json',
    'user-agent': 'vorn-desktop/1.0.0',
  });
  expect(seen[0]!.body).toBe('{"a":1}');
  expect(seen[1]!.headers).toMatchObject({ authorization: 'Bearer other', 'if-match': '7' });
  expect(body).toMatchObject({ name: 'Ann' });
  expect(headers[0]!.etag).toBe('"7"');
});

test.each([
  ['PATCH', '/412', 412, 'Failed to make PATCH request to /412: 412 - Precondition Failed', warning],
  ['GET', '/silent', 0, 'Failed to make GET request to /silent: No response', warning],
  ['GET', '/page', 0, 'Failed to make GET request to /page: No response', warning],
  ['DELETE', '/x', 0, 'Failed to make DELETE request to /x: The method DELETE is not supported', error],
])(
  'a failed %s of %s has the status %i and is reported once',
  async (method, baseUrl, statusCode, message, level) => {
    const request = makeRequest({ baseUrl, method: method as 'GET' });
    await expect(request).rejects.toMatchObject({ name: 'RequestFailedError', statusCode, message });
    expect(warning.mock.calls.length + error.mock.calls.length).toBe(1);
    expect(level.mock.calls[0]!.at(-1)).toEqual({ baseUrl, method });
  },
);

test('other addresses get no log-in and keep the headers they ask for', async () => {
  await makeNonVornRequest({ url: `http://${addresses[0]}/x`, headers: { 'User-Agent': 'mine' } });
  expect(seen[0]!.headers).toMatchObject({ 'user-agent': 'mine', 'x-vorn-client': 'desktop' });
  expect(seen[0]!.headers.authorization).toBeUndefined();
  const signed = makeNonVornRequest({ url: `http://${addresses[0]}/403?signature=s3cret` });
  await expect(signed).rejects.toThrow(/\/403\?signature=\[removed\]: 403 - Forbidden$/);
});

test.each<[string, () => Promise<unknown>]>([
  ['requests by path', () => makeRequest({ baseUrl: '/x' })],
  ['the REST client', async () => (await getApiWrapper()).users.getSelf()],
  ['the latest version', () => fetchLatestAppVersion(platform)],
  ['a PDF of the service', () => downloadPdfFile({ sourcePdfUrl: `${api}/x` })],
])('a token that the service refuses is renewed once: %s', async (_, ask) => {
  setAccessTokenAccessor(async refused => (refused ? 'new' : 'old'));
  await ask().catch(() => {});
  expect(seen.map(({ headers }) => headers.authorization)).toEqual(['Bearer old', 'Bearer new']);
});

test('a service that keeps silent is away, and is not waited for again', async () => {
  const silent = vi.fn((_: string, init?: { signal?: AbortSignal | null }) => {
    return new Promise<Response>((_, reject) =>
      init?.signal?.addEventListener('abort', () => reject(new Error('stopped'))),
    );
  });
  await expect(withAnswerLimit(silent, 20)(`${api}/x`)).rejects.toThrow('ERR_TIMED_OUT');

  const halfAnAnswer = async (_: string, init?: { signal?: AbortSignal | null }) =>
    new Response(
      new ReadableStream({
        start(controller) {
          controller.enqueue(new TextEncoder().encode('{"id":'));
          init?.signal?.addEventListener('abort', () => controller.error(new Error('stopped')));
        },
      }),
    );
  const half = await withAnswerLimit(halfAnAnswer, 20)(`${api}/x`);
  await expect(half.json()).rejects.toThrow('ERR_TIMED_OUT');
});

test('names below "localhost" lead to this machine, as in the test browser', async () => {
  reachLocalhostNames();
  const address = api.replace('127.0.0.1', 'shop.localhost');
  await getVornApiClient().httpRequestConfig.fetch(address, { headers: {} });
  await fetch(address);
  expect(seen.map(({ headers }) => headers.host)).toEqual(Array(2).fill(new URL(address).host));
});

test('requests go through a proxy that asks for a password, plain ones and tunnelled ones', async () => {
  const url = proxy.url.replace(
    '//',
    `//${encodeURIComponent('ann@corp')}:${encodeURIComponent('100%:sure')}@`,
  );
  setProxyHost(url);
  await makeRequest({ baseUrl: '/self' });
  await expect(makeNonVornRequest({ url: secureAddress })).rejects.toThrow('No response');
  setConfiguredProxySslVerify(false);
  await makeNonVornRequest({ url: `${secureAddress}/x` });
  expect(proxy.passed).toEqual([`GET ${api}/self`, `CONNECT ${addresses[1]}`, `CONNECT ${addresses[1]}`]);
  expect(seen.map(({ request }) => request)).toEqual(['GET /api/self', 'GET /x']);

  expect(getProxyForTestBrowser()).toBeUndefined();
  setApplyProxyTo(ApplyProxyToList.test);
  expect(getProxyForTestBrowser()).toEqual({ url: proxy.url, username: 'ann@corp', password: '100%:sure' });
  await makeRequest({ baseUrl: '/self' });
  expect(proxy.passed).toHaveLength(3);
  // What a test's own requests reach is what its pages reach.
  await fetchForTest(`${api}/self`);
  await fetchForTest('http://staging.company.test/orders');
  expect(proxy.passed.slice(3)).toEqual(['GET http://staging.company.test/orders']);

  setApplyProxyTo();
  setProxyHost(proxy.url);
  await expect(makeRequest({ baseUrl: '/self' })).rejects.toThrow('No response');
  expect(seen).toHaveLength(4);

  // No proxy elsewhere would find a service that runs on this machine.
  setProxyHost('http://proxy.company.test:3128');
  await makeRequest({ baseUrl: '/self' });
});

test.each(['localhost:80/orders', 'file:///etc/hosts', ''])(
  'a test that asks %j is told what is wrong',
  async address => {
    await expect(fetchForTest(address)).rejects.toThrow('has to begin with http');
  },
);

test('a proxy is given back as it was typed, and the log tells which form of it works', async () => {
  const log = vi.spyOn(console, 'log').mockImplementation(() => {});
  const typed = proxy.url.replace('http://', 'ann%40corp:100%25%3Asure@');
  expect(await validateProxy(typed)).toBe(typed);
  expect(log).toHaveBeenCalledWith('Proxy auto-validation successful for [default] URL variant');
  log.mockClear();
  expect(await validateProxy('not an address')).toBe('not an address');
  expect(log).toHaveBeenCalledTimes(3);
});

test("the browser's network stack carries requests, and its pages' requests get the log-in", async () => {
  setNetworkMode(NetworkSetting.browser);
  const session = desktop.session();
  session.respond = () => ({
    headers: { 'content-type': 'application/json' },
    body: Buffer.from('{"id":"u1"}'),
  });
  let token: string | undefined = 'fresh';
  const client = getVornApiClient(async () => token);
  expect(await client.getSelf()).toMatchObject({ id: 'u1' });
  expect(session.requests[0]).toMatchObject({
    url: `${api}/self`,
    init: { headers: { authorization: 'Bearer fresh' } },
  });
  const change = session.headerRules.get(`${api}/*`)!;
  expect(await change({ Authorization: 'page' })).toEqual({ authorization: 'Bearer fresh' });
  token = undefined;
  expect(await change({ Authorization: 'page' })).toEqual({ Authorization: 'page' });
});

test("what the browser's network stack loses on its way is asked for again", async () => {
  setNetworkMode(NetworkSetting.browser);
  vi.useFakeTimers();
  const failures = ['net::ERR_FAILED', 'net::ERR_CONNECTION_RESET'];
  desktop.session().respond = () => {
    const failure = failures.shift();
    if (failure) throw new Error(failure);
    return { body: Buffer.from('{"id":"u1"}') };
  };
  const self = getVornApiClient('token').getSelf();
  await vi.runAllTimersAsync();
  vi.useRealTimers();
  expect(await self).toMatchObject({ id: 'u1' });
});

test('the tested site never sees the log-in when a PDF is fetched again', async () => {
  const sourceRequestHeaders = [
    { name: 'X-Page', value: '1' },
    { name: 'Sec-Fetch-Mode', value: 'navigate' },
    { name: 'cookie', value: 'a=b' },
  ];
  const pdf = await downloadPdfFile({ sourcePdfUrl: `http://${addresses[0]}/a.pdf`, sourceRequestHeaders });
  expect(pdf).toBeInstanceOf(Uint8Array);
  expect(seen[0]!.headers).toMatchObject({ 'x-page': '1', 'x-vorn-pdf-upload': 'vorn' });
  expect(seen[0]!.headers).not.toHaveProperty('authorization');
  expect(seen[0]!.headers).not.toHaveProperty('cookie');
  await downloadPdfFile({
    sourcePdfUrl: `${api}/b.pdf`,
    sourceRequestDetails: { method: 'POST', postData: 'month=1' },
  });
  expect(seen[1]).toMatchObject({ request: 'POST /api/b.pdf', body: 'month=1' });
  expect(seen[1]!.headers.authorization).toBe('Bearer my-token');
  const missing = downloadPdfFile({ sourcePdfUrl: `${api}/404` });
  await expect(missing).rejects.toThrow('Failed download in downloadPdfFile with status code 404');
});

test('the REST client is held for as long as the token stays the same', async () => {
  const first = await getApiWrapper();
  expect(await getApiWrapper()).toBe(first);
  setAccessTokenAccessor(async () => 'next');
  expect(await getApiWrapper()).not.toBe(first);
  setAccessTokenAccessor(async () => undefined);
  await expect(getApiWrapper()).rejects.toSatisfy(isSessionExpiredError);
});

test('network logging tells what the level asks for, and no secrets', async () => {
  const log = vi.spyOn(console, 'info').mockImplementation(() => {});
  await makeRequest({ baseUrl: '/self' });
  expect(log).not.toHaveBeenCalled();
  liveUpdateLoggingSettings({ networkRequests: LoggingType.info, networkResponses: LoggingType.verbose });
  await makeRequest({ baseUrl: '/self' });
  expect(log.mock.calls[0]).toEqual([`[Network] GET ${api}/self`]);
  expect(log.mock.calls[1]![0]).toMatch(/^\[Network\] 200 for GET .* after \d+ ms$/);
  expect(log.mock.calls[1]![1]).toMatchObject({ body: { password: '[removed]', name: 'Ann' } });
});
