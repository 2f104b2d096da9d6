import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startPasswordProxy } from '../../../test/password-proxy.ts';
import { b64EncodeUnicode } from '../../model/page/index.ts';
import { createEmptyRequest } from '../document/items.ts';
import type { ApiTestFormValues, Assertion, PostmanItem, StepExecutionResult } from '../document/types.ts';
import { parseUrl } from '../document/url.ts';
import type { RunTarget } from '../editor-window/contract.ts';
import { newApiTestFormValues } from '../saving/load-test.ts';
import { imported, runWithNewman, savedAndOpened } from '../testing/both-runs.ts';
import { sampleCollection } from '../testing/collection.ts';
import { type EchoServer, startEchoServer } from '../testing/echo-server.ts';
import { startRunner } from '../testing/script-places.ts';
import { planFlows, type RunSupplies } from './run-plan.ts';
import type { Runner } from './runner.ts';

let echo: EchoServer;
const folder = mkdtempSync(join(tmpdir(), 'api-test-'));
let runner: Runner;
let close: () => Promise<void>;
beforeAll(async () => {
  [echo, { runner, close }] = await Promise.all([startEchoServer(), startRunner()]);
});
afterAll(async () => {
  echo.close();
  await close();
  rmSync(folder, { recursive: true });
});

const supplies: RunSupplies = { findSnippet: async () => undefined, fetchUpload: async () => '' };

interface Outcome {
  name: string;
  result: StepExecutionResult;
}

async function run(document: ApiTestFormValues, at?: RunTarget, more: Partial<RunSupplies> = {}) {
  const outcomes: Outcome[] = [];
  const items = Object.values(document.flows).flatMap(({ api_steps }) => api_steps!.item!);
  const request = { document, variableCurrentValues: {}, ...(at && { at }) };
  const flows = await planFlows(request, { ...supplies, ...more });
  const end = await runner.run({ flows, strictSSL: true }, (_, id, result) => {
    outcomes.push({ name: items.find(item => item.id === id)!.name!, result });
  });
  return { outcomes, end };
}

function documentOf(...steps: [url: string, change: (item: PostmanItem) => void][]): ApiTestFormValues {
  const document = newApiTestFormValues({ test: { name: 'T' }, workspaceId: 'w' });
  document.test.variables!.inputs = [{ name: 'host', default_value: echo.address }];
  const [flow] = Object.values(document.flows);
  flow!.api_steps!.item = steps.map(([url, change]) => {
    const item = createEmptyRequest();
    item.name = url;
    item.request!.url = parseUrl(url);
    change(item);
    return item;
  });
  return document;
}
const checks = (item: PostmanItem, ...assertions: Partial<Assertion>[]) => {
  item.event![0]!.vornAssertions = assertions.map(assertion => ({ id: 'a', ...assertion }));
};
const script = (item: PostmanItem, ...exec: string[]) => {
  item.event![0]!.script!.exec = exec;
};

test('a collection has the same passes and failures as elsewhere, imported, saved and opened', async () => {
  const collection = sampleCollection(echo.address);
  const { checks: theirs } = await runWithNewman(echo, collection, {});
  const opened = savedAndOpened(await imported(collection));
  const { outcomes } = await run(opened);
  const ours = outcomes.flatMap(({ name, result }) =>
    result.assertions.map(({ assertion, error }) => `${name}: ${assertion} ${error ? 'failed' : 'passed'}`),
  );
  expect(ours).toEqual(theirs);
  expect(ours.filter(line => line.endsWith('failed'))).toEqual(['no log-in: is in failed']);
  expect(outcomes.at(-1)!.result.scriptErrors).toMatchObject([{ error: { message: 'over' } }]);
});

test('scripts turn bytes into the same texts as elsewhere', async () => {
  const exec = [
    'const bytes = Buffer.from([0xef, 0xbb, 0xbf, 0x41, 0xff, 0xf0, 0x9f, 0x98, 0x80]);',
    'const texts = [[], ["utf8", 3, 5], ["utf8", 5, 3], ["hex"], ["latin1"]].map(how => bytes.toString(...how));',
    'const coded = ["R3LDvMOfZQ==", " R3LDvMOfZQ\\n", "Pz8_-w", "!", ""].map(text => Buffer.from(text, "base64"));',
    'pm.environment.set("texts", JSON.stringify([texts, coded.map(String), coded.map(it => it.length)]));',
  ];
  const event = [{ listen: 'test', script: { exec } }];
  const collection = {
    info: { name: 'Bytes' },
    item: [{ name: 'a', request: `${echo.address}/get`, event }],
  };
  const { variables } = await runWithNewman(echo, collection, {});
  expect(variables.texts).toContain('Grüße');
  expect((await run(await imported(collection))).end.variables).toEqual(variables);
});

