import { expect, test } from 'vitest';
import { b64DecodeUnicode } from '../../model/page/text/base64.ts';
import { buildSaveButtonOptions, buildSaveSnippetInfo, SaveOption } from './save-snippet.ts';
import { buildFunctionSignatureLineFromParameters, getUpdatedParameterizedSnippet } from './script-text.ts';

const { OneTime, NewReusable, ExistingReusable } = SaveOption;
const saved = { id: '1', invariant_id: '2', version: 3, reusable: true };

test.each([
  ['from scratch', undefined, [undefined, NewReusable]],
  ['of the workspace', saved, [undefined, NewReusable, OneTime]],
  ['of a step', { reusable: false }, [undefined, NewReusable]],
])('the ways to save a snippet %s', (_, snippet, keys) => {
  const chosen: SaveOption[] = [];
  const options = buildSaveButtonOptions(
    snippet,
    option => chosen.push(option),
    'snippet',
    key => key,
  );
  expect(options.map(({ key }) => key)).toEqual(keys);
  options[0]!.onClick();
  expect(chosen).toEqual([snippet === saved ? ExistingReusable : OneTime]);
});

test('only an existing snippet keeps its identifiers, and its parameters keep theirs', () => {
  const values = {
    name: 'Total',
    description: '',
    script: "return '合計'",
    parameters: [{ name: 'tax', default_value: '19', currentValue: '7' }, { name: 'new' }],
  };
  const save = (option: SaveOption) =>
    buildSaveSnippetInfo(saved, values, option, [{ id: 'p1', name: 'tax' }], 'javascript');

  const { snippet, parameterOverrides } = save(ExistingReusable);
  expect(snippet).toMatchObject({ ...saved, name: 'Total', snippet_type: 'javascript' });
  expect(b64DecodeUnicode(snippet.body!)).toBe(values.script);
  expect(snippet.parameters).toMatchObject([{ id: 'p1', name: 'tax', default_value: '19' }, { name: 'new' }]);
  expect(parameterOverrides).toEqual([{ name: 'tax', value: '7' }]);
  for (const [option, reusable] of [
    [NewReusable, true],
    [OneTime, false],
  ] as const) {
    const copy = save(option).snippet;
    expect(copy).toMatchObject({ reusable });
    expect(Object.keys(copy)).not.toContain('id');
    expect(Object.keys(copy)).not.toContain('invariant_id');
  }
});

test('the first line of a script follows its parameters', () => {
  const parameters = [{ name: 'b', default_value: 'it\'s \\ "so"\n' }, { name: '' }, { name: 'a' }];
  const line = buildFunctionSignatureLineFromParameters(parameters);
  expect(line).toBe(`function vornSnippet(inputs, a = undefined, b = 'it\\'s \\\\ "so"\\n') {`);

  const once = getUpdatedParameterizedSnippet(
    '// x\nasync function vornSnippet(inputs, old = 1) {\n}\n',
    parameters,
  );
  expect(once).toBe(`// x\nasync ${line}\n}\n`);
  expect(getUpdatedParameterizedSnippet(once, parameters)).toBe(once);
  expect(getUpdatedParameterizedSnippet('return 1', parameters)).toBe('return 1');
});
