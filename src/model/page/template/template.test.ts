/*
 * Checks what template expressions in a text turn into: values, formulas, random and fake data,
 * and the text itself where nothing can be worked out. The earlier tests share one set of
 * variables and a lenient preview that leaves failed expressions as written, so an unchanged text
 * means that it had no value. Later tests build their own sessions, to compare that preview with
 * the stricter ways that hide secrets or report failures.
 */
import { expect, test } from 'vitest';
import { findVariables } from '../text/variable-references.ts';
import { withIdSource } from '../uuid.ts';
import { namespace } from '../variables/namespace-map.ts';
import { EMPTY_VARIABLE_VALUE_PLACEHOLDER } from './evaluate.ts';
import { loadFakeData, setFakeDataSource } from './fake-data.ts';
import { literalText } from './literal.ts';
import {
  failComparison,
  generatePatternPreview,
  generateVisiblePreview,
  mentionsConcealed,
  resolveTemplateString,
  safelyGeneratePatternPreview,
} from './preview.ts';

/**
 * The values differ in kind on purpose: a number, digits with a leading zero, a decimal written as
 * text, and a record with a list. Formulas treat '2.50' as a number but '007' as text.
 */
const variables = namespace({
  user: {
    total: { name: 'user.total', humanizedName: 'total', value: 5 },
    code: { name: 'user.code', humanizedName: 'code', value: '007' },
    price: { name: 'user.price', humanizedName: 'price', value: '2.50' },
    order: { name: 'user.order', humanizedName: 'order', value: { items: [{ id: 'a' }] } },
  },
  web: { defaults: { url: { name: 'web.defaults.url', humanizedName: 'app.url', value: 'http://x' } } },
});
const preview = (text: string) => generatePatternPreview(text, variables);

// Sums must come out as people write them: 2.50 - 2.2 is 0.3, where plain floating point gives
// 0.2999999999999998. With + it depends on the operands: '2.50' + 5 is 7.5, but '007' + 1 is
// '0071'. A formula without a variable, like {{1 + 2}}, is left alone.
test.each([
  ['no template', 'no template'],
  ['{{@total}} and {{@order.items[0].id}}', '5 and a'],
  ['{{@order}}', '{"items":[{"id":"a"}]}'],
  ['{{@app.url}}/a {{@web.defaults.url}}/b', 'http://x/a http://x/b'],
  ['{{ @total + 1 }} {{@price * (2 + @total)}} {{-@total === 5}}', '6 17.5 false'],
  // What a page gives is always text.
  ['{{@price + @total}} {{@price + 10.1}} {{@price - 2.2}}', '7.5 12.6 0.3'],
  ['{{19.99 * 100 * @total / 5}} {{@price * 1.1}} {{@price / 0.1}} {{@price % 0.7}}', '1999 2.75 25 0.4'],
  ['{{@price / 7 * 7}} {{10 / 3 * 3 - @total}} {{@price / 0.1 === 25}}', '2.5 5 true'],
  ['{{"0" + @total}} {{@price + " €"}} {{@code + 1}}', '05 2.50 € 0071'],
  [
    'Dear {{first_name}}, {{#if x}} {{1 + 2}} {{"@total"}}',
    'Dear {{first_name}}, {{#if x}} {{1 + 2}} {{"@total"}}',
  ],
  ['{{@total > 4 ? "many: @total" : \'few\'}} {{!@total || @order.items}}', 'many: @total [{"id":"a"}]'],
])('%s gives %s', (text, expected) => expect(preview(text)).toBe(expected));

test.each([
  'Dear {{first_name}}, {a: {b: 1}}',
  '{{@app.url}}',
  '{{{@total}}} {{ @total + 1 }} {{date}} {{',
  'a{{"{{"}}b {{alpha:3}}',
])('a page’s text %s stays text', said => {
  const written = literalText(said);
  // Working out the written form must lead back to the very text the page gave, including
  // half-open braces.
  expect(preview(written)).toBe(said);
  // The same must hold when the text is the value of a variable, and no reference may be found in
  // it.
  expect([resolveTemplateString(written, variables), findVariables(written)]).toEqual([said, []]);
  // Texts without a meaning stand in steps as they are.
  expect(written === said).toBe(preview(said) === said);
});

// The values are random, so their form is checked. The twelve characters before the Z are a time
// with milliseconds, like 14:05:09.123.
test('random texts and dates have their form', () => {
  expect(preview('{{alphaLower:5}}{{digit:3}}')).toMatch(/^[a-z]{5}\d{3}$/);
  expect(preview('{{"id-" + alphaUpper:2 + digit:1}}')).toMatch(/^id-[A-Z]{2}\d$/);
  expect(preview('{{date}}')).toMatch(/^\d{4}-\d\d-\d\d$/);
  expect(preview('{{date:iso}}')).toMatch(/^\d{4}-\d\d-\d\dT[\d:.]{12}Z$/);
});

// Inherited members such as constructor or a list's map are no values, and calls, functions and
// assignments are not run. The huge length and the huge power must be refused before they are
// worked out, or the test would hang.
test.each([
  '{{}}',
  '{{$0}}',
  '{{total}}',
  '{{@unknown}}',
  '{{@constructor}}',
  '{{process.exit()}}',
  '{{@order.items.map}}',
  '{{(() => 1)()}}',
  '{{@total; 1}}',
  '{{@total @total}}',
  '{{`x`}}',
  '{{/x/}}',
  '{{@total = 1}}',
  '{{digit:999999999}}',
  '{{@total * 9n ** 99999999n}}',
])('%s has no value and stays', text => expect(preview(text)).toBe(text));

