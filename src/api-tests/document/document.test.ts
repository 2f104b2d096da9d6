import { expect, test } from 'vitest';
import { formValuesDiffer, variablesOfRequests, variableValuesAt } from './form-values.ts';
import { validateCollectionFeaturesForApiTestEditor } from './items.ts';
import { createNewApiFlow } from './new-flows.ts';
import { makePlain } from './plain-collection.ts';
import { normalizeCollectionForEditor, prepareApiTestForEditing, prepareFlowForEditing } from './prepare.ts';
import { prepareApiFlowForSave, prepareApiTestForSave, wrapFlowWithTestConfiguration } from './saved-form.ts';
import { convertVornSnippetsToExecArray } from './snippets.ts';
import type {
  ApiFlow,
  ApiTest,
  ApiTestFormValues,
  PostmanCollection,
  PostmanEvent,
  PostmanItem,
} from './types.ts';
import { parseUrl } from './url.ts';

const viaService = <T>(value: unknown): T => JSON.parse(JSON.stringify(value));

test('a flow is the same after it was saved and opened again, and its script lines are the user’s own', () => {
  const edited = prepareFlowForEditing(createNewApiFlow('w', 'Orders'));
  const [item] = edited.api_steps!.item!;
  item!.request!.url = parseUrl('{{@api.url}}/orders/:id?all=1&open#top');
  const [event] = item!.event!;
  event!.script!.exec = ['// vorn:begin is only a comment here', 'pm.test("mine", () => {});'];
  event!.vornAssertions = [{ id: 'a', assertTarget: 'Status', assertType: 'Equals', value: '200' }];
  event!.vornVariables = [{ id: 'v', assertTarget: 'JSONBody', bodyPath: 'id', variableName: 'order' }];
  item!.vornTemporaryStorage!.vornProtocolProfileBehavior = [
    { key: 'followRedirects', value: 'false' },
    { key: 'tls', value: '"30"' },
    { key: 'unset', value: '' },
  ];
  const saved = prepareApiFlowForSave(edited);
  const [step] = saved.api_steps!.item as PostmanItem[];
  expect(step!.event![0]!.script!.exec!.slice(-2)).toEqual(event!.script!.exec);
  expect(step!.event![0]!.script!.exec!.join('\n')).toContain('to.have.status(numeral("200"))');
  expect(JSON.stringify(saved)).not.toContain('vornTemporaryStorage');
  const protocolProfileBehavior = { followRedirects: false, tls: '30' };
  expect(step!.protocolProfileBehavior).toEqual(protocolProfileBehavior);

  const again = prepareFlowForEditing(viaService(saved));
  item!.vornTemporaryStorage!.vornProtocolProfileBehavior.pop();
  expect(again.api_steps!.item).toEqual([{ ...item, protocolProfileBehavior }]);
});

test('the address that is shown is the one that is sent, also while it is being typed', () => {
  const url = { ...parseUrl('https://a.example/keys'), raw: 'https://b.example/keys' };
  const flow = prepareFlowForEditing({ api_steps: { item: [{ request: { url } }] } } as ApiFlow);
  const { request } = flow.api_steps!.item![0]!;
  expect(request!.url!.raw).toBe('https://a.example/keys');
  request!.url!.raw += '/1';
  const [saved] = prepareApiFlowForSave(flow).api_steps!.item as PostmanItem[];
  expect(saved!.request!.url).toEqual(parseUrl('https://a.example/keys/1'));
});

test.each<[string, object]>([
  ['a kind of log-in without a form', { type: 'digest', digest: [{ key: 'username', value: 'u' }] }],
  [
    'an OAuth log-in with a setting of its own',
    { type: 'oauth1', oauth1: oauth1({ disableHeaderEncoding: true }) },
  ],
  ['a log-in without a password', { type: 'basic', basic: [{ key: 'password', value: '', type: 'string' }] }],
  ['no log-in at all', { type: 'noauth' }],
])('%s survives the editor', (_, auth) => {
  const flow = { reusable: true, api_steps: { auth, item: [{ request: { url: 'a.example', auth } }] } };
  const saved = prepareApiFlowForSave(prepareFlowForEditing(viaService(flow)));
  expect((saved.api_steps!.item as PostmanItem[])[0]!.request!.auth).toEqual(auth);
});

function oauth1(more: object) {
  const known = { addParamsToHeader: true, signatureMethod: 'HMAC-SHA1', version: '1.0' };
  return Object.entries({ ...known, ...more }).map(([key, value]) => ({ key, value, type: typeof value }));
}

