import { createServer, type IncomingMessage } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { type HttpRequest, readHttpAnswer, takeHttpAnswer } from '../../model/steps/index.ts';
import { type Dispatch, isBackgroundRequest, type StoreAction } from '../store/action.ts';
import { sendRequest } from '../store/actions/http-steps.ts';
import { createTrainerStore } from '../store/create-store.ts';
import { DEFAULT_ASSERTION, getResponseValueForAssertion } from '../store/http-step-options.ts';
import { pausePlay, setTargetIndex } from '../store/slices/replay.ts';
import { saveVariableToSession, type VariableRecord } from '../store/slices/variables.ts';
import type { TrainerStore } from '../store/store.ts';
import { assertResponseAsPromised } from './check-response.ts';
import { type RequestStep, sendHttpRequestAsPromisedWithTimeout } from './run-request-step.ts';
import { buildFetchOptions } from './send-request.ts';

const answers: Record<string, [status: number, type: string, body: string]> = {
  '/orders': [200, 'application/vnd.shop+json; charset=utf-8', '{ "orders": [{ "id": 7 }] }'],
  '/none': [404, 'text/plain', ''],
  '/wrong': [200, 'application/json', 'not json'],
};
let received: IncomingMessage;
const server = createServer((request, response) => {
  received = request;
  const [status, type, body] = answers[request.url ?? ''] ?? [];
  if (status) response.writeHead(status, { 'content-type': type }).end(body);
});
let store: TrainerStore;
beforeAll(() => new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve)));
afterAll(() => {
  server.close();
  server.closeAllConnections();
});
beforeEach(() => {
  store = createTrainerStore();
  const { port } = server.address() as AddressInfo;
  for (const [name, value] of Object.entries({ host: `http://127.0.0.1:${port}`, secret: 'pä:ss' })) {
    store.dispatch(saveVariableToSession({ name: `user.${name}`, humanizedName: name, value }));
  }
});

const send = (path: string, step: Partial<RequestStep> = {}, timeoutMs?: number) =>
  sendHttpRequestAsPromisedWithTimeout(
    { request: { url: `{{@host}}${path}` }, ...step },
    store.getState,
    timeoutMs,
  );
const { source, assertion, value } = DEFAULT_ASSERTION;
const isOk = { source: source.value, assertion: assertion.value, value };

test('an answer is read, checked and kept in variables', async () => {
  const result = await send('/orders', {
    responseAssertions: [
      isOk,
      { source: 'header', target: 'Content-Type', assertion: 'contains', value: 'json' },
    ],
    responseVariables: [
      { name: 'id', source: 'json', target: 'orders[0].id' },
      { name: 'all', source: 'json' },
      { name: 'missing', source: 'json', target: 'orders[1].id' },
    ],
  });
  expect(result.level).toBe('success');
  expect(result.data!.response).toMatchObject({ status: 200, body: '{"orders":[{"id":7}]}' });
  expect(
    (result.data!.variables as VariableRecord[]).map(variable => [variable.name, variable.value]),
  ).toEqual([
    ['user.id', 7],
    ['user.all', { orders: [{ id: 7 }] }],
    ['user.missing', ''],
  ]);
});

test('a long id stays as it is written, a header has all of its lines, and a misspelt path fails', async () => {
  const headers: [string, string][] = [
    ['content-type', 'application/json'],
    ['x-twice', 'one'],
    ['x-twice', 'two'],
  ];
  const answer = await takeHttpAnswer(new Response('{ "id": 12345678901234567890 }', { headers }));
  expect(readHttpAnswer(answer, 'json', 'id')).toBe('12345678901234567890');
  expect(readHttpAnswer(answer, 'body')).toBe('{"id":12345678901234567890}');
  expect(readHttpAnswer(answer, 'header', 'X-Twice')).toBe('one, two');
  const misspelt = { source: 'json', target: 'idd', assertion: 'does_not_equal', value: '3' };
  expect(await assertResponseAsPromised([misspelt], answer, store.getState())).toMatchObject({
    level: 'error',
    debugMessage: 'Failed assertion: there is no response json/idd',
  });
});

test('an answer without an end ends the request, not the application', async () => {
  let sent = 0;
  const megabyte = new Uint8Array(2 ** 20);
  const endless = new ReadableStream({
    pull: stream => stream.enqueue(sent++ < 500 ? megabyte : stream.close()),
  });
  await expect(takeHttpAnswer(new Response(endless))).rejects.toThrow('longer than 64 MB');
  expect(sent).toBeLessThan(70);
});