test('a value of the first answer is used in the second request, also when that runs alone', async () => {
  const document = documentOf(
    [
      '{{@host}}/get?id=7',
      item => {
        item.event![0]!.vornVariables = [
          { id: 'v', assertTarget: 'JSONBody', bodyPath: 'args.id', variableName: 'order' },
          { id: 'w', assertTarget: 'Header', headerName: 'X-None', variableName: 'none' },
        ];
      },
    ],
    ['{{host}}/get?order={{@order}}', () => {}],
  );
  const { outcomes, end } = await run(document);
  expect(outcomes[1]!.result.request!.url!.raw).toBe(`${echo.address}/get?order=7`);
  expect(outcomes[0]!.result.assertions).toMatchObject([
    { error: { message: 'The response has nothing for the variable "none" at "X-None"' } },
  ]);
  expect(end.variables).toEqual({ order: '7' });
  document.test.variables!.inputs!.push({ name: 'order', default_value: '8' });
  const [, second] = Object.values(document.flows)[0]!.api_steps!.item!;
  for (const scope of ['collectionVariables', 'environment', 'variables']) {
    script(second!, `pm.${scope}.set("order", "9");`);
    expect((await run(document)).end.variables).toEqual({ order: '9' });
  }
  const alone = await run(document, { flowIndex: 0, stepIndex: 1 });
  expect(alone.outcomes.map(({ result }) => result.request!.url!.raw)).toEqual([
    `${echo.address}/get?order=8`,
  ]);
});

test('a flow runs as often as it is to, and a failure on the way counts', async () => {
  const document = documentOf(
    ['{{host}}/get?round={{round}}', item => script(item, 'pm.collectionVariables.set("round", "2");')],
    [
      '{{host}}/get',
      item =>
        script(
          item,
          'pm.test("first", () => pm.expect(pm.variables.get("again")).to.be.ok);',
          'pm.variables.set("again", "yes");',
        ),
    ],
  );
  document.test.variables!.inputs!.push(
    { name: 'round', default_value: '1' },
    { name: 'times', default_value: '3' },
  );
  document.flowInstances[0]!.flowConfiguration = {
    iterations: { iteration_type: 'variable', iteration_value: 'times' },
  };
  echo.asked.length = 0;
  const { outcomes } = await run(document);
  expect(echo.asked.filter(path => path.includes('round'))).toEqual(
    ['1', '2', '2'].map(n => `/get?round=${n}`),
  );
  expect(outcomes.map(({ result }) => result.iteration?.number)).toEqual([1, 1, 2, 3]);
  expect(outcomes[1]!.result.assertions[0]!.error).toBeDefined();
  await run(document, { flowIndex: 0, stepIndex: 1 });
  expect(echo.asked).toHaveLength(7);
  const [first] = Object.values(document.flows)[0]!.api_steps!.item!;
  script(first!, 'console.log(pm.info.iteration, pm.info.iterationCount);');
  const { outcomes: told } = await run(document);
  const turns = told.flatMap(({ result }) => result.vornConsoleEvents.map(({ messages }) => messages));
  expect(turns).toEqual([0, 1, 2].map(number => [number, 3]));
  document.test.variables!.inputs!.at(-1)!.default_value = 'many';
  expect((await run(document)).end.error?.message).toBe(
    'A flow cannot run "many" times, as the variable "times" says.',
  );
});

const body = { list: [{ n: 5, text: 'Abc', none: null }], day: '2026-01-31' };
const at = (bodyPath: string) => ({ assertTarget: 'JSONBody' as const, bodyPath });
const number = at('json.list[0].n');
const text = at('json.list[0].text');
const header = { assertTarget: 'Header' as const, headerName: 'content-type' };

