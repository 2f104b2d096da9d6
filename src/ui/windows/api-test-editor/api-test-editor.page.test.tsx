import { beforeEach, expect, test, vi } from 'vitest';
import { faults } from '../../../../test/page/faults.ts';
import { click, control, drag, hover, press, resizeWindow, type } from '../../../../test/page/person.ts';
import { show } from '../../../../test/page/show.tsx';
import { prepareApiFlowForSave } from '../../../api-tests/document/saved-form.ts';
import type { ApiFlow, ApiTestFormValues } from '../../../api-tests/document/types.ts';
import type { ApiTestEditorWindow, RunRequest } from '../../../api-tests/editor-window/contract.ts';
import { prepareSurroundings, SampleEditor, sampleWindow } from './testing/sample-editor.tsx';
import { answered, flow, invoices, step, testOf } from './testing/sample-test.ts';

beforeEach(async () => {
  prepareSurroundings();
  await resizeWindow(1280, 820);
});

interface Opened {
  values?: ApiTestFormValues;
  language?: string;
  editorWindow?: Partial<ApiTestEditorWindow>;
  more?: object;
}

/** The editor in a window of the usual size; `read` gives the document as a run would get it. */
async function open({ values = invoices(), language = 'en', editorWindow, more }: Opened = {}) {
  let request: RunRequest | undefined;
  const sample = sampleWindow(editorWindow);
  const runApiTest: ApiTestEditorWindow['runApiTest'] = (asked, onSteps) => {
    request = asked;
    return sample.runApiTest(asked, onSteps);
  };
  const place = await show(
    <div style={{ height: 820 }}>
      <SampleEditor initialValues={values} editorWindow={{ ...sample, runApiTest }} {...more} />
    </div>,
    language,
  );
  const read = async () => {
    request = undefined;
    await click('Run test');
    return (await vi.waitUntil(() => request)).document;
  };
  return { place, read };
}

/** A line of the step list, by what stands in it. */
const line = (name: string) =>
  vi.waitFor(() => {
    const lines = [...document.querySelectorAll<HTMLElement>('[data-row]')];
    const found = lines.find(({ textContent }) => textContent.startsWith(name));
    if (!found) throw new Error(`No line begins with "${name}"`);
    return found;
  });

const names = ({ flows, flowInstances }: Pick<ApiTestFormValues, 'flows' | 'flowInstances'>) =>
  flowInstances.map(({ flowReferenceId }) =>
    flows[flowReferenceId]!.api_steps!.item!.map(({ name }) => name).join(' '),
  );

const letters = (...steps: string[]) => steps.map(name => step({ name }));

test.each([
  ['en', 'Run test'],
  ['ja', 'テストを実行'],
])('the editor can be used by everybody (%s)', async (language, run) => {
  const { place } = await open({ language });
  await click(await line('Create an invoice'));
  await click(run);
  await expect.poll(() => place.querySelector('pre')).not.toBeNull();
  for (const tab of place.querySelectorAll<HTMLElement>('[role=tab]:not([disabled])')) {
    tab.click();
    await expect.poll(() => place.querySelector('[aria-busy]')).toBeNull();
    expect(await faults(), tab.textContent).toEqual([]);
  }
});

test('a new test says how to begin', async () => {
  await open({ values: testOf([flow({})]) });
  expect(await faults()).toEqual([]);
  await click('Add step');
  await expect.poll(() => document.activeElement?.id).toBe('url');
});

test('the address and the table of its parameters follow each other, and what is switched off stays', async () => {
  const request = {
    url: {
      raw: 'http://a.test/x?a=1',
      protocol: 'http',
      host: ['a', 'test'],
      path: ['x'],
      query: [
        { key: 'a', value: '1', description: 'first' },
        { key: 'b', value: '2', disabled: true },
      ],
    },
  };
  const values = testOf([flow({}, step({ name: 'A', request }))]);
  const { read } = await open({ values });
  const url = async () => Object.values((await read()).flows)[0]!.api_steps!.item![0]!.request!.url!;
  // Only looked at.
  await click('URL');
  await click('Params 1');
  expect(await url()).toEqual(request.url);

  await click('URL');
  await press('End');
  await type('&c={{@api.url}}');
  await press('Tab');
  expect((await url()).query).toEqual([
    { key: 'a', value: '1', description: 'first' },
    { key: 'b', value: '2', disabled: true },
    { key: 'c', value: '{{@api.url}}' },
  ]);
  const [first] = document.querySelectorAll('[aria-label=Sent]');
  await click(first!);
  expect((await url()).raw).toBe('http://a.test/x?c={{@api.url}}');
});

