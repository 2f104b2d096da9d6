import { expect, test, vi } from 'vitest';
import { press } from '../../../test/page/person.ts';
import { ElementFullSelectorCache, elementPhrase, isPasswordField } from '../../find/index.ts';
import { elementsAtPoint } from '../../model/page/dom/index.ts';
import { inEnglish } from '../../model/page/index.ts';
import { ContentStore } from './content-store.ts';
import { safely } from './handlers/content-event-handler.ts';
import { interactWithTarget } from './interact.ts';
import { beginKeysIn, endKeys, isKeyReader } from './key-reader.ts';
import { RecordingHandlers } from './recording-handlers.ts';
import { describeElement, readAgain } from './records/element-description.ts';
import { find, sent, show } from './testing/tested-page.ts';
import { writtenText } from './written-text.ts';

test('what lies in a web component is under the pointer, and a fault of the recorder is told of', () => {
  show('<div></div>');
  const host = find('div');
  host.attachShadow({ mode: 'open' }).innerHTML = '<p>Price</p>';
  const price = host.shadowRoot!.querySelector('p')!;
  const { left, top } = price.getBoundingClientRect();
  expect(elementsAtPoint(left + 1, top + 1).slice(0, 2)).toEqual([price, host]);
  const warned = vi.spyOn(console, 'warn').mockReturnValue();
  const fail = safely(() => expect.fail());
  fail();
  fail();
  warned.mockRestore();
  expect(sent).toEqual([{ action: 'not-recorded', deed: 'fault' }]);
});

test('a sign that opens and closes something is known by how it looks at each press', () => {
  show('<p>Engine <i class="sign open"></i></p>');
  const cache = new ElementFullSelectorCache();
  const look = () => [describeElement(find('i'), cache).elementSelectors].flat()[0]!.class_name;
  const before = look();
  find('i').className = 'sign closed';
  readAgain();
  expect([before, look()]).toEqual(['sign open', 'sign closed']);
});

test.each([
  ['<p>one</p><p><br></p><p>two <b>bold</b></p>', 'one\n\ntwo bold'],
  ['one<br>two<div>three<br></div>', 'one\ntwo\nthree'],
  ['<ul><li>a</li><li>b\u200b</li></ul><span contenteditable="false">@ann</span>', 'a\nb'],
])('an editor with %s', (html, text) => {
  show(`<div contenteditable>${html}</div>`);
  expect(writtenText(find('div'))).toBe(text);
});

const behind = '<b contenteditable style="position: relative; z-index: -1">Tea</b>';

test.each([
  ['people write into', '<textarea></textarea>', false],
  ['cannot be seen', '<textarea style="opacity: 0"></textarea>', true],
  ['is cut off', '<p style="width: 3px; height: 0; overflow: hidden"><textarea></textarea></p>', true],
  [
    'has no room for two letters',
    '<textarea style="all: unset; display: block; width: 16px; height: 16px"></textarea>',
    true,
  ],
  ['is a point', '<input style="all: unset; position: fixed; width: 1px; height: 1px">', true],
  ['is narrow while it is empty', '<input style="width: 2px">', false],
  ['grows with what is written', 'Tags <b contenteditable style="display: inline-block"></b>', false],
  ['shows nothing of it', '<p><b contenteditable style="position: fixed; overflow: hidden"></b></p>', true],
  ['lies behind the cells', `<p>${behind}<i style="position: absolute; inset: 0"></i></p>`, true],
  ['lies behind nothing', `<p style="isolation: isolate">${behind}</p>`, false],
  ['is cut off by its box', '<p style="width: 1px; overflow: hidden"><b contenteditable>Tea</b></p>', true],
])('a field that %s', (_, html, isForKeys) => {
  show(html);
  expect(isKeyReader(find('textarea, input, b'))).toBe(isForKeys);
});

test('the editor of a spreadsheet that comes over the cell with the first letter reads the others as keys, too', () => {
  show('<div contenteditable style="position: absolute; left: -999px; width: 99px; height: 20px"></div>');
  const editor = find('div');
  beginKeysIn(editor);
  editor.style.left = '9px';
  expect(isKeyReader(editor)).toBe(true);
  endKeys();
  expect(isKeyReader(editor)).toBe(false);
});