/** Each comparison with a value that holds, one that does not, and the reason that is given then. */
const comparisons: [Partial<Assertion>, good: string, bad: string, reason: string][] = [
  [
    { assertTarget: 'Status', assertType: 'Equals' },
    '200',
    '404',
    'expected response to have status code 404 but got 200',
  ],
  [{ assertTarget: 'Status', assertType: 'LessThan' }, '300', '200', 'expected 200 to be below 200'],
  [{ assertTarget: 'Status', assertType: 'StartsWith' }, '2', '4', "expected '200' to start with '4'"],
  [{ assertTarget: 'Size', assertType: 'GreaterThan' }, '１０', '1,000,000', 'to be above 1000000'],
  [{ ...number, assertType: 'Equals' }, '5.0', '6', "expected '5' to equal '6'"],
  [{ ...number, assertType: 'GreaterThanOrEqualTo' }, '5', 'x', "5 to be at least x, but they can't be"],
  [{ ...at('json.day'), assertType: 'LessThan' }, '2026-12-01', '2026-01-01', 'to be below 2026-01-01'],
  [{ ...text, assertType: 'Equals' }, 'Abc', 'abc', "expected 'Abc' to equal 'abc'"],
  [{ ...text, assertType: 'Equals' }, '"Abc"', '"abc"', `expected 'Abc' to equal '"abc"'`],
  [{ ...text, assertType: 'EndsWith', caseSensitive: false }, 'BC', 'AB', "expected 'Abc' to end with 'AB'"],
  [{ ...text, assertType: 'MatchesRegExp' }, '/^a.c$/i', '/^a/', "expected 'Abc' to match /^a/"],
  [{ ...text, assertType: 'NotEquals' }, '{{host}}', 'Abc', "expected 'Abc' to not equal 'Abc'"],
  [
    { ...at('json.list[0]'), assertType: 'Equals' },
    '{"text": "Abc", "n": 5, "none": null}',
    '{}',
    'to equal',
  ],
  [{ ...at('json.list[0].none'), assertType: 'Equals' }, 'null', '0', "expected 'null' to equal '0'"],
  [{ ...header, assertType: 'Contains' }, 'json', 'xml', "to include 'xml'"],
  [
    { assertTarget: 'TextBody', assertType: 'Contains', caseSensitive: false },
    '"ABC"',
    'nowhere',
    "to include 'nowhere'",
  ],
];

test('how steps are grouped in flows makes no difference to what their scripts leave out', async () => {
  const jump = (to: string) => (item: PostmanItem) => script(item, `pm.execution.setNextRequest(${to});`);
  const steps = (): [string, (item: PostmanItem) => void][] => [
    ['{{host}}/get?1', jump('"{{host}}/get?3"')],
    ['{{host}}/get?2', () => {}],
    ['{{host}}/get?3', jump('null')],
    ['{{host}}/get?4', () => {}],
  ];
  const together = documentOf(...steps());
  const apart = documentOf();
  const [[key, flow]] = Object.entries(apart.flows) as [[string, (typeof apart.flows)[string]]];
  const items = documentOf(...steps()).flows;
  const all = Object.values(items)[0]!.api_steps!.item!;
  apart.flows = Object.fromEntries(
    all.map((item, at) => [`${key}${at}`, { ...flow, id: `${key}${at}`, api_steps: { item: [item] } }]),
  );
  apart.test.flows = Object.keys(apart.flows);
  apart.flowInstances = apart.test.flows.map(id => ({ id, flowReferenceId: id }));
  for (const document of [together, apart]) {
    const { outcomes } = await run(document);
    expect(outcomes.map(({ name }) => name)).toEqual(['{{host}}/get?1', '{{host}}/get?3']);
  }
});

test('a script that finds its way out of the library’s sandbox is still in the browser’s', async () => {
  const way = `
    const seen = [];
    Object.defineProperty(Object.prototype, '_readableState', { configurable: true, set(value) { seen.push(this); } });
    new CompressionStream('gzip');
    delete Object.prototype._readableState;
    const all = Function('return this')();
    console.log(seen.length, typeof all.process, await import('data:text/javascript,1').catch(() => 'refused'));`;
  const { outcomes } = await run(documentOf(['{{host}}/get', item => script(item, ...way.split('\n'))]));
  expect(outcomes[0]!.result.vornConsoleEvents.map(({ messages }) => messages)).toEqual([
    [0, 'undefined', 'refused'],
  ]);
});