test('an address says which of its variables nobody gives a value, and what servers read otherwise', async () => {
  const request = { url: { raw: 'http://a.test/' } };
  const variables = [{ variableName: 'token' }];
  const values = testOf([flow({}, step({ name: 'A', request }), step({ name: 'B', variables }))]);
  values.test.variables = { inputs: [{ name: 'mail', default_value: 'a+b@c.test' }] };
  const { place } = await open({ values });
  await click('URL');
  await press('End');
  await type('?t={{@token}}&n={{@none}}');
  await expect.poll(() => place.textContent).toContain('No variable “none” is known here yet.');
  expect(place.textContent).not.toContain('arrives as a blank');
  await type('&m={{@mail}}');
  await expect.poll(() => place.textContent).toContain('arrives as a blank');
});

test('one letter changes its field, what is made of it, and nothing else', async () => {
  const many = Array.from({ length: 500 }, (_, index) => step({ name: `Request ${index}` }));
  const { place } = await open({ values: testOf([flow({}, ...many)]) });
  await line('Request 9');
  await click('URL');
  await expect.poll(() => place.getAnimations({ subtree: true }).length).toBe(0);
  const changed: Element[] = [];
  const observer = new MutationObserver(records => {
    for (const { target } of records)
      changed.push(target instanceof Element ? target : target.parentElement!);
  });
  observer.observe(place, { subtree: true, childList: true, characterData: true, attributes: true });
  await type('x');
  await expect.poll(() => place.textContent).toMatch(/shop\.localhost\/\S*x/);
  observer.disconnect();
  expect(changed.filter(element => element.closest('nav, [role=tablist], [role=tabpanel]'))).toEqual([]);
  expect(changed.length).toBeLessThan(30);
});

test('steps are dragged, taken along with the arrow keys, copied and deleted', async () => {
  const values = testOf([
    flow({}, ...letters('A', 'B', 'C')),
    flow({ description: 'Named' }, ...letters('D')),
  ]);
  const { read } = await open({ values });
  const dragged = await drag(await line('A'));
  await dragged.over((await line('D')).firstElementChild!);
  await dragged.drop();
  await expect.poll(async () => names(await read())).toEqual(['B C', 'A D']);

  (await line('C')).focus();
  await press('Alt+ArrowUp');
  await expect.poll(async () => names(await read())).toEqual(['C B', 'A D']);
  await hover(await line('B'));
  await click((await line('B')).parentElement!.querySelector('[aria-label="Duplicate step"]')!);
  await expect.poll(async () => names(await read())).toEqual(['C B B (copy)', 'A D']);
  (await line('C')).focus();
  await press('Delete');
  await click('Delete');
  await expect.poll(async () => names(await read())).toEqual(['B B (copy)', 'A D']);
});

test('selected steps go into a flow of their own, whose name is the user’s before the AI’s', async () => {
  const suggestion = Promise.withResolvers<object>();
  prepareSurroundings(path => (path.includes('etadata') ? suggestion.promise : {}));
  const { read } = await open({ values: testOf([flow({}, ...letters('A', 'B', 'C', 'D'))]) });
  await click('Select step 2');
  const last = await control('Select step 3');
  last.dispatchEvent(new MouseEvent('click', { bubbles: true, shiftKey: true }));
  await click('To a new flow');
  await type('Both');
  suggestion.resolve({ name: 'B and C' });
  await control('Suggest a name');
  await click('Save');
  await line('Both');
  await expect.poll(async () => names(await read())).toEqual(['A', 'B C', 'D']);
});