test('what the trainer writes into a field reaches the page and becomes a step', () => {
  show('<label>Name <input></label>');
  const felt = vi.fn();
  find('input').addEventListener('input', felt);
  const findDescriptor = {
    type: 'find_one',
    selector: { xpath: '//html[1]/body[1]/label[1]/input[1]' },
    // The user's answer to which of several is meant.
    configuration: { ordinalPreference: { position: 1, ascending: false } },
  };
  const target = { findDescriptor, variable: { name: 'user.name' } } as never;
  interactWithTarget({ actionType: 'enter_text', metadata: { inputData: 'Ann' }, target });
  expect([find<HTMLInputElement>('input').value, felt.mock.calls.length]).toEqual(['Ann', 1]);
  expect(sent).toMatchObject([
    { listener: 'input', inputValue: 'Ann', variable: { name: 'user.name' }, findDescriptor },
  ]);
});

test.each(['Enter', 'm'])('what the page takes with Ctrl+%s is one step, the shortcut another', async key => {
  show('<textarea></textarea>');
  const field = find<HTMLTextAreaElement>('textarea');
  field.addEventListener('keydown', event => {
    if (event.ctrlKey) field.value = '';
  });
  const handlers = new RecordingHandlers(new ContentStore());
  handlers.start();
  field.focus();
  await press('a');
  await press(`Control+${key}`);
  await press('b');
  field.blur();
  handlers.stop();
  expect(sent).toMatchObject([
    { listener: 'input', inputValue: 'a' },
    { listener: 'keypress', keyInfoArray: [{ key, ctrlKey: true }] },
    { listener: 'input', inputValue: 'b' },
  ]);
});

test.each([
  ['Tab', '<textarea></textarea>'],
  ['Tab', '<select><option>One</select>'],
  ['End', '<input onkeydown="event.preventDefault()">'],
  [' ', '<input readonly>'],
])('"%s" in %s writes nothing there, and is a step', async (key, html) => {
  show(html);
  const handlers = new RecordingHandlers(new ContentStore());
  handlers.start();
  find('body > *').focus();
  await press(key);
  await vi.waitFor(() => expect(sent).toMatchObject([{ listener: 'keypress', keyInfoArray: [{ key }] }]));
  handlers.stop();
});

test.each([
  '<textarea></textarea>',
  '<input>',
  '<b contenteditable style="display: inline-block; width: 60px">\u200b</b>',
])('cells are copied, pasted and emptied by keys while %s waits over them', async editor => {
  show(`<table><tr><td>Tea<td></table><div>${editor}</div>`);
  const field = find('div > *');
  const [from, to] = document.querySelectorAll('td');
  field.addEventListener('keydown', event => {
    event.preventDefault();
    if (event.key === 'v') to!.textContent = from!.textContent;
    if (event.key === 'Delete') from!.textContent = '';
  });
  const handlers = new RecordingHandlers(new ContentStore());
  handlers.start();
  field.focus();
  for (const key of ['Control+c', 'Control+v', 'Delete']) await press(key);
  field.blur();
  handlers.stop();
  expect([from!.textContent, to!.textContent]).toEqual(['', 'Tea']);
  expect(sent.map(({ keyInfoArray }) => keyInfoArray?.map(({ key }: KeyboardEvent) => key))).toEqual([
    ['c'],
    ['v'],
    ['Delete'],
  ]);
});

test.each([
  ['a tree', '<ul tabindex="0"><li>Office<li>Yard</ul>', 'ul', 'the page'],
  ['a list', '<label>Guide</label><b tabindex="0"><i>Choose one</i></b>', 'b', '"Guide"'],
  [
    'a cell',
    `<table><tr><th>Name<th>Time</tr>${['Ann', 'Bert', 'Cora'].map(name => `<tr><td>${name}<td tabindex="0">9:00`).join('')}</table>`,
    'tr:nth-child(3) td + td',
    '"Time" in the row "Bert"',
  ],
])('a key in %s is said without what that shows at the time', async (_, html, query, expected) => {
  show(html);
  const handlers = new RecordingHandlers(new ContentStore());
  handlers.start();
  find(query).focus();
  await press('F2');
  await vi.waitFor(() => expect(sent).toHaveLength(1));
  handlers.stop();
  const [selector] = [sent[0].elementSelectors].flat();
  expect(inEnglish(elementPhrase({ selector }, true))).toBe(expected);
});

