/*
 * Checks the client through its public index, from the built request up to the wrapper's
 * credentials. The table of requests is compared without sending; the tests of answers and
 * credentials hand in a mocked fetch function, so no network is needed. The creators below are
 * made once without a configuration and shared, which is why no Authorization header shows up in
 * the expected requests.
 */
import { expect, test, vi } from 'vitest';
import * as client from './index.ts';

const { VornApiWrapper } = client;

/**
 * Puts a request into the order of the expected rows: method, address, headers, body.
 */
const sent = (request: client.FetchParams) => {
  const { method, headers, body } = request.options;
  return [method, request.url, headers, body];
};
const accounts = client.AccountApiFetchParamCreator();
const branches = client.BranchApiFetchParamCreator();
const flows = client.FlowApiFetchParamCreator();
const reports = client.ReportApiFetchParamCreator();
const tests = client.TestApiFetchParamCreator();
const json = { 'Content-Type': 'application/json' };

// Each row holds its title, a request and the expected parts. The requests are built while the
// table is being set up, so a builder that throws here stops the whole file from loading instead
// of failing one row.
test.each([
  ['no query without values', accounts.queryAccounts(), ['GET', '/accounts', {}]],
  ['null is an empty value', accounts.queryAccounts(null, 10), ['GET', '/accounts?company_id=&limit=10', {}]],
  ['no body, yet a body', branches.mergeBranches('w'), ['POST', '/branch/w/merge', json, '{}']],
  [
    'a value stays in its segment',
    branches.getBranchByName('w', "a/b c?ü'"),
    ['GET', "/branch/w/a%2Fb%20c%3F%C3%BC'", {}],
  ],
  [
    'a version, and false is a value',
    flows.updateFlow('f', { url: 'u' }, 'main', 0, false),
    ['PATCH', '/flows/f?branch=main&force=false', { ...json, 'If-Match': '0' }, '{"url":"u"}'],
  ],
  [
    'a list gives its key each time, a text is JSON',
    tests.addLabelsToTests(['a', 'b'], 'smoke'),
    ['PATCH', '/test/journeys/addLabels?ids=a&ids=b', json, '"smoke"'],
  ],
  [
    'query keys in an order of their own',
    reports.queryQualityMetricOverTime('w', 'e', 'response_time', {}, 'j'),
    [
      'POST',
      '/workspaces/w/reports/qualityMetricOverTime?journey_invariant_id=j&entity_invariant_id=e&metric_type=response_time',
      json,
      '{}',
    ],
  ],
  [
    "the caller's options win",
    accounts.queryAccounts(undefined, 10, undefined, {
      method: 'HEAD',
      query: { limit: 1 },
      headers: { a: '1' },
    }),
    ['HEAD', '/accounts?limit=1', { a: '1' }],
  ],
])('%s', (_, request, expected) => {
  // Arrays of different length are never equal, so a row without a body, three parts long, is
  // padded with one undefined.
  expect(sent(request)).toEqual([...expected, ...Array(4 - expected.length).fill(undefined)]);
});

test('an argument that is missing or would leave its path fails the call itself', () => {
  const fetch = vi.fn();
  const { createAccount } = client.AccountApiFactory({}, fetch);
  // The call is wrapped in a plain function without awaiting: the error has to be thrown at once,
  // not arrive as a rejected promise. Both arguments are null, and the first one missing is the
  // one named.
  expect(() => createAccount(null as never, null as never)).toThrow(
    'Required parameter organizationId was null or undefined when calling createAccount.',
  );
  expect(() => client.BranchApiFactory({}, fetch).removeBranch('..')).toThrow();
  expect(fetch).not.toHaveBeenCalled();
});

test('answers come parsed, as they are, or as the reason of a failure', async () => {
  // Taken from the front, one for each request, so the order of the calls below must follow this
  // list.
  const answers = [
    new Response('{"id":"a"}'),
    new Response(null, { status: 204 }),
    new Response('{"message":"No such account."}', { status: 404 }),
    new Response('<html>', { status: 502, statusText: 'Bad Gateway' }),
  ];
  const fetch = vi.fn(async () => answers.shift()!);
  const api = new client.AccountApi({}, 'http://service', fetch);
  expect(await api.getAccount('a')).toEqual({ id: 'a' });
  // A 204 has no body to parse, so this passes only if the response itself is handed back.
  expect(await api.removeAccount('a')).toMatchObject({ status: 204 });
  await expect(api.getAccount('b')).rejects.toMatchObject({ status: 404, message: 'No such account.' });
  // The body isn't JSON, so the message falls back to the status text. Reading the text afterwards
  // proves that the search for a message has left the body unread.
  const failure = await api.getAccount('b').catch(answer => answer);
  expect([failure.message, await failure.text()]).toEqual(['Bad Gateway', '<html>']);
  expect(fetch).toHaveBeenCalledWith('http://service/accounts/a', expect.objectContaining({ method: 'GET' }));
});

// Each row gives the type, the token and the Authorization value expected; undefined means that
// the header must be absent, also where a type that uses a token has none.
test.each([
  ['public', 't', undefined],
  ['api_key', 't', `Basic ${btoa('key:t')}`],
  ['id_token', 't', 'Bearer t'],
  ['id_token', undefined, undefined],
  ['api_key', undefined, undefined],
] as const)('credentials: %s with %s', async (authType, authToken, authorization) => {
  const fetch = vi.fn<client.Fetch>(async () => new Response('{}'));
  const api = new VornApiWrapper({
    authType,
    authToken,
    apiBaseUrl: 'http://service',
    userAgent: 'vorn',
    fetch,
  });
  // Taken off its object on purpose: the function must work without "this".
  const { getSelf } = api.users;
  await getSelf({ headers: { 'User-Agent': 'mine' } });
  // The wrapper's user agent is expected to win over the caller's "mine", and under one name only,
  // in small letters.
  const headers = { 'user-agent': 'vorn', ...(authorization && { Authorization: authorization }) };
  expect(fetch).toHaveBeenCalledWith('http://service/self', expect.objectContaining({ headers }));
});

test('the wrapper offers every resource, some under a second name', () => {
  const api = new VornApiWrapper({ authType: 'public' });
  const factories = Object.keys(client).filter(name => name.endsWith('ApiFactory'));
  // A new factory that the wrapper offers raises both sides by one. Any other property added to
  // the wrapper needs the fixed numbers adjusted.
  expect(Object.keys(api)).toHaveLength(2 + factories.length + 7);
  // Functions equal only themselves here, so a second name must lead to the very same functions,
  // not to another set built alike.
  expect([api.plans, api.branches, api.access]).toEqual([api.schedules, api.branchs, api.accesss]);
  expect(() => new VornApiWrapper({ authType: 'Public' as never })).toThrow(
    'Unsupported API auth type [Public]',
  );
});

test('values with a query form of their own', () => {
  const encode = client.encodeQueryParameter;
  // The prefix and key are joined to "p[a b]" first and then encoded as a whole, brackets
  // included.
  expect(encode('a b', ['x', 'y&'], 'p')).toBe('p%5Ba%20b%5D=x&p%5Ba%20b%5D=y%26');
  expect([
    encode('a', []),
    encode('a', new Set([1])),
    encode('a', new Date(0)),
    encode('a', { b: 1 }),
  ]).toEqual(['a=', 'a=1', 'a=1970-01-01T00%3A00%3A00.000Z', 'a%5Bb%5D=1']);
});
