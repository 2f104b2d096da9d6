import { expect, test } from 'vitest';
import { FAKE_DATA_EXPRESSION_REGEXP_CREATE, RANDOM_FORMAT_REGEXP_CREATE } from './for-hosts.ts';
import { formatSymbol, isVornSymbolObject, VornSymbol } from './symbol.ts';
import { containsVornTemplatePattern } from './template-patterns.ts';
import {
  findVariables,
  getVariableNameFromLoneVariablePattern,
  isValidUserVariableName,
  isValidVariableName,
  replaceVariables,
} from './variable-references.ts';

test.each([
  [isValidVariableName, ['total', 'user.total', 'order.items[0]', "rows[2]['id']"]],
  [isValidUserVariableName, ['total', 'User', '_1', 'constructor']],
  [containsVornTemplatePattern, ['{{}}', 'a {{@b}}', 'a {{@b}}']],
])('%o accepts', (check, texts) => expect(texts.filter(text => !check(text))).toEqual([]));

test.each([
  [
    isValidVariableName,
    ['2total', 'a..b', 'a.[0]', 'a[b]', 'a[-1]', "a['b c']", 'a. b', '', undefined, 'a\n'],
  ],
  [isValidUserVariableName, ['user', 'api', 'a.b', '', null]],
  [containsVornTemplatePattern, ['{{a{b}}', '{a}', '']],
])('%o refuses', (check, texts) => expect(texts.filter(text => check(text))).toEqual([]));

test('references count only inside double braces', () => {
  expect(findVariables('{{@a}} @x {{ @b + @c.d[0] }}{{@a}} {{a@b.c}}')).toEqual([
    'a',
    'b',
    'c.d[0]',
    'a',
    'b.c',
  ]);
  expect(replaceVariables('{{@a}} @a {{@b + @a.c}}', (_, name) => `$&${name}`)).toBe(
    '{{$&a}} @a {{$&b + $&a.c}}',
  );
  // An address that is put together holds no variable called "example".
  const address = `{{@a["b"] + '@example.com' + "\\"@c"}}`;
  expect(findVariables(address)).toEqual(['a["b"]']);
  expect(replaceVariables(address, () => 'x')).toBe(address.replace('@a["b"]', 'x'));
  expect(replaceVariables(null, () => '')).toBeNull();
  expect(getVariableNameFromLoneVariablePattern('{{@a.b[0]}}')).toBe('a.b[0]');
  expect(getVariableNameFromLoneVariablePattern('{{@a}} ')).toBeUndefined();
});

test('a symbol is read greedily within its line', () => {
  expect(VornSymbol.fromString('x {{@a[0].b}} y')).toEqual({ name: 'a[0].b', tokens: ['a[0]', 'b'] });
  expect(VornSymbol.fromString('{{@a}} and {{@b}}').name).toBe('a}} and {{@b');
  expect(String(VornSymbol.fromString('{{@}}'))).toBe('{{@}}');
  expect(isVornSymbolObject(VornSymbol.fromString('{{@}}'))).toBe(false);
  expect(formatSymbol('total')).toBe('{{@total}}');
  for (const text of ['total', '{{@a\n}}']) {
    expect(() => VornSymbol.fromString(text)).toThrow(`Invalid VornSymbol format: ${text}`);
  }
});

test('the longer alphabet name is found, and fake data needs a module and a method', () => {
  expect(RANDOM_FORMAT_REGEXP_CREATE().exec('{{alphaLower:5}}')?.groups).toMatchObject({
    alphabet: 'alphaLower',
    length: '5',
  });
  const isFake = (text: string) => FAKE_DATA_EXPRESSION_REGEXP_CREATE().test(text);
  expect(['{{fake.a.b}}', '{{fake.a.b(3)}}'].every(isFake)).toBe(true);
  expect(['{{fake.a.b()}}', '{{fake.a}}', '{{fakeXa.b}}'].some(isFake)).toBe(false);
});
