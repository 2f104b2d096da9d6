import { expect, test } from 'vitest';
import { getHighestScoreAncestorSelector } from '../../mobile/main/source/ancestors.ts';
import { describeElement } from '../../mobile/main/source/identify-element.ts';
import { inEnglish } from '../../model/page/index.ts';
import { phraseOfFind } from './device-run.ts';
import { attributesOf } from './element-selector.ts';
import { findInSource } from './find-element.ts';
import { parsePageSource } from './page-source.ts';

const field = (text: string, more = '') =>
  `<a.EditText text="${text}" hint="Email" resource-id="app:id/email" ${more} bounds="[0,0][90,10]"/>`;
const bareField = (text: string, at: number) =>
  `<a.EditText class="a.EditText" text="${text}" bounds="[0,${at}][90,${at + 9}]"/>`;
const row = (name: string, amount: string, at: number) => `<a.Row bounds="[0,${at}][90,${at + 9}]">
  <a.TextView text="${name}" resource-id="app:id/name" bounds="[0,${at}][40,${at + 9}]"/>
  <a.TextView text="${amount}" resource-id="app:id/amount" bounds="[50,${at}][90,${at + 9}]"/></a.Row>`;
const screen = (...content: string[]) =>
  parsePageSource(`<hierarchy><a.List>${content.join('')}</a.List></hierarchy>`);

/** Records the element with the text on the first screen, and gives the text of what is found on the second. */
function find(text: string, before: ReturnType<typeof screen>, after: ReturnType<typeof screen>, which = 0) {
  const recorded = Object.values(before).filter(element => element.text === text)[which]!;
  const finding = findInSource(describeElement(recorded, before, 'android'), after, 'android');
  return 'element' in finding
    ? [finding.element.text, finding.element.y, ...(finding.hasChanged ? ['changed'] : [])]
    : Object.keys(finding)[0];
}

const button = (text: string, id: string) =>
  `<a.Button text="${text}" resource-id="app:id/${id}" bounds="[0,50][9,60]"/>`;

test.each([
  [
    'a field that somebody has typed into',
    'Email',
    [field('Email')],
    [field('ada@example.test')],
    ['ada@example.test', 0],
  ],
  [
    'a field in which another text was typed this time, by its place',
    'ada',
    [bareField('', 20), bareField('ada', 0)],
    [bareField('ada', 20), bareField('eve', 0)],
    ['eve', 0, 'changed'],
  ],
  [
    'an element in another place',
    'Bakery',
    [row('Bakery', '9', 0)],
    [row('School', '9', 0), row('Bakery', '9', 10)],
    ['Bakery', 10],
  ],
  [
    'a button with another text, by its id',
    'Create',
    [button('Create', 'new')],
    [button('New', 'new')],
    ['New', 50, 'changed'],
  ],
  [
    'no other row of the list',
    'Bakery',
    [row('Bakery', '9', 0), row('Café', '8', 10)],
    [row('School', '9', 0), row('Café', '8', 10)],
    'missing',
  ],
  ['no button of another kind', 'Create', [button('Create', 'new')], [button('Delete', 'remove')], 'missing'],
])('finds %s', (_, text, before, after, found) => {
  expect(find(text, screen(...before), screen(...after))).toEqual(found);
});

test('nobody guesses which one of several is meant', () => {
  const icon = (x: number) => `<a.Image content-desc="Star" bounds="[${x},0][${x + 9},9]"/>`;
  const bar = `<a.Bar bounds="[0,0][9,9]">${icon(30)}${icon(50)}</a.Bar>`;
  const before = screen(icon(0));
  const [, star] = Object.values(before);
  const selector = describeElement(star!, before, 'android');
  expect(findInSource(selector, screen(bar), 'android')).toEqual({ alike: 2 });
});

test('one of many equal elements is found by the row that it stands in', () => {
  const rows = [row('Bakery', 'Paid', 0), row('School', 'Paid', 10), row('Café', 'Paid', 20)];
  const before = screen(...rows);
  expect(find('Paid', before, screen(...rows.toReversed()), 1)).toEqual(['Paid', 10]);
  expect(find('Paid', before, screen(row('School', 'Paid', 30), row('Club', 'Paid', 10)), 1)).toEqual([
    'Paid',
    30,
  ]);
  expect(find('Paid', before, screen(row('Club', 'Paid', 10)), 1)).toBe('missing');
  const [, , name] = Object.values(before);
  expect(getHighestScoreAncestorSelector(name!, before, 'android')).toBeUndefined();
});

const order = ([name, state]: string[], index: number) => {
  const bounds = `bounds="[0,${index * 10}][90,${index * 10 + 9}]"`;
  return `<a.Row ${bounds}><a.TextView text="${name}" resource-id="app:id/name" ${bounds}/>
    <a.TextView text="${state}" resource-id="app:id/state" ${bounds}/>
    <a.Switch class="a.Switch" text="${state === 'Paid' ? 'ON' : 'OFF'}" resource-id="android:id/switch" ${bounds}/>
    <a.Button text="Delete" resource-id="app:id/delete" ${bounds}/><a.Image resource-id="app:id/more" ${bounds}/></a.Row>`;
};
const orders = (...rows: string[]) =>
  parsePageSource(`<hierarchy><a.RecyclerView bounds="[0,0][90,900]">
    ${rows.map(each => order(each.split(' '), rows.indexOf(each))).join('')}</a.RecyclerView></hierarchy>`);