test('what an answer has to be is for the assertions to say', async () => {
  expect(await send('/none')).toMatchObject({ level: 'success', data: { response: { status: 404 } } });
  expect((await send('/none')).data!.response).not.toHaveProperty('body');
  expect(
    await send('/none', { responseAssertions: [isOk], responseVariables: [{ name: 'a', source: 'status' }] }),
  ).toMatchObject({
    level: 'error',
    message: 'Response assertion failed',
    debugMessage: 'Failed assertion: response status [404] equals [200]',
    data: { variables: [{ name: 'user.a', value: 404 }] },
  });
  expect((await send('/wrong')).data!.response).toMatchObject({ body: 'not json' });
  expect(await send('', { request: { url: 'http://127.0.0.1:1/' } })).toMatchObject({
    level: 'error',
    message: 'Request failed',
    debugMessage: expect.any(String),
  });
  const refused = await send('', { request: { url: 'http://ann:pa55@127.0.0.1:1/' } });
  expect(refused.debugMessage).toMatch('includes credentials: http://127.0.0.1:1/');
});

test.each<[HttpRequest, Record<string, string>]>([
  [
    {
      headers: [
        { name: 'X', value: '1' },
        { name: 'X', value: '2' },
        { name: '', value: '' },
      ],
    },
    { X: '2' },
  ],
  [
    {
      headers: [
        { name: 'Authorization', value: 'mine' },
        { name: 'authorization', value: 'other' },
      ],
      authorization: { type: 'bearer', properties: { token: '{{@secret}}' } },
    },
    { Authorization: 'Bearer pä:ss', authorization: 'other' },
  ],
  [
    { authorization: { type: 'basic', properties: { username: 'me', password: '{{@secret}}' } } },
    { Authorization: `Basic ${Buffer.from('me:pä:ss').toString('base64')}` },
  ],
  [{ authorization: { type: 'none', properties: {} } }, {}],
])('headers of %j', (request, headers) => {
  expect(buildFetchOptions(request, store.getState())).toEqual({
    method: 'GET',
    redirect: 'follow',
    headers,
  });
});

test('the analytics hear why a request failed, not whom it was to ask for what', async () => {
  const debugMessage = 'No answer from https://ann:pa55@shop.test/orders?customer=7#top, "http://a.test?b"';
  const events: StoreAction[] = [];
  const dispatch = ((action: StoreAction) => {
    if (!isBackgroundRequest(action)) events.push(action);
    return Promise.resolve({ level: 'error', debugMessage });
  }) as unknown as Dispatch;
  expect(await sendRequest({})(dispatch, store.getState)).toMatchObject({ debugMessage });
  expect(events.at(-1)!.meta!.analytics!.eventPayload.properties).toMatchObject({
    debugMessage: 'No answer from https://shop.test/orders "http://a.test"',
  });
});

test('nobody waits for ever, and a pause of the replay is heeded at once', async () => {
  expect(await send('/never', {}, 50)).toMatchObject({
    level: 'error',
    message: 'Timeout executing API request',
  });
  store.dispatch(setTargetIndex(1));
  const waiting = send('/never');
  await vi.waitFor(() => expect(received.url).toBe('/never'));
  store.dispatch(pausePlay());
  expect(await waiting).toEqual({ level: 'success', debugMessage: 'Pause requested' });
});

test('the editor shows what a row reads from the last response', () => {
  const response = JSON.stringify({
    status: 200,
    headers: [{ name: 'Date', value: 'today' }],
    json: { a: [1] },
  });
  const row = (source: string, target?: string) => ({ source: { value: source }, target });
  const assertions = [row('header', 'date'), row('json', 'a[0]'), row('response'), row('status')];
  const values = { response, assertions };
  expect(assertions.map((_, index) => getResponseValueForAssertion(values, index))).toEqual([
    'today',
    1,
    JSON.parse(response),
    200,
  ]);
  const substitutes = { 'assertions[1].target': 'a' };
  expect(getResponseValueForAssertion(values, 1, substitutes)).toEqual([1]);
  expect(getResponseValueForAssertion({ response: '', assertions }, 0)).toBeUndefined();
});