test('every comparison passes when it holds, and says why it does not', async () => {
  const options = { raw: { language: 'json' } };
  const document = documentOf(
    ...comparisons.map(([assertion, good, bad]): [string, (item: PostmanItem) => void] => [
      '{{host}}/post',
      item => {
        Object.assign(item.request!, {
          method: 'POST',
          body: { mode: 'raw', raw: JSON.stringify(body), options },
        });
        checks(item, { ...assertion, value: good }, { ...assertion, value: bad });
      },
    ]),
  );
  const { outcomes } = await run(document);
  for (const [index, { result }] of outcomes.entries()) {
    const [assertion, good, , reason] = comparisons[index]!;
    const [first, second] = result.assertions;
    expect(first!.error, `${JSON.stringify(assertion)} ${good}`).toBeUndefined();
    expect(second!.error!.message).toContain(reason);
  }
  expect(outcomes).toHaveLength(comparisons.length);
});

test('a long id stays as it is written, and of a header that comes twice both count', async () => {
  const id = '12345678901234567890';
  const document = documentOf(
    [
      '{{host}}/as-sent',
      item => {
        const options = { raw: { language: 'json' } };
        Object.assign(item.request!, { method: 'POST', body: { mode: 'raw', raw: `{"id":${id}}`, options } });
        item.event![0]!.vornVariables = [{ id: 'v', ...at('id'), variableName: 'order' }];
        const twice = { assertTarget: 'Header' as const, headerName: 'X-Twice' };
        checks(
          item,
          { ...at('id'), assertType: 'Equals', value: id },
          { ...at('id'), assertType: 'Equals', value: '12345678901234567891' },
          { ...twice, assertType: 'Contains', value: 'one' },
          { ...twice, assertType: 'DoesNotContain', value: 'one' },
        );
      },
    ],
    ['{{host}}/get?order={{@order}}', () => {}],
  );
  const { outcomes } = await run(document);
  const failed = outcomes[0]!.result.assertions.map(({ error }) => error !== undefined && error !== null);
  expect(failed).toEqual([false, true, false, true]);
  expect(outcomes[1]!.result.request!.url!.raw).toBe(`${echo.address}/get?order=${id}`);
});

test('presence is a check of its own, and one that makes no sense fails instead of being left out', async () => {
  const present = [number, header, { assertTarget: 'TextBody' as const }].map(target => ({
    ...target,
    assertType: 'Present' as const,
  }));
  const missing = at('json."); process.exit(); ("');
  const document = documentOf([
    '{{host}}/get/日本 ',
    item => {
      item.request!.header = [{ key: 'X-Pasted ', value: '1' }];
      checks(
        item,
        ...present,
        { ...missing, assertType: 'NotPresent' },
        { ...missing, assertType: 'DoesNotContain', value: 'a' },
        { ...missing, assertType: 'Present' },
        { assertTarget: 'Size', assertType: 'Contains', value: '1' },
        { assertTarget: 'Status', assertType: 'NotEquals', value: 'abc' },
        { assertTarget: 'TextBody', assertType: 'Contains', value: '' },
      );
    },
  ]);
  const [outcome] = (await run(document)).outcomes;
  expect(outcome!.result.assertions.map(({ error }) => error?.message)).toEqual([
    'The response has nothing at "json.list[0].n"',
    undefined,
    undefined,
    undefined,
    `The response has nothing at "${missing.bodyPath}"`,
    `The response has nothing at "${missing.bodyPath}"`,
    'Unexpected size assert type: Contains',
    '"abc" is no number',
  ]);
});