test.each([
  ['whose row moved', ['Ann Open', 'Bob Paid', 'Cid Open'], ['Cid Paid', 'Zoe Open', 'Ann Open'], 'Cid'],
  [
    'whose row has gone',
    ['Ann Open', 'Bob Paid', 'Cid Open'],
    ['Ann Open', 'Bob Paid', 'Dan Open'],
    undefined,
  ],
  ['where one other is left', ['Ann Open', 'Bob Paid', 'Cid Open'], ['Eve Open'], undefined],
  ['who was alone', ['Cid Open'], ['Bob Open', 'Cid Open'], 'Cid'],
  ['who was alone, as somebody else is now', ['Cid Open'], ['Bob Open'], undefined],
])('what stands in a row is that of the one %s', (_, before, after, found) => {
  const [old, now] = [orders(...before), orders(...after)];
  const nameIn = ({ xpath }: { xpath: string }) =>
    Object.values(now).find(each => each.xpath === xpath.replace(/[^/]+$/, 'a.TextView[1]'))!.text;
  const row = Object.values(old).find(({ text }) => text === 'Cid')!.vornMetadata.parentId!;
  for (const id of old[row]!.vornMetadata.childrenIds) {
    // Windows send back copies.
    const selector = describeElement(structuredClone(old[id]!), old, 'android');
    const finding = findInSource(selector, now, 'android');
    expect('element' in finding ? nameIn(finding.element) : undefined, old[id]!.type).toBe(found);
  }
});

test('a step of an earlier version that knew only one such button presses none of several', () => {
  const before = orders('Cid Open');
  const recorded = Object.values(before).find(({ text }) => text === 'Delete')!;
  const selector = { android: attributesOf(recorded, 'android') };
  expect(findInSource(selector, before, 'android')).toMatchObject({
    element: { text: 'Delete' },
    row: 'Cid',
  });
  expect(findInSource(selector, orders('Bob Open', 'Cid Open'), 'android')).toMatchObject({ missing: true });
});

test('rows without words are told by their place', () => {
  const photos = (count: number) =>
    screen(...Array.from({ length: count }, (_, at) => `<a.Image resource-id="p" bounds="[${at},0][9,9]"/>`));
  const before = photos(5);
  const selector = describeElement(Object.values(before)[4]!, before, 'android');
  expect(findInSource(selector, before, 'android')).toMatchObject({ element: { x: 3 } });
  expect(findInSource(selector, photos(1), 'android')).toMatchObject({ missing: true });
});

test('the first button of another dialog does something else', () => {
  const dialog = (yes: string) => screen(button(yes, '').replace('app:id/', 'android:id/button1'));
  expect(find('OK', dialog('OK'), dialog('Delete'))).toBe('missing');
});

test('a row without a name is known by the texts in it', () => {
  const before = screen(row('Bakery', '9', 0), row('School', '8', 10), row('Café', '7', 20));
  const [, , , , school] = Object.values(before);
  const selector = describeElement(school!, before, 'android');
  const look = (...rows: string[]) => {
    const finding = findInSource(selector, screen(...rows), 'android');
    return 'element' in finding ? finding.element.y : finding;
  };
  expect(inEnglish(phraseOfFind({ selector }))).toBe('the element with text "School 8"');
  expect(look(row('Café', '7', 0), row('Bakery', '9', 10), row('School', '8', 20))).toBe(20);
  expect(look(row('Café', '7', 0), row('Club', '6', 10), row('Bakery', '9', 20))).toMatchObject({
    missing: true,
  });
});

test('of two that say the same, the one among elements of the same kinds is meant', () => {
  const title = '<a.Title text="Terms" bounds="[0,0][90,10]"/>';
  const heading = (at: number) =>
    `<a.WebView bounds="[0,${at}][90,90]"><a.Title text="Terms" bounds="[0,${at}][90,${at + 9}]"/></a.WebView>`;
  const before = screen(title, heading(12));
  const recorded = Object.values(before).find(({ y, type }) => y === 12 && type === 'a.Title')!;
  const selector = describeElement(recorded, before, 'android');
  const bar = '<a.Bar bounds="[0,0][90,10]"/>';
  const moved = screen(bar, title.replace('[0,0][90,10]', '[0,11][90,20]'), heading(40));
  expect(findInSource(selector, moved, 'android')).toMatchObject({ element: { y: 40 } });
});

test('a step says what people read, and in which row', () => {
  const screen = orders('Ann Open', 'Bob Paid');
  const row = Object.values(screen).find(({ text }) => text === 'Bob')!.vornMetadata.parentId!;
  const phrases = [row, ...screen[row]!.vornMetadata.childrenIds].map(id =>
    inEnglish(phraseOfFind({ selector: describeElement(screen[id]!, screen, 'android') })),
  );
  expect(phrases).toEqual([
    'the element with text "Bob"',
    'the element with text "Bob"',
    'the element with text "Paid" in the row "Bob"',
    'the element with resource ID "switch" in the row "Bob"',
    'the element with text "Delete" in the row "Bob"',
    'the element with resource ID "more" in the row "Bob"',
  ]);
});