test('a password stays one while the page shows it', async () => {
  show('<input type="password">');
  const cache = new ElementFullSelectorCache();
  const isKept = () => isPasswordField([describeElement(find('input'), cache).elementSelectors].flat()[0]);
  const before = isKept();
  find<HTMLInputElement>('input').type = 'text';
  readAgain();
  expect([before, isKept()]).toEqual([true, true]);
});

test.each([
  ['<i tabindex="0" style="position: fixed"></i>', 'Enter', 'body'],
  ['<ul role="listbox" tabindex="-1"><li>One</ul>', 'Escape', 'body'],
  ['<div role="dialog" tabindex="-1">Sure?</div>', 'Escape', 'body'],
  ['<button>Sort</button>', 'Escape', 'button'],
  ['<input>', 'Escape', 'input'],
])('in %s, %s is for "%s"', async (html, key, tag) => {
  show(html);
  const handlers = new RecordingHandlers(new ContentStore());
  handlers.start();
  find('body > *').focus();
  await press(key);
  handlers.stop();
  expect(sent.map(({ elementSelectors }) => [elementSelectors].flat()[0].tag_name)).toEqual([tag]);
});

test('events that a page has made by itself, and lack what real ones have, are no fault of the recorder', () => {
  show('<input><div contenteditable>Words</div><select><option>One</option></select><svg><path/></svg>');
  const handlers = new RecordingHandlers(new ContentStore());
  handlers.start();
  const types = Object.keys(HTMLElement.prototype).filter(name => /^on(?!before|error)/.test(name));
  for (const type of ['onbeforeinput', 'oncompositionend', ...types]) {
    for (const element of document.body.querySelectorAll('*'))
      element.dispatchEvent(new Event(type.slice(2), { bubbles: true, composed: true }));
  }
  handlers.stop();
  expect(sent).toEqual([]);
});

test('the text that was typed last is recorded when the page is left', async () => {
  show('<input>');
  const handlers = new RecordingHandlers(new ContentStore());
  handlers.start();
  find('input').focus();
  await press('a');
  expect(sent).toEqual([]);
  window.dispatchEvent(new Event('beforeunload'));
  expect(sent).toMatchObject([{ listener: 'input', inputValue: 'a' }]);
  handlers.stop();
});

test('what is written after a chip, and the key that takes it away, are in the field where it stands then', async () => {
  show('<ul><li><input></ul>');
  const field = find<HTMLInputElement>('input');
  field.addEventListener('keyup', ({ key }) => {
    if (key !== 'Enter' && !field.value.endsWith(',')) return;
    field.parentElement!.before(document.createElement('li'));
    field.value = '';
  });
  field.addEventListener('keydown', ({ key }) => {
    if (key === 'Backspace' && !field.value) find('li').remove();
  });
  const handlers = new RecordingHandlers(new ContentStore());
  handlers.start();
  field.focus();
  for (const key of ['a', 'Enter', 'b', ',', 'Backspace', 'c']) await press(key);
  field.blur();
  handlers.stop();
  const places = sent.map(({ listener, xPath, elementSelectors }) => {
    const { xpath } = [elementSelectors].flat()[0];
    return [listener, ...[xPath, xpath].map(path => /li\[(\d)/.exec(path)![1])].join(' ');
  });
  const [first, second, third] = ['1 1', '2 2', '3 3'];
  expect(places).toEqual([
    `input ${first}`,
    `keypress ${first}`,
    `input ${second}`,
    `keypress ${second}`,
    `keypress ${third}`,
    `input ${second}`,
  ]);
});

test('keys of the browser are steps where the page does something with them, before what is typed next', async () => {
  show('<button>Align</button>');
  const button = find('button');
  button.addEventListener('keydown', event => {
    if (event.key === 'l') event.preventDefault();
    // The next key is there before any timer runs.
    while (performance.now() - event.timeStamp < 60);
  });
  const handlers = new RecordingHandlers(new ContentStore());
  handlers.start();
  button.focus();
  await Promise.all(['F7', 'Control+l', 'Control+s', 'F2', 'x'].map(press));
  await vi.waitFor(() => expect(sent).toHaveLength(3));
  handlers.stop();
  expect(sent).toMatchObject([
    { keyInfoArray: [{ key: 'l', ctrlKey: true }] },
    { keyInfoArray: [{ key: 'F2' }] },
    { keyInfoArray: [{ key: 'x' }] },
  ]);
});