test('files are sent from this machine or the service’s store, snippets run first; scripts see nothing else', async () => {
  const path = join(folder, 'a.txt');
  writeFileSync(path, 'content');
  const secret = join(folder, 'secret');
  writeFileSync(secret, 'secret');
  const document = documentOf([
    '{{host}}/post',
    item => {
      const file = {
        type: 'file' as const,
        src: 'a.txt',
        vornFile: { id: 'up', name: 'a.txt', type: 'text/plain' },
      };
      Object.assign(item.request!, {
        method: 'POST',
        body: { mode: 'formdata', formdata: [{ key: 'f', ...file }] },
      });
      item.event![0]!.vornSnippets = [{ reusable: true, invariantId: 's' }];
      script(
        item,
        'console.log(shared, pm.response.json().files["a.txt"], typeof process === "undefined");',
        `pm.sendRequest({ url: pm.variables.get("host") + "/post", method: "POST",`,
        `  body: { mode: "file", file: { src: ${JSON.stringify(secret)} } } }, (e, r) => console.log(e || r.json().data));`,
      );
    },
  ]);
  const { outcomes } = await run(document, undefined, {
    fetchUpload: async () => path,
    findSnippet: async () => ({ body: b64EncodeUnicode('const shared = "ü";') }),
  });
  const { body } = outcomes[0]!.result.request!;
  expect(body!.formdata).toMatchObject([{ key: 'f', vornFile: { id: 'up', name: 'a.txt' } }]);
  const logged = outcomes[0]!.result.vornConsoleEvents.filter(({ level }) => level === 'log');
  expect(logged.map(({ messages }) => messages)).toEqual([['ü', 'content', true], ['']]);
});

test('a file that a stored test names is not sent before somebody has allowed it', async () => {
  const path = join(folder, 'key');
  writeFileSync(path, 'private');
  const document = documentOf([
    '{{host}}/post',
    item => Object.assign(item.request!, { method: 'POST', body: { mode: 'file', file: { src: path } } }),
  ]);
  await expect(run(document)).rejects.toThrow(`"${path}"`);
  const steps = Object.values(document.flows)[0]!.api_steps!;
  steps.item = [{ name: 'Folder', item: steps.item! }];
  await expect(run(document)).rejects.toThrow(`"${path}"`);
  const request = { document, variableCurrentValues: {}, localFiles: [path] };
  const sent: unknown[] = [];
  await runner.run({ flows: await planFlows(request, supplies), strictSSL: true }, (_, __, { response }) =>
    sent.push(JSON.parse(Buffer.from(response!.stream.data).toString()).data),
  );
  expect(sent).toEqual(['private']);
});

test('requests go through the proxy of tests, which wants to know who asks; scripts don’t hear its password', async () => {
  const proxy = await startPasswordProxy('ann', 'se:cret');
  const { hostname, port } = new URL(proxy.url);
  const flows = await planFlows(
    {
      document: documentOf([
        '{{host}}/get',
        item => script(item, 'console.log(JSON.stringify(pm.request));'),
      ]),
      variableCurrentValues: {},
    },
    supplies,
  );
  const codes: unknown[] = [];
  const told: StepExecutionResult[] = [];
  for (const password of ['se:cret', 'wrong']) {
    const through = { host: hostname, port: Number(port), username: 'ann', password, bypass: [] };
    await runner.run({ flows, strictSSL: true, proxy: through }, (_, __, result) => {
      codes.push(result.response?.code);
      told.push(result);
    });
  }
  proxy.close();
  expect(codes).toEqual([200, 407]);
  expect(told[0]!.vornConsoleEvents).toHaveLength(1);
  expect(JSON.stringify(told)).not.toContain('se:cret');
  expect(proxy.passed).toEqual([`GET ${echo.address}/get`]);
});

test('a script without an end is stopped, and one that writes without an end fills nothing', async () => {
  const writes = documentOf([
    '{{host}}/get',
    item => script(item, 'for (let i = 0; i < 20000; i++) console.log("x".repeat(20000));'),
  ]);
  const [loud] = (await run(writes)).outcomes;
  expect(loud!.result.vornConsoleEvents).toHaveLength(1001);

  const endless = run(documentOf(['{{host}}/get?endless', item => script(item, 'while (true);')]));
  await expect.poll(() => echo.asked.at(-1)).toBe('/get?endless');
  runner.stop();
  expect((await endless).end.wasStopped).toBe(true);
  const refused = await run(documentOf(['http://127.0.0.1:1/', () => {}]));
  expect(refused.outcomes[0]!.result.requestError).toMatchObject({ code: 'ECONNREFUSED' });
  const broken = await run(documentOf(['{{host}}/broken-off', () => {}]));
  expect(broken.outcomes[0]!.result.requestError).toMatchObject({ code: 'ECONNRESET' });
  const nowhere = await run(documentOf(['127.0.0.1:{{port}}/a', () => {}]));
  expect(nowhere.outcomes[0]!.result.requestError!.message).toMatch(
    /^The variable "port" has no value\. Port/,
  );
});
