import { afterAll, beforeAll, expect, test } from 'vitest';
import { createEmptyRequest } from './document/items.ts';
import type { ApiTestFormValues, PostmanCollection, VornAuth } from './document/types.ts';
import { escapedQueryText, parseUrl, urlText } from './document/url.ts';
import { planFlows } from './running/run-plan.ts';
import type { Runner } from './running/runner.ts';
import { newApiTestFormValues, suppliedVariables } from './saving/load-test.ts';
import { imported, savedAndOpened } from './testing/both-runs.ts';
import { type EchoServer, startEchoServer } from './testing/echo-server.ts';
import { startRunner } from './testing/script-places.ts';

let echo: EchoServer;
let runner: Runner;
let close: () => Promise<void>;
beforeAll(async () => {
  [echo, { runner, close }] = await Promise.all([startEchoServer(), startRunner()]);
});
afterAll(async () => {
  echo.close();
  await close();
});

/** What the server has seen of each request, with what the editor is told of it. */
async function run(document: ApiTestFormValues, variableCurrentValues: Record<string, string> = {}) {
  const flows = await planFlows(
    { document, variableCurrentValues, suppliedNames: Object.keys(variableCurrentValues) },
    { findSnippet: async () => undefined, fetchUpload: async () => '' },
  );
  const seen: { args: Record<string, string>; headers: Record<string, string>; unset?: string[] }[] = [];
  await runner.run({ flows, strictSSL: true }, (_, __, { response, unsetVariables }) => {
    const answer = response?.stream.data.length
      ? JSON.parse(new TextDecoder().decode(response.stream.data))
      : {};
    seen.push({ ...answer, ...(unsetVariables && { unset: unsetVariables }) });
  });
  return seen;
}

const withLogIns = (values: ApiTestFormValues, test: VornAuth, flow: VornAuth) => {
  values.test.form_api_configuration!.authentication = test;
  values.flows[values.test.flows![0]!]!.api_steps!.vornTemporaryStorage = { vornAuth: flow };
  return values;
};

test('a flow logs in as the test does, or not at all; an imported way without a form can be taken away', async () => {
  const url = `${echo.address}/get`;
  const collection = (auth?: object): PostmanCollection => ({
    item: [{ name: 'a', request: { url, auth } as never }],
  });
  const token: VornAuth = { type: 'bearer', bearer: { token: 't0ken' } };
  const sentBy = async (values: ApiTestFormValues) =>
    [values, savedAndOpened(values)].reduce(
      async (all, one) => [...(await all), ...(await run(one)).map(({ headers }) => headers.authorization)],
      Promise.resolve([] as (string | undefined)[]),
    );
  expect(await sentBy(withLogIns(await imported(collection()), token, { type: 'inherit' }))).toEqual([
    'Bearer t0ken',
    'Bearer t0ken',
  ]);
  expect(await sentBy(withLogIns(await imported(collection()), token, { type: 'noauth' }))).toEqual([
    undefined,
    undefined,
  ]);

  const oauth2 = { type: 'oauth2', oauth2: [{ key: 'accessToken', value: 'other' }] };
  const values = await imported(collection(oauth2));
  const [item] = values.flows[values.test.flows![0]!]!.api_steps!.item!;
  expect(item!.vornTemporaryStorage!.vornAuth).toEqual({ type: 'oauth2' });
  expect(await sentBy(values)).toEqual(['Bearer other', 'Bearer other']);
  item!.vornTemporaryStorage!.vornAuth = { type: 'noauth' };
  expect(await sentBy(values)).toEqual([undefined, undefined]);
});

test('typed parameters arrive letter by letter; a variable without a value is named', async () => {
  const values = newApiTestFormValues({ test: { name: 'T' }, workspaceId: 'w' });
  const [flow] = Object.values(values.flows);
  const typed = { 'Fish & Chips=50% #1': 'tax + 7%20', mail: 'ann+test@example.com', phone: '+49 170' };
  const item = createEmptyRequest();
  const rows = Object.entries(typed).map(([key, value]) => ({
    key: escapedQueryText(key),
    value: escapedQueryText(value),
  }));
  const url = { ...parseUrl(`${echo.address}/get`), query: rows };
  item.request!.url = parseUrl(urlText(url));
  const other = createEmptyRequest();
  other.request!.url = parseUrl(`${echo.address}/get?greeting={{greeting}}&x={{none}}`);
  other.request!.header = [{ key: 'X-Token', value: '{{token}}' }];
  flow!.api_steps!.item = [item, other];
  const { values: supplied } = suppliedVariables({
    environmentOverride: { variables: { greeting: 'Hello {{alnum:4}} {{@name}}', name: 'Ann' } } as never,
  });
  const [first, second] = await run(values, supplied);
  expect(first!.args).toEqual(typed);
  expect(second!.args.greeting).toMatch(/^Hello [a-zA-Z0-9]{4} Ann$/);
  expect(second!.unset).toEqual(['none', 'token']);
});