const withSettings = (fields: object): ApiFlow =>
  viaService({
    id: 'f',
    api_steps: {
      auth: { type: 'bearer', bearer: [{ key: 'token', value: 't' }] },
      event: [{ listen: 'test', script: { exec: 'one();\ntwo();' } }],
      variable: [
        { key: 'host', value: '' },
        { key: 'user', value: 'u', description: 'who' },
        { key: 'old', value: 'x', disabled: true },
      ],
      item: [],
    },
    ...fields,
  });
const inputs = [
  { name: 'host', default_value: 'kept?' },
  { name: 'own', default_value: 'o' },
];

test('the first flow gives its log-in, scripts and variables to the test, once', () => {
  const test: ApiTest = { flows: ['f'], variables: { inputs } };
  const values = prepareApiTestForEditing({ test, flows: { f: withSettings({}) } });
  expect(values.test.variables!.inputs).toEqual([
    { name: 'user', default_value: 'u', description: 'who' },
    { name: 'host', default_value: '' },
    { name: 'own', default_value: 'o' },
  ]);
  expect(values.test.form_api_configuration).toMatchObject({
    authentication: { type: 'bearer', bearer: { token: 't' } },
    pre_request_snippets: { listen: 'prerequest', script: { exec: [] } },
    post_request_snippets: { listen: 'test', script: { exec: ['one();', 'two();'] } },
  });
  const { auth, event, variable } = values.flows.f!.api_steps!;
  expect([auth, event, variable]).toEqual([undefined, [], [{ key: 'old', value: 'x', disabled: true }]]);

  const saved = prepareApiTestForSave({ test: values.test, flowInstances: [] });
  expect(saved.api_configuration).toMatchObject({
    authentication: { type: 'bearer', bearer: { token: 't' } },
    post_request_snippets: [{ reusable: false, snippet_type: 'postman' }],
  });
  expect(saved).not.toHaveProperty('form_api_configuration');

  const flow = { id: 'f', api_steps: { item: [{ name: 'own' }], event: [] } };
  wrapFlowWithTestConfiguration(saved, flow);
  expect(flow.api_steps).toMatchObject({
    auth: { type: 'bearer' },
    item: [{ name: 'f', item: [{ name: 'own' }] }],
    event: [{ listen: 'test', script: { exec: ['one();', 'two();'] } }],
  });
});

test('a shared flow keeps what it has, and a test its own settings', () => {
  const shared = { f: withSettings({ reusable: true, invariant_id: 'f' }) };
  const first = prepareApiTestForEditing({ test: { flows: ['f'] } as ApiTest, flows: shared });
  expect(first.test.variables!.inputs).toEqual([]);
  expect(shared.f.api_steps!.variable).toHaveLength(3);
  expect(shared.f.api_steps!.event).toHaveLength(1);
  const api_configuration = { authentication: { type: 'noauth' as const } };
  const own = { test: { flows: ['f'], api_configuration } as ApiTest, flows: { f: withSettings({}) } };
  expect(prepareApiTestForEditing(own).test.api_configuration).toEqual(api_configuration);
  expect(own.flows.f.api_steps!.auth).toBeDefined();
});

test('an imported collection gets the shape of the forms', () => {
  expect(normalizeCollectionForEditor({}).item).toHaveLength(1);
  const previous = { variable: [{ key: 'a', value: 'old' }, { key: 'b' }] };
  const imported = viaService<PostmanCollection>({
    variable: [{ key: 'a', value: 'new' }],
    item: [
      { request: 'http://a.example/x?y=1' },
      {
        request: {
          header: 'Accept: text/plain\nX: a:b',
          body: { mode: 'formdata', formdata: [{ key: 'f', type: 'file', src: ['/a', '/b'] }] },
        },
      },
    ],
  });
  const { variable, item } = normalizeCollectionForEditor(imported, previous);
  expect(variable).toEqual([{ key: 'a', value: 'new' }, { key: 'b' }]);
  expect(item![0]!.request).toMatchObject({
    method: 'GET',
    url: { host: ['a', 'example'] },
    body: { mode: 'none' },
  });
  expect(item![1]!.request).toMatchObject({
    header: [
      { key: 'Accept', value: 'text/plain' },
      { key: 'X', value: 'a:b' },
    ],
    body: { formdata: [{ src: '/a' }, { src: '/b' }] },
  });
  expect(validateCollectionFeaturesForApiTestEditor({ item: [{ name: 'Users', item: [] }] })).toContain(
    '"Users"',
  );
});