test('callers decide what a failure gives', () => {
  const text = '{{@total}} {{@unknown}}';
  expect(safelyGeneratePatternPreview(text, variables)).toBe('5 {{@unknown}}');
  // One failure makes the callback's result the whole result, so the 5 that was already found is
  // dropped. The quiet flag is handed on unchanged.
  expect(
    safelyGeneratePatternPreview(text, variables, (error, quiet) => `${error.message} ${quiet}`, true),
  ).toBe('Cannot resolve variable "unknown" true');
  expect(() => safelyGeneratePatternPreview(text, variables, failComparison)).toThrow(
    /^Cannot resolve variable/,
  );
  // Mail templates are typed into pages as they are.
  const template = 'Dear {{first_name}},';
  // The braces here are no expression, so nothing fails, even with the strict callback.
  expect(safelyGeneratePatternPreview(template, variables, failComparison)).toBe(template);
  expect(safelyGeneratePatternPreview(undefined, variables)).toBeUndefined();
  // A reference that is the whole text keeps the record; with anything beside it, as in the next
  // check, the result is text and the unknown part stays.
  expect(resolveTemplateString('{{@order}}', variables)).toEqual({ items: [{ id: 'a' }] });
  expect(resolveTemplateString('{{@unknown}} {{@total}}', variables)).toBe('{{@unknown}} 5');
});

test('what nobody may see stays hidden where a text is only shown', () => {
  const name = 'web.defaults.credentials.password';
  const session = {
    'user.total': { value: 5 },
    [name]: { name, humanizedName: 'app.password', value: 'hush', maskDisplay: true },
  };
  // The password is mentioned by its short name, and by its full name inside a formula.
  const text = `{{@total}} {{@app.password}} {{@${name} + "!"}}`;
  expect(generatePatternPreview(text, session)).toBe('5 hush hush!');
  // The stars take the value's place before the formula is worked out, so the '!' is still
  // appended to them.
  expect(generateVisiblePreview(text, session)).toBe('5 ************ ************!');
  const texts = [text, '{{@app.password}}', '{{@total}} {{alnum:4}}'];
  expect(texts.map(each => mentionsConcealed(each, session))).toEqual([true, true, false]);
});

test('a value that is still to come is shown as such, and nobody acts on it', () => {
  const value = EMPTY_VARIABLE_VALUE_PLACEHOLDER;
  // Both hold the placeholder, but coupon has an empty unresolved value, which marks it as
  // declared without a default; code has none and is still to come.
  const session = { 'user.code': { value }, 'user.coupon': { value, unresolvedValue: '' } };
  const act = (text: string) => safelyGeneratePatternPreview(text, session, failComparison);
  expect(generatePatternPreview('{{@code}}', session)).toBe(value);
  expect(() => act('{{@code}}')).toThrow('Cannot resolve variable "code", which has no value yet');
  // Builds a variable the way a session does: the value comes from the lenient preview and may
  // therefore contain failed expressions, while the unresolved text is kept beside it.
  const madeOf = (unresolvedValue: string) => {
    const value = generatePatternPreview(unresolvedValue, session);
    return { 'flow.to': { name: 'flow.to', value, unresolvedValue } };
  };
  const type = (given: string) => safelyGeneratePatternPreview('{{@flow.to}}', madeOf(given), failComparison);
  expect(() => type('Dear {{@gone}}')).toThrow('Cannot resolve variable "gone", which is part of "flow.to"');
  expect(() => type('Dear {{@code}}')).toThrow('Cannot resolve variable "flow.to", which has no value yet');
  // Neither part fails: {{name}} is no expression, and the empty coupon adds nothing.
  expect(type('Dear {{name}}{{@coupon}}')).toBe('Dear {{name}}');
  // Whoever writes a formula may never have seen a parser.
  expect(() => act('{{2 * alpha:3 + }}')).toThrow('Cannot work out "{{2 * alpha:3 + }}"');
  // Declared without a default, which is a value too.
  expect(act('<{{@coupon}}>')).toBe('<>');
});

test('fake data comes from the modules of the generator only', async () => {
  // The source is shared by the whole module, and loading does nothing while one is set, so it is
  // cleared first.
  setFakeDataSource(undefined);
  expect(preview('{{fake.person.firstName}}')).toBe('{{fake.person.firstName}}');
  await loadFakeData();
  const draw = () => preview('{{fake.person.firstName}} {{fake.string.alpha(4)}} {{alnum:8}}');
  expect(draw()).toMatch(/^[\w' -]+ [A-Za-z]{4} \w{8}$/);
  // The generator is seeded from the next identifier, so the same source of identifiers must give
  // the same values again.
  expect(withIdSource('seed', draw)).toBe(withIdSource('seed', draw));
  // Unknown modules, inherited members, the closed helpers module and an excessive length all
  // fail, and the text stays as written.
  for (const text of [
    '{{fake.no.such}}',
    '{{fake.person.constructor}}',
    '{{fake.helpers.fake(3)}}',
    '{{fake.a.b()}}',
    '{{fake.string.alpha(400000000)}}',
  ]) {
    expect(preview(text)).toBe(text);
  }
});
