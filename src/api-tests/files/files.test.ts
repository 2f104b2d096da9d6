import { expect, test } from 'vitest';
import { flattenFolders } from '../document/flatten-folders.ts';
import { variableValuesAt } from '../document/form-values.ts';
import { normalizeCollectionForEditor, prepareFlowForEditing } from '../document/prepare.ts';
import type { ApiFlow, ApiTest, ApiTestFormValues, PostmanItem, RequestFile } from '../document/types.ts';
import { parseUrl } from '../document/url.ts';
import { exportedCollection } from './export-collection.ts';
import {
  allFileBodiesUploaded,
  applyUploadedFilesToFlows,
  flowsInUse,
  pruneFlowFileReferences,
  pruneStagedFiles,
  uploadedFilesOf,
} from './file-references.ts';
import { importCollectionIntoFlow } from './import-collection.ts';
import { pathIn } from './paths.ts';
import { readCollection } from './read-collection.ts';
import { type StagedFile, StagedFileState } from './staged-file.ts';
import { currentUpload, retryFailedUploads, startUploadQueue } from './upload-queue.ts';

const staged = (path: string, more = {}): StagedFile => ({
  name: path.split('/').at(-1)!,
  path,
  content_type: 'text/csv',
  file_size: 3,
  ...more,
});
const fileStep = (file: RequestFile): PostmanItem => ({ id: 'f', request: { body: { mode: 'file', file } } });
const formStep = (...files: RequestFile[]): PostmanItem => ({
  id: 'd',
  request: { body: { mode: 'formdata', formdata: files.map(file => ({ key: 'k', type: 'file', ...file })) } },
});
const flow = (...item: PostmanItem[]): ApiFlow => ({ id: 'a', api_steps: { item } });

test('an uploaded file takes the place of the local one, and its reference goes with the last step', () => {
  const used = flow(fileStep({ src: '/in/a.csv' }), formStep({ src: '/in/a.csv' }, { src: '/in/b.csv' }));
  applyUploadedFilesToFlows({ used }, [staged('/in/a.csv', { id: 'up' }), staged('/in/b.csv')]);
  expect(used.api_steps!.item![0]!.request!.body!.file).toEqual({
    src: 'a.csv',
    vornFile: { id: 'up', name: 'a.csv', type: 'text/csv' },
  });
  expect(used.file_references).toEqual([{ id: 'up', name: 'a.csv', size: 3, type: 'text/csv' }]);
  expect(uploadedFilesOf(used)).toEqual([{ id: 'up', stepNumbers: [1, 2] }]);
  expect(allFileBodiesUploaded({ used })).toBe(false);
  expect(allFileBodiesUploaded({ one: flow(used.api_steps!.item![0]!) })).toBe(true);
  expect(allFileBodiesUploaded({ none: flow({ request: { body: { mode: 'file' } } }) })).toBe(false);

  const left: StagedFile[][] = [];
  pruneStagedFiles({ used }, [staged('/in/a.csv'), staged('/in/b.csv')], files => left.push(files));
  pruneStagedFiles({ used }, [staged('/in/b.csv')], files => left.push(files));
  expect(left).toEqual([[staged('/in/b.csv')]]);
  used.api_steps!.item = [];
  pruneFlowFileReferences(used);
  expect(used.file_references).toEqual([]);
});

const values = (flows: Record<string, ApiFlow>): ApiTestFormValues => ({
  test: { flows: ['R'] },
  flows,
  flowInstances: [],
});