test('scripts that were once written into one stand by themselves again, and several of one kind are all shown', () => {
  const code = (...exec: string[]) => ({ listen: 'test' as const, script: { exec } });
  const old = { reusable: false as const, name: 'Users', body: btoa('{\nif (ok) return;\n}') };
  const values = normalizeCollectionForEditor({
    item: [
      { event: [{ ...code('own();'), vornSnippets: [old] }] },
      { event: [code('first();'), { ...code('off();'), disabled: true }, code('last();')] },
      { event: [{ ...code('off();'), disabled: true }] },
    ],
  });
  const [joined, several, off] = values.item!.map(({ event }) => event!);
  expect(off).toMatchObject([{ disabled: true }, { ...code(), vornAssertions: [] }]);
  const alone = (name: string, script: string) => ({ name, runsAlone: true, body: btoa(script) });
  expect(joined).toMatchObject([{ ...code('own();'), vornSnippets: [alone('Users', 'if (ok) return;')] }]);
  expect(several).toMatchObject([
    { disabled: true },
    { ...code('last();'), vornSnippets: [alone('', 'first();')] },
  ]);
  const { event } = makePlain(structuredClone(values)).item![0]!;
  expect(event!.map(({ script }) => script!.exec)).toEqual([['if (ok) return;'], ['own();']]);
});

test('variables that requests give values to are known before they have one', () => {
  const event: PostmanEvent = {
    listen: 'test',
    vornVariables: [{ id: '1', variableName: 'invoice.id' }, { id: '2' }],
    script: { exec: ['pm.environment.set("token", body.key);', "pm.collectionVariables.set('page', 2);"] },
  };
  const flow = { api_steps: { item: [{}, { event: [event] }] } };
  expect(variablesOfRequests({ one: flow, two: flow, empty: {} })).toEqual(['invoice.id', 'token', 'page']);
});

test('a request sees the test’s values, the current ones, and the parameters of its own position', () => {
  const instance = (id: string, parameters = {}) => ({
    id,
    flowReferenceId: 'f',
    flowConfiguration: { parameters },
  });
  const values: ApiTestFormValues = {
    test: { flows: ['f', 'f'], variables: { inputs: [{ name: 'a', default_value: '1' }, { name: 'b' }] } },
    flows: { f: { parameters: [{ name: 'p', default_value: 'd' }] } },
    flowInstances: [instance('1', { p: 'mine', gone: 'x' }), instance('2')],
  };
  expect(variableValuesAt(values, { a: '2' })).toEqual({ a: '2', b: '' });
  expect(variableValuesAt(values, {}, 0)).toEqual({ a: '1', b: '', 'flow.p': 'mine', 'flow.gone': 'x' });
  expect(variableValuesAt(values, {}, 1)).toEqual({ a: '1', b: '', 'flow.p': 'd' });
  expect(formValuesDiffer(values, { ...values, ephemeralState: { open: true } })).toBe(false);
  expect(formValuesDiffer(values, { ...values, flows: {} })).toBe(true);
});

test.each<[string, unknown[]]>([
  ['if (seen) return; seen.push(0);', [1]],
  ['for (;;) { try { return seen.push(2) } finally { seen.push(3) } }', [2, 3, 1]],
  ['const wait = () => { return 4 }; var own = wait(); if (own) seen.push(own); else return', [4, 1]],
  ['function say() { seen.push(5); }\nif (!seen.length) { say(); return }', [5, 1]],
])('the snippet "%s" ends only itself', (code, expected) => {
  const vornSnippets = [{ reusable: true as const, invariantId: 's' }];
  const lines = convertVornSnippetsToExecArray({ listen: 'test', vornSnippets }, () => ({
    body: btoa(code),
  }));
  const seen: unknown[] = [];
  new Function('seen', [...lines, 'seen.push(1);'].join('\n'))(seen);
  expect(seen).toEqual(expected);
});

test('snippets stand between marks, and no id can become code', () => {
  const body = btoa('run();');
  const event = {
    listen: 'test' as const,
    vornSnippets: [
      { reusable: true as const, invariantId: 'x\nevil();' },
      { reusable: false as const },
      { reusable: false as const, id: 'i', body },
    ],
  };
  const lines = convertVornSnippetsToExecArray(event, () => ({ body }));
  expect(lines.filter(line => line && !line.startsWith('//'))).toEqual(['run();', 'run();']);
  expect(() => convertVornSnippetsToExecArray(event, () => undefined)).toThrow(
    'Unable to find reusable snippet with invariant ID x',
  );
});