test('the password of a log-in does not stand below an address, and the AI that names a flow gets none', async () => {
  const asked: string[] = [];
  prepareSurroundings((path, init) => void (path.includes('etadata') && asked.push(String(init?.body))));
  const request = {
    header: [{ key: 'Authorization', value: 'Bearer hunter2' }],
    auth: { type: 'basic', basic: [{ key: 'password', value: 'hunter2' }] },
  };
  const name = 'app.defaults.password';
  const { place } = await open({
    values: testOf([
      flow({}, step({ name: 'A', url: `http://shop/?key={{@${name}}}`, request }), step({ name: 'B' })),
    ]),
    more: { suppliedVariables: { values: { [name]: 'hunter2' }, secretNames: [name] } },
  });
  await expect.poll(() => place.textContent).toContain('http://shop/?key=');
  expect(place.textContent).not.toContain('hunter2');
  await click('Select step 1');
  await click('To a new flow');
  await expect.poll(() => asked).toHaveLength(1);
  expect(asked[0]).toContain('http://shop/');
  expect(asked[0]).not.toContain('hunter2');
});

test('without the feature, a click between two steps adds one', async () => {
  const more = { features: [] };
  const { read } = await open({ values: testOf([flow({}, ...letters('A', 'B'))]), more });
  const between = (await line('B')).parentElement!.querySelector('button')!;
  expect(between.ariaLabel).toBe('Add step');
  await click(between);
  await expect.poll(async () => names(await read())).toEqual(['A  B']);
});

test('a failed check says what was found, and what an answer holds is text', async () => {
  const evil = '<img src=x onerror=alert(1)>';
  const assertions = [
    { assertTarget: 'JSONBody', bodyPath: 'total', assertType: 'Equals', value: evil } as const,
  ];
  const result = {
    ...answered(undefined, { total: evil.slice(1), password: 'hunter2' }),
    assertions: [
      {
        assertion: `JSON body total equals ${evil}`,
        error: { name: 'AssertionError', message: 'no', test: `JSON body total equals ${evil}` },
      },
    ],
  };
  const { place } = await open({
    values: testOf([flow({}, step({ name: 'A', assertions }))]),
    editorWindow: {
      runApiTest: async ({ document: { flows, flowInstances } }) => {
        const [item] = Object.values(flows)[0]!.api_steps!.item!;
        return { steps: new Map([[`${flowInstances[0]!.id} ${item!.id}`, result]]), variables: {} };
      },
    },
  });
  await click('Send');
  await expect.poll(() => place.textContent).toContain(`Found ${evil.slice(1)}.`);
  expect(place.textContent).toContain(`equals ${evil}`);
  expect(place.querySelector('img[onerror]')).toBeNull();
  expect(place.querySelector('pre')!.textContent).toContain('"password": "************"');
  await click('Show secret values');
  await expect.poll(() => place.querySelector('pre')!.textContent).toContain('hunter2');
  // Nobody knows how a check goes that has changed since.
  expect((await line('A')).textContent).toContain('Failed');
  const sentences = [...place.querySelectorAll<HTMLElement>('button[aria-expanded]')];
  await click(sentences.find(({ textContent }) => textContent.includes('equals'))!);
  await click('Value');
  await type('9');
  await expect.poll(async () => (await line('A')).textContent).toContain('checks have changed');
});

test('a whole run begins without what the last one has found, a single request goes on with it', async () => {
  const seen: (string | undefined)[] = [];
  await open({
    values: testOf([flow({}, ...letters('A'))]),
    editorWindow: {
      runApiTest: async ({ variableCurrentValues }) => {
        seen.push(variableCurrentValues.token);
        return { steps: new Map(), variables: { token: 'found' } };
      },
    },
  });
  for (const [at, button] of ['Run test', 'Send', 'Run test'].entries()) {
    await click(button);
    await expect.poll(() => seen.length).toBe(at + 1);
  }
  expect(seen).toEqual([undefined, 'found', undefined]);
});