test('an import names the files that are missing by their step, and takes no id that is there already', async () => {
  const shared: ApiFlow = {
    id: 'x',
    invariant_id: 'R',
    reusable: true,
    api_steps: { variable: [{ key: 'old' }] },
  };
  const imported = await importCollectionIntoFlow({
    collection: { variable: [], item: [fileStep({ src: 'gone.csv' }), formStep({ src: '/in/here.csv' })] },
    flowId: 'R',
    values: values({ R: shared, a: flow({ id: 'd' }) }),
    stagedFiles: [],
    maySend: async () => true,
    getFileMetadata: async path => {
      if (!path.startsWith('/in/')) throw new Error('no such file');
      return staged(path);
    },
  });
  const refused = await importCollectionIntoFlow({
    collection: { item: [fileStep({ src: '/in/here.csv' })] },
    flowId: 'R',
    values: values({ R: shared }),
    stagedFiles: [],
    maySend: async () => false,
    getFileMetadata: async path => staged(path),
  });
  expect(refused).toMatchObject({ stagedFiles: [], missingFiles: { files: [] } });
  expect(imported.missingFiles).toEqual({ flowId: 'R', files: [{ stepNumber: 1, fileName: 'gone.csv' }] });
  expect(imported.stagedFiles).toEqual([staged('/in/here.csv')]);
  expect(imported.collection.variable).toEqual([{ key: 'old' }]);
  expect(imported.collection.item!.map(({ id }) => id === 'd')).toEqual([false, false]);
  expect(Object.keys(flowsInUse(values({ R: shared, a: flow() })))).toEqual(['R']);
  const withFolder = { item: [{ name: 'Users', item: [] }] };
  await expect(
    importCollectionIntoFlow({
      collection: withFolder,
      flowId: 'R',
      values: values({}),
      stagedFiles: [],
      getFileMetadata: async path => staged(path),
      maySend: async () => true,
    }),
  ).rejects.toThrow('Users');
});

test('the variables of an imported collection are the test’s, but for those that another flow has otherwise', async () => {
  const inputs = [{ name: 'host', default_value: 'a.example' }];
  const open = {
    test: { flows: ['a', 'b'], variables: { inputs } },
    flows: { a: flow(), b: { id: 'b' } },
    flowInstances: ['a', 'b'].map(flowReferenceId => ({ id: flowReferenceId, flowReferenceId })),
  };
  const variable = [{ key: 'host', value: 'b.example' }, { key: 'size', value: 5 }, { key: 'none' }];
  const importInto = (flowId: string) =>
    importCollectionIntoFlow({
      collection: { variable, item: [] },
      flowId,
      values: open,
      stagedFiles: [],
      getFileMetadata: async path => staged(path),
      maySend: async () => true,
    });
  const first = await importInto('a');
  expect(first.collection.variable).toBeUndefined();
  expect(variableValuesAt({ ...open, test: first.test }, {})).toEqual({
    size: '5',
    none: '',
    host: 'b.example',
  });
  const second = await importInto('b');
  expect(second.collection.variable).toEqual([variable[0]]);
  const after = { ...open, test: second.test, flows: { ...open.flows, b: { api_steps: second.collection } } };
  const hosts = [0, 1].map(position => variableValuesAt(after, {}, position).host);
  expect(hosts).toEqual(['a.example', 'b.example']);
  const shared = { ...after, flows: { ...after.flows, b: { ...after.flows.b, reusable: true } } };
  expect(variableValuesAt(shared, {}, 1).host).toBe('a.example');
});

test.each([
  ['/data', 'a/../b.csv', '/data/b.csv'],
  ['/data', '/b.csv', '/b.csv'],
  ['C:\\data\\', 'sub/b.csv', 'C:\\data\\sub\\b.csv'],
  ['\\\\host\\share', '..\\b.csv', '\\\\host\\b.csv'],
  ['/data', 'D:\\b.csv', 'D:\\b.csv'],
  [undefined, 'b.csv', 'b.csv'],
])('in %s the file %s is %s', (directory, path, found) => {
  expect(pathIn(directory, path)).toBe(found);
});

test('files are uploaded one after the other, by name; a failed one waits for another try', () => {
  let queue = startUploadQueue(['b', 'A', 'c'].map(name => staged(name)));
  expect(queue.map(({ name }) => name)).toEqual(['A', 'b', 'c']);
  queue = queue.with(0, { ...queue[0]!, state: StagedFileState.failed, errorMessage: 'no' });
  queue = queue.with(2, { ...queue[2]!, state: StagedFileState.uploading });
  expect(currentUpload(queue)?.name).toBe('c');
  queue = queue.with(2, { ...queue[2]!, state: StagedFileState.uploaded });
  expect(currentUpload(queue)?.name).toBe('b');
  expect(retryFailedUploads(queue)[0]).toEqual({ ...staged('A'), state: StagedFileState.waiting });
});