test('a file that a stored test names leaves this machine only after somebody has agreed, who is asked once', async () => {
  const file = { src: '/private/id_rsa' };
  const asked: (string[] | undefined)[] = [];
  window.desktopApi.invoke = async () => ({ path: file.src, name: 'id_rsa', type: '', size: 9 });
  await open({
    values: testOf([flow({}, step({ name: 'A', request: { body: { mode: 'file', file } } }))]),
    editorWindow: {
      runApiTest: async ({ localFiles }) => {
        asked.push(localFiles);
        return { steps: new Map(), variables: {} };
      },
    },
  });
  await click('Run test');
  await expect.poll(() => document.querySelector('[role=dialog]')?.textContent).toContain(file.src);
  expect(await faults()).toEqual([]);
  await click('Don’t allow');
  await expect.poll(() => document.querySelector('[role=dialog]')).toBeNull();
  expect(asked).toEqual([]);
  await click('Send');
  await click('Allow');
  await expect.poll(() => asked.length).toBe(1);
  await click('Run test');
  await expect.poll(() => asked.length).toBe(2);
  for (const paths of asked) expect(new Set(paths)).toEqual(new Set([file.src]));
  await click('Body');
  await expect.poll(() => document.body.textContent).toContain('id_rsa');
});

test('who goes on with unsaved steps hears which files have to be chosen again', async () => {
  const upload = step({ name: 'Upload' });
  upload.request!.body = { mode: 'file', file: { src: '/private/invoices.csv' } } as never;
  const values = testOf([flow({}, upload)]);
  const unsaved = { document: values, branchName: 'master' };
  await open({ values, editorWindow: { config: { workspaceId: 'w', unsaved } } });
  await vi.waitFor(() =>
    expect(document.body.textContent).toContain('Not uploaded before vorn ended: invoices.csv'),
  );
});

test('what an imported flow sets for all its requests can be seen and changed', async () => {
  const event = [{ listen: 'prerequest' as const, script: { exec: ['before();'] } }];
  const auth = { type: 'bearer', bearer: [{ key: 'token', value: 'old', type: 'string' }] };
  const api_steps = { item: letters('A'), event, auth };
  const { read } = await open({ values: testOf([flow({ api_steps })], { api_configuration: {} }) });
  await expect.poll(() => document.body.textContent).toContain('As the flow does: Bearer token');
  await click('More actions');
  const entries = () => [...document.querySelectorAll('[role=menuitem]')];
  await click(await vi.waitUntil(() => entries().find(it => it.textContent.startsWith('Flow settings'))));
  await click('Token');
  await type('er');
  await click('Before each request');
  await expect.poll(() => document.querySelector('.ace_content')?.textContent).toContain('before();');
  expect(await faults()).toEqual([]);
  await click('Close');
  const [changed] = Object.values((await read()).flows);
  expect(prepareApiFlowForSave(changed!).api_steps).toMatchObject({
    auth: { type: 'bearer', bearer: [{ key: 'token', value: 'older' }] },
    event,
  });
});

test('an imported collection comes behind the requests that are there, or in their place if somebody wants that', async () => {
  const collection = { info: { name: 'Orders' }, item: [{ name: 'C', request: { url: '/c' } as never }] };
  const { read } = await open({
    values: testOf([flow({}, ...letters('A', 'B'))]),
    editorWindow: { importPostmanCollection: async () => structuredClone(collection) },
  });
  const importWith = async (answer: string) => {
    await click('More actions');
    await click('Import a collection');
    await click(answer);
  };
  await importWith('Cancel');
  expect(names(await read())).toEqual(['A B']);
  await importWith('Keep them');
  await line('C');
  expect(names(await read())).toEqual(['A B', 'C']);
  await click(await line('A'));
  await importWith('Replace them');
  await vi.waitFor(async () => expect(names(await read())).toEqual(['C', 'C']));
});

test('a click on a value of the answer checks it; what is hidden is not written into the test', async () => {
  const { place, read } = await open({
    values: testOf([flow({}, step({ name: 'A' }))]),
    editorWindow: {
      runApiTest: async ({ document: { flows, flowInstances } }) => {
        const [item] = Object.values(flows)[0]!.api_steps!.item!;
        const result = answered(undefined, { items: [{ id: 7 }], password: 'hunter2' });
        return { steps: new Map([[`${flowInstances[0]!.id} ${item!.id}`, result]]), variables: {} };
      },
    },
  });
  await click('Send');
  const values = () => [...place.querySelectorAll<HTMLElement>('pre b')];
  await expect.poll(() => values().length).toBe(2);
  for (const value of values()) await click(value);
  const [{ api_steps }] = Object.values((await read()).flows) as [ApiFlow];
  expect(api_steps!.item![0]!.event![0]!.vornAssertions).toMatchObject([
    { bodyPath: 'items[0].id', assertType: 'Equals', value: '7' },
    { bodyPath: 'password', assertType: 'Present', value: '' },
  ]);
});

test('a body that stays at home says so, and can be sent all the same', async () => {
  const body = { mode: 'raw', raw: '{}' } as const;
  const { place, read } = await open({ values: testOf([flow({}, step({ name: 'A', request: { body } }))]) });
  await click('Body');
  await expect.poll(() => place.textContent).toContain('GET requests are sent without their body.');
  await click('Send it all the same');
  await expect.poll(() => place.textContent).not.toContain('without their body');
  const [sent] = Object.values((await read()).flows).map(flow => prepareApiFlowForSave(flow));
  expect(sent!.api_steps).toMatchObject({
    item: [{ protocolProfileBehavior: { disableBodyPruning: true } }],
  });
});

test('a request without an answer says why', async () => {
  const { place } = await open({
    editorWindow: { runApiTest: async () => Promise.reject(new Error('The runner did not start')) },
  });
  await click('URL');
  await press('Enter');
  await expect.poll(() => place.querySelector('[role=alert]')?.textContent).toBe('The runner did not start');
});

test('a save that fails is tried again, what was typed meanwhile stays, and closing asks', async () => {
  const written: string[] = [];
  let isBroken = true;
  let goOn = () => {};
  prepareSurroundings((path, init) => {
    if (!init || init.method === 'GET' || !/flows|journey/.test(path)) return {};
    written.push(`${init.method} ${path}`);
    if (path.includes('journey') && isBroken) return Response.json({ message: 'busy' }, { status: 400 });
    const record = JSON.parse(String(init.body));
    const saved = {
      ...record,
      id: record.id ?? `new ${written.length}`,
      invariant_id: record.invariant_id ?? 'i',
    };
    return path.includes('journey')
      ? new Promise(done => {
          goOn = () => done(saved);
        })
      : saved;
  });
  const closed = vi.fn(async () => {});
  let ask = () => {};
  const { place, read } = await open({
    values: testOf([flow({ invariant_id: 'f' }, ...letters('A'))]),
    editorWindow: {
      handleClose: closed,
      onCloseRequested: listener => {
        ask = listener;
      },
    },
  });
  await click('Name of the request');
  await type('1');
  await click('Save');
  await expect.poll(() => document.body.textContent).toContain('Unable to save test! (busy)');
  isBroken = false;
  await click('Save');
  await expect
    .poll(() => written)
    .toEqual(['PATCH /flows/f', 'PATCH /test/journey/t', 'PATCH /flows/f', 'PATCH /test/journey/t']);
  await click('Name of the request');
  await type('2');
  goOn();
  await expect.poll(() => place.textContent).toContain('Changes not saved yet');
  expect(names(await read())).toEqual(['A12']);

  ask();
  await click('Discard');
  expect(closed).toHaveBeenCalledWith();
});

test('who saves again before the first save is over makes no second test', async () => {
  const written: string[] = [];
  const answers: (() => void)[] = [];
  prepareSurroundings((path, init) => {
    if (!init || init.method === 'GET' || !/flows|journey/.test(path)) return {};
    written.push(`${init.method} ${path}`);
    const saved = { ...JSON.parse(String(init.body)), id: 'new', invariant_id: 'i' };
    return new Promise(done => answers.push(() => done(saved)));
  });
  const values = testOf([flow({}, ...letters('A'))]);
  delete values.test.invariant_id;
  const { place } = await open({ values });
  await control('Save');
  for (let times = 0; times < 3; times++) await press('Control+s');
  const isSaved = () => {
    for (const answer of answers.splice(0)) answer();
    return place.textContent.includes('Saved');
  };
  await expect.poll(isSaved).toBe(true);
  await press('Control+s');
  expect(written).toEqual(['POST /flows', 'POST /test/journeys']);
});