test('an exported flow brings what its requests get from the test, and comes back as it was', () => {
  const snippet = { id: 's', reusable: true as const, invariantId: 's' };
  const event = [{ listen: 'test' as const, script: { exec: ['own();'] }, vornSnippets: [snippet] }];
  const auth = { type: 'bearer', bearer: { token: 't' } };
  const tested: ApiTest = {
    name: 'Orders',
    variables: { inputs: [{ name: 'host', default_value: 'a.example' }, { name: 'own' }] },
    form_api_configuration: {
      authentication: auth,
      pre_request_snippets: { listen: 'prerequest', script: { exec: ['before();'] } },
      post_request_snippets: { listen: 'test' },
    },
  };
  const used = prepareFlowForEditing(flow({ id: 'i', request: { url: parseUrl('{{host}}/a') }, event }));
  used.api_steps!.variable = [{ key: 'own', value: '1' }];
  const exported = exportedCollection(used, tested, () => ({ body: btoa('shared();') }));
  expect(exported).toMatchObject({
    info: { name: 'Orders' },
    auth: { type: 'bearer', bearer: [{ key: 'token', value: 't' }] },
    event: [{ listen: 'prerequest', script: { exec: ['before();'] } }],
    variable: [
      { key: 'own', value: '1' },
      { key: 'host', value: 'a.example' },
    ],
  });
  const lines = exported.item![0]!.event![0]!.script!.exec!.filter(line => line && !line.startsWith('//'));
  expect(lines).toEqual(['shared();', 'own();']);
  const again = normalizeCollectionForEditor(readCollection(JSON.stringify({ collection: exported })));
  expect(again.item).toEqual(used.api_steps!.item);
  expect(() => readCollection('{"requests": []}')).toThrow('format 1');
  expect(() => readCollection('no JSON')).toThrow('not a Postman collection');
  // Nobody is told that an import is completed which has brought nothing.
  expect(() => readCollection('{"item": [{"name": "Later", "item": []}]}')).toThrow('no request');
});

test('requests leave their folders with what these gave them, and an export puts them back', () => {
  const script = (exec: string) => [{ listen: 'test' as const, script: { exec: [exec] } }];
  const inner = {
    name: 'Inner',
    item: [{ name: 'a', request: {}, event: script('a();') }],
    event: script('inner();'),
  };
  const auth = { type: 'noauth' };
  const outer = {
    name: 'Outer',
    auth,
    protocolProfileBehavior: { followRedirects: false },
    item: [inner, { name: 'b' }],
  };
  const { item } = flattenFolders({ item: [{ name: 'first' }, outer] });
  const exported = exportedCollection(prepareFlowForEditing(flow(...structuredClone(item!))));
  const outline = (items: PostmanItem[]): unknown[] =>
    items.map(({ name, item: inner }) => (inner ? { [name!]: outline(inner as PostmanItem[]) } : name));
  expect(outline(exported.item!)).toEqual(['first', { Outer: [{ Inner: ['a'] }, 'b'] }]);
  expect(exported.item![1]).toMatchObject({ auth });
  expect(JSON.stringify(exported).split('noauth')).toHaveLength(2);
  const given = (exported.item![1]!.item as PostmanItem[])[0]!;
  expect(given.event).toMatchObject(script('inner();'));
  expect((given.item as PostmanItem[])[0]!.event).toMatchObject(script('a();'));
  expect(item!.map(({ name }) => name)).toEqual(['first', 'a', 'b']);
  expect(item![1]).toMatchObject({
    request: { auth },
    protocolProfileBehavior: { followRedirects: false },
    event: [
      {
        script: { exec: ['a();'] },
        vornSnippets: [{ name: 'Inner', runsAlone: true, body: btoa('inner();') }],
      },
    ],
  });
  const stored = prepareFlowForEditing(flow({ name: 'first' }, structuredClone(outer)));
  expect(stored.api_steps!.item!.map(({ name }) => name)).toEqual(['first', 'a', 'b']);
});