test('a save that ends after another branch was opened leaves its version alone', async () => {
  const answers: (() => void)[] = [];
  prepareSurroundings((path, init) => {
    if (path.startsWith('/branch')) return { branches: [{ name: 'next' }] };
    if (!init || init.method === 'GET' || !/flows|journey/.test(path)) return {};
    return new Promise(done => answers.push(() => done(JSON.parse(String(init.body)))));
  });
  const next = testOf([flow({}, ...letters('B'))]);
  next.test.name = 'Of the next branch';
  const { place } = await open({ more: { loadFromBranch: async () => next } });
  await click('Name of the request');
  await type('!');
  await press('Control+s');
  await expect.poll(() => answers.length).toBeGreaterThan(0);
  await click('Branch: master');
  await click('next');
  await click('Discard changes');
  await line('B');
  const isOver = () => {
    for (const answer of answers.splice(0)) answer();
    return !place.textContent.includes('Saving');
  };
  await expect.poll(isOver).toBe(true);
  expect(place.textContent).toContain('Of the next branch');
  await expect.poll(() => place.textContent).not.toContain('not saved yet');
});

test('a branch that the service refuses stays in its dialog; one that it makes goes on with what is edited', async () => {
  let isFull = true;
  prepareSurroundings((path, init) => {
    if (!path.startsWith('/branch') || init?.method !== 'POST') return {};
    return isFull ? Response.json({ message: 'There are too many branches' }, { status: 400 }) : {};
  });
  const { place } = await open();
  await click('Name of the request');
  await type('!');
  await click('Branch: master');
  await click('New branch');
  await click('Name');
  await type('next');
  await press('Enter');
  await expect.poll(() => document.body.textContent).toContain('There are too many branches');
  isFull = false;
  await press('Enter');
  await control('Branch: next');
  expect(place.textContent).toContain('Get a key!');
});

test('opening another branch shows, and asks about what was typed meanwhile', async () => {
  prepareSurroundings(path => (path.startsWith('/branch') ? { branches: [{ name: 'next' }] } : {}));
  const opened = Promise.withResolvers<ApiTestFormValues>();
  const { place } = await open({ more: { loadFromBranch: () => opened.promise } });
  await click('Branch: master');
  await click('next');
  expect((await control('Branch: next')).ariaBusy).toBe('true');
  await click('Name of the request');
  await type('!');
  opened.resolve(testOf([flow({}, ...letters('B'))]));
  await click('Discard changes');
  await line('B');
  expect(place.querySelector('[aria-busy]')).toBeNull();
});

test('the parameters of a shared flow have values of their own at each position', async () => {
  const { place, read } = await open();
  await click('URL');
  await press('End');
  await type('/{{@flow.user}}');
  await press('Escape');
  await click('Flow parameters');
  await click('Expand');
  await expect.poll(() => document.getAnimations()).toEqual([]);
  await click('Default');
  await control('Default.editor');
  await press('End');
  await type('a');
  await press('Tab');
  await expect.poll(() => place.textContent).toContain('http://shop.localhost/api/keys/anna');
  await click('Value here');
  await control('Value here.editor');
  await type('bob');
  await press('Tab');
  await expect
    .poll(async () => (await read()).flowInstances[0]!.flowConfiguration?.parameters)
    .toEqual({ user: 'bob' });
  await click(await line('Create an invoice'));
  await control('Initial value');
  expect(document.body.textContent).not.toContain('Flow parameters');
});

test('the AI makes the first steps; where it does not, the user does', async () => {
  const generate = vi.fn<(intent: string) => Promise<{ steps: any[] }>>(async () => ({ steps: [] }));
  const more = { generation: { intent: 'Pay an invoice', generate } };
  const { read } = await open({ values: testOf([flow({})]), more });
  await control('Add step');
  generate.mockResolvedValue({
    steps: [
      {
        name: 'Pay',
        request: {
          url: 'http://a.test/pay',
          method: 'POST',
          auth: { type: 'bearer', bearer: { token: 't' } },
        },
      },
    ],
  });
  await click('Generate again');
  await click('Use these steps');
  await line('Pay');
  expect(names(await read())).toEqual(['Pay']);
  expect(await control('Token')).toHaveProperty('value', 't');
  expect(generate).toHaveBeenLastCalledWith('Pay an invoice');
});
