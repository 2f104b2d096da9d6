import { afterEach, expect, test, vi } from 'vitest';
import { hover, press } from '../../../test/page/person.ts';
import { ElementFullSelectorCache } from '../../find/index.ts';
import {
  DraggedThing,
  elementsAtPoint,
  getTextAround,
  getTextFromElement,
  membersOf,
  VORN_HIGHLIGHT_ID,
  VORN_OVERLAY_ID,
} from '../../model/page/dom/index.ts';
import type { PressPlace } from '../../model/page/index.ts';
import { ContentStore } from './content-store.ts';
import { DraggedEntry } from './dragged-entry.ts';
import { elementAfterMove } from './element-steps.ts';
import { handleFrameWindowMessage } from './frame-tracking.ts';
import { safely } from './handlers/content-event-handler.ts';
import { QueryOverlayHandler } from './handlers/query-overlay-handler.ts';
import { HoverOpeners } from './hover-openers.ts';
import { interactWithTarget } from './interact.ts';
import { beginKeysIn, endKeys, isKeyReader } from './key-reader.ts';
import { GROUP_ID } from './overlay/parts.ts';
import { selectOption } from './overlay/select-option.ts';
import { isOwnElement } from './own-elements.ts';
import { PageChange } from './page-change.ts';
import { endArrival, seeArrival } from './pointer-classes.ts';
import { tellingPlace } from './press-place.ts';
import { pressedElement } from './pressed-element.ts';
import { RecordingHandlers } from './recording-handlers.ts';
import { describeAtRest, describeElement, readAgain } from './records/element-description.ts';
import { sendOnceAnswered } from './records/send-once-answered.ts';
import { edgeUnderPointer } from './records/spoken-parts.ts';
import { SelectionMode } from './selection-mode.ts';
import { TRAINER_FRAME_ACTION, TrainerFrameAction } from './trainer-frames.ts';
import { writtenText } from './written-text.ts';

const sent: any[] = [];
window.__vornSendMessageToMain = async message => void sent.push(message);

afterEach(() => {
  document.body.replaceChildren();
  sent.length = 0;
  vi.useRealTimers();
});

const show = (html: string) => {
  document.body.innerHTML = html;
};
const find = <Kind extends Element = HTMLElement>(query: string) => document.querySelector<Kind>(query)!;

test.each([
  ['a word in a button', '<button id="it"><i class="hit">Go</i></button>'],
  ['a word in a link', '<a id="it"><b><i class="hit">Go</i></b></a>'],
  ['a drawing in something like a button', '<div role="button" id="it"><svg><path class="hit"/></svg></div>'],
  [
    'the cross of a chip',
    '<div role="button">Red<svg id="it" width="9" height="9"><path class="hit"/></svg></div>',
  ],
  [
    'the cross of a chip that a style draws',
    '<div role="button">Red<i id="it" class="hit" style="padding: 5px"></i></div>',
  ],
  [
    'the arrow of a list',
    '<div role="button" aria-haspopup="true" id="it">Red<i class="hit" style="padding: 5px"></i></div>',
  ],
  [
    'a box in an entry',
    '<i role="menuitem">Colour<label id="it"><input type="checkbox"><b class="hit">Red</b></label></i>',
  ],
  [
    'a named sign on a card',
    '<div role="link">Lamp <i id="it" title="Into the cart" class="hit">+</i></div>',
  ],
  ['a field in a link', '<a><input id="it" class="hit"></a>'],
  ['a line of an icon', '<p><svg id="it" width="20" height="20"><g><path class="hit"/></g></svg></p>'],
  [
    'the full one of two stars in one place',
    '<i id="it"><svg width="9" height="9"><path class="hit"/></svg><svg style="display: none"></svg></i>',
  ],
  ['a part of a chart', '<svg width="300" height="200"><g><path id="it" class="hit"/></g></svg>'],
  ['an empty line', '<div contenteditable id="it"><p class="hit"><br></p></div>'],
  ['a line with text', '<div contenteditable><p class="hit" id="it">Once</p></div>'],
])('a press on %s', (_, html) => {
  show(html);
  let pressed: Element | undefined;
  addEventListener('pointerdown', event => (pressed = pressedElement(event).target), { once: true });
  find('.hit').dispatchEvent(new PointerEvent('pointerdown', { bubbles: true, composed: true }));
  expect(pressed).toBe(find('#it'));
});

test('a form whose fields are called like members of elements', () => {
  const names = [HTMLElement, Element, Node].flatMap(kind => Object.getOwnPropertyNames(kind.prototype));
  const shadowing = names.map(name => `<input type="hidden" name="${name}">`).join('');
  show(`<form id="it" style="padding: 9px">Trip <i class="hit">=</i><input id="field">${shadowing}</form>`);
  const [form, handle, field] = ['#it', '.hit', '#field'].map(query => find(query)!);
  const { left, top } = handle!.getBoundingClientRect();
  const pressed: unknown[] = [];
  const note = (event: PointerEvent) => {
    const { target } = pressedElement(event);
    pressed.push(target, tellingPlace(target!, event), isOwnElement(target!));
  };
  addEventListener('pointerdown', note);
  for (const element of [form, handle, field]) {
    EventTarget.prototype.dispatchEvent.call(element, new PointerEvent('pointerdown', { bubbles: true }));
  }
  removeEventListener('pointerdown', note);
  expect(pressed.filter(each => each instanceof Element)).toEqual([form, handle, field]);
  expect(elementsAtPoint(left + 1, top + 5).slice(0, 2)).toEqual([handle, form]);
  expect(elementAfterMove(handle!, 'ArrowUp')).toBe(form);
  expect(new DraggedEntry(handle!).targetAt(left + 1, top + 5)).toMatchObject({ isOther: false });
});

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

test.each([
  ['a sign in an entry', '<div role="option" id="it" style="width: 200px">Ann <i>×</i></div>', 100],
  ['a sign in a link', '<a id="it" style="display: block; width: 200px">Ann <i>×</i></a>', 100],
  [
    'a sign that a style draws',
    '<p id="it" style="width: 200px">Ann</p><style>p::after { content: "×" }</style>',
    100,
  ],
  ['one of the signs of a button', '<button id="it" style="width: 200px"><b>▴</b><i>▾</i></button>', 100],
  ['a word of an entry', '<div role="option" id="it" style="width: 200px">Ann <i>Lee</i></div>', undefined],
  ['an entry', '<p id="it" style="width: 200px">Ann</p>', undefined],
])('%s is pressed where it was pressed, if that tells anything', (_, html, place) => {
  show(html);
  const entry = find('#it');
  const { right, top } = entry.getBoundingClientRect();
  let pressed: PressPlace | undefined;
  const note = (event: PointerEvent) => (pressed = tellingPlace(entry, event));
  addEventListener('pointerdown', note, { once: true });
  (entry.querySelector('i') ?? entry).dispatchEvent(
    new PointerEvent('pointerdown', { bubbles: true, clientX: right, clientY: top }),
  );
  expect(pressed?.x).toBe(place);
});

test('the track of a slider is pressed where it was pressed, though its value is written in it for nobody to see', () => {
  show('<div><div id="it" style="width: 200px"><i hidden>20</i><input type="range"></div></div>');
  const track = find('#it')!;
  const { left, top } = track.getBoundingClientRect();
  const press = new PointerEvent('pointerdown', { clientX: left + 50, clientY: top });
  expect(tellingPlace(track, press)).toEqual({ x: 25, y: 0 });
});

test('the dark page around a dialog is pressed there, and not in the middle of the dialog', () => {
  show('<dialog open style="width: 200px; margin: 0; padding: 0; border: 0">Sure?</dialog>');
  const dialog = find('dialog');
  const { left, top } = dialog.getBoundingClientRect();
  const pressAt = (x: number) => new PointerEvent('pointerdown', { clientX: left + x, clientY: top });
  expect([100, 300].map(x => tellingPlace(dialog, pressAt(x)))).toEqual([undefined, { x: 150, y: 0 }]);
});

test('a handle that comes to the pointer is spoken of as the edge that it pulls', () => {
  const at = (left: number, width: number) =>
    `style="position: absolute; top: 0; height: 30px; left: ${left}px; width: ${width}px; cursor: col-resize"`;
  show(`<p ${at(0, 90)}>Name</p><p ${at(90, 90)}>Town</p><i ${at(87, 2)}></i>`);
  let edge: unknown;
  addEventListener('pointerdown', event => (edge = edgeUnderPointer(event)), { once: true });
  find('i').dispatchEvent(new PointerEvent('pointerdown', { bubbles: true, clientX: 88, clientY: 25 }));
  expect(edge).toEqual({ spoken_name: 'Name', spoken_kind: 'right edge' });
});

test('an entry that is dragged by its handle lands on another one, whatever room the list makes for it', () => {
  show('<ul style="margin: 0"><li><i>=</i> One<li><i>=</i> Two<li id="it"><i>=</i> Three</ul>');
  const [list, one, two, three] = ['ul', 'li', 'li + li', '#it'].map(query => find(query));
  const entry = new DraggedEntry(find('i'));
  const { x, y, height } = three!.getBoundingClientRect();
  list!.append(one!);
  expect(entry.targetAt(x + 50, y + height / 2)).toMatchObject({ element: list, isOther: false });
  expect(entry.targetAt(x + 50, y - height / 2)).toEqual({ element: three, isOther: true });
  expect(entry.pathBefore(three!, '//body[1]/ul[1]/li[2]')).toBe('//body[1]/ul[1]/li[3]');
  expect(entry.pathBefore(two!.firstElementChild!, '//ul[1]/li[1]/i[1]')).toBe('//ul[1]/li[2]/i[1]');
});

test('a row that has taken an entry in hides what all rows lie on, though these have made room, too', () => {
  const row = 'style="position: relative; margin: 0; height: 30px"';
  show(`<section style="position: absolute; inset: 0"></section>
    <main style="position: relative"><p ${row}><i>One</i></p><p ${row}></p></main>`);
  const entry = new DraggedEntry(find('i'));
  find('p + p').append(find('i'));
  find('main').style.top = '9px';
  const { left, top } = find('p + p').getBoundingClientRect();
  expect(entry.targetAt(left + 80, top + 20)).toEqual({ element: find('p + p'), isOther: false });
});

test('an entry that is dragged by a handle in a component lands on another one, not on its own handle', () => {
  show('<p>Ann <span></span></p><p id="it">Ben <span></span></p>');
  for (const handle of document.querySelectorAll('span'))
    handle.attachShadow({ mode: 'open' }).innerHTML = '<b>=</b>';
  const [ann, ben] = [find('p'), find('#it')];
  const entry = new DraggedEntry(find('span').shadowRoot!.querySelector('b')!);
  const { left, top } = find('#it span').getBoundingClientRect();
  ann.style.transform = `translateY(${ben.getBoundingClientRect().top - ann.getBoundingClientRect().top}px)`;
  expect(entry.targetAt(left + 3, top + 9)).toEqual({ element: ben, isOther: true });
});

test('an entry lands in the same place of another one, however far their list has scrolled in its component', () => {
  show(`<section>${'<p style="height: 40px; margin: 0">Entry</p>'.repeat(9)}</section>`);
  const root = find('section').attachShadow({ mode: 'open' });
  root.innerHTML = '<div style="height: 120px; overflow: auto"><slot></slot></div>';
  const entry = new DraggedEntry(find('p'));
  entry.begin();
  root.querySelector('div')!.scrollTop = 80;
  const fourth = find('p:nth-child(4)');
  const { left, top } = fourth.getBoundingClientRect();
  const place = entry.placeIn(fourth, new PointerEvent('pointerup', { clientX: left, clientY: top + 10 }));
  expect(place).toEqual({ x: 0, y: 25 });
});

test('what is dropped on a line of a grid lies on what is below', () => {
  show(
    '<svg width="90" height="90"><rect width="90" height="90"/><path d="M50 0v90" stroke="red"/></svg><i>Card</i>',
  );
  const { x, y } = find('svg').getBoundingClientRect();
  expect(new DraggedEntry(find('i')).targetAt(x + 50, y + 9).element).toBe(find('rect'));
});

test.each([
  ['the frame of a selection is drawn around cells', 'left: 0; width: 80px', '', 'section'],
  ['a place is marked where it is', 'left: 0; width: 80px; color: red', 'left: 0; width: 80px', 'u'],
  ['a picture makes room', 'left: 0; width: 80px', '<img>', 'u'],
])('a drag that ends where %s', (_, style, before, target) => {
  const [picture, styleBefore] = before.startsWith('<') ? [before, ''] : ['', before];
  show(`<section style="position: relative; width: 90px; height: 90px">
    <div style="position: absolute; height: 80px; ${styleBefore}"><u style="position: absolute; inset: 0">${picture}</u></div>
    </section><i>Cells</i>`);
  const { x, y } = find('section').getBoundingClientRect();
  const entry = new DraggedEntry(find('i'));
  find('div').style.cssText += style;
  expect(entry.targetAt(x + 50, y + 50).element).toBe(find(target));
});

test('what a drag has marked as its place is known by how it looked before', () => {
  show('<i>Card</i><p class="column"></p>');
  const entry = new DraggedEntry(find('i'));
  find('p').className = 'column may-drop';
  expect(entry.classBefore(find('p'))).toBe('column');
  expect(entry.readAsBefore(find('p'), () => [...membersOf(find('p')).classList])).toEqual(['column']);
});

test('a place to drop on is read as if the drag had drawn nothing, and the page hears nothing of that', async () => {
  show('<section><div>Monday</div><div id="it"></div></section><i>Card</i>');
  const [week, day] = [find('section'), find('#it')];
  const entry = new DraggedEntry(find('i'));
  week.insertAdjacentHTML('afterbegin', '<div>Card at ten</div>');
  const changed = vi.fn();
  const observer = new MutationObserver(changed);
  observer.observe(document, { subtree: true, childList: true, attributes: true });
  const read = () => [getTextFromElement(week), getTextAround(day, week).before];
  expect(entry.readAsBefore(day, read)).toEqual(['Monday', 'Monday']);
  expect(read()).toEqual(['Card at ten Monday', 'Card at ten Monday']);
  expect(entry.pathBefore(day, '//section[1]/div[3]')).toBe('//section[1]/div[2]');
  await Promise.resolve();
  expect(changed).not.toHaveBeenCalled();
  observer.disconnect();
  entry.forget();
});

test('what a page draws anew in a drag stands there as before', () => {
  show('<section><b>Payroll</b></section><i>Card</i>');
  const [day, entry] = [find('section'), new DraggedEntry(find('i'))];
  for (const time of [9, 10]) day.innerHTML = `<b>Payroll</b><b>Card at ${time}</b>`;
  expect(entry.readAsBefore(day, () => getTextFromElement(day))).toBe('Payroll');
  entry.forget();
});

test.each([
  ['does nothing', () => {}, { hasMoved: false }],
  ['answers it', () => find('p').append('dropped'), { outcome: { changed: 'target', way: 1 } }],
  ['shows it at the pointer alone', () => document.body.append('Card'), {}],
])('a drag tells whether the page %s', async (_, answer, told) => {
  show('<i>Card</i><p></p>');
  const thing = new DraggedThing(find('i'));
  thing.aimAt(find('p'));
  sendOnceAnswered({ listener: 'release' } as never, thing, new PageChange());
  answer();
  await vi.waitFor(() => expect(sent).toHaveLength(1));
  expect(sent[0]).toEqual({ listener: 'release', ...told });
});

test('what a drag has changed does not count as the work of a clock because it is looked at for longer', async () => {
  show('<i>Card</i><p></p>');
  const thing = new DraggedThing(find('i'));
  thing.aimAt(find('p'));
  const change = { end: vi.fn().mockReturnValueOnce(true).mockReturnValue(false) };
  sendOnceAnswered({ listener: 'release' } as never, thing, change as never);
  find('p').append('dropped');
  await vi.waitFor(() => expect(sent).toHaveLength(1));
  expect(sent[0]).toMatchObject({ outcome: { changed: 'target' } });
});

test.each([
  ['a sign', 'Sales', '<i>it</i>', 'Sales'],
  ['all that it says', '', '<i>it</i>', 'it'],
  ['a tip above it', '', '<i style="position: absolute">60</i>', undefined],
])('an element that has got %s as the pointer came to it', (_, before, brought, known) => {
  show('<p></p>');
  const root = find('p').attachShadow({ mode: 'open' });
  root.innerHTML = `<a id="it">${before}</a>`;
  const link = root.querySelector('a')!;
  seeArrival(link, null);
  link.insertAdjacentHTML('beforeend', brought);
  endArrival();
  const { elementSelectors } = describeElement(link, new ElementFullSelectorCache());
  expect([elementSelectors].flat()[0]!.text).toBe(known);
});

test('a day that lights up under the pointer is told from its namesake by what its cell is called', () => {
  const month = '<table><tr><td title="May 3"><b>3</b></td></tr></table>';
  show(`${month}${month.replace('May', 'June')}`);
  const [day, cell] = [find('b'), find('td')];
  seeArrival(cell, null);
  cell.className = 'lit';
  endArrival();
  seeArrival(day, cell);
  const { elementSelectors } = describeElement(day, new ElementFullSelectorCache());
  expect([elementSelectors].flat()[0]).toMatchObject({ stands_by: 'may 3' });
});

test('a box that lights up under the pointer is told from the others as if it did not', () => {
  show('<ul><li>One <input type="checkbox"></li><li>Two <input type="checkbox"></li></ul>');
  const box = find('input');
  const read = () => {
    const { elementSelectors } = describeElement(box, new ElementFullSelectorCache());
    return { ...[elementSelectors].flat()[0]!, uuid: undefined };
  };
  const before = read();
  seeArrival(box, null);
  for (const each of [box, find('li')]) each.className = 'x-state-lit';
  endArrival();
  expect(read()).toEqual(before);
});

test('what a page puts in once the pointer has only passed is a part of its elements', async () => {
  show('<p>Rome <b></b></p><i style="position: fixed; top: 200vh">Beside the page</i>');
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const handlers = new RecordingHandlers(new ContentStore());
  handlers.start();
  for (const place of ['p', 'i']) await hover(find(place));
  vi.runAllTimers();
  await new Promise(resolve => requestIdleCallback(resolve));
  find('b').innerHTML = '<u>Sunny</u>';
  await Promise.resolve();
  const { elementSelectors } = describeElement(find('p'), new ElementFullSelectorCache());
  expect([elementSelectors].flat()[0]!.text).toBe('Rome Sunny');
  handlers.stop();
});

test('a cross that takes the place of an arrow under the pointer has come with what it lies in', async () => {
  show('<p><b>Rome</b><i>v</i></p>');
  const [town, arrow] = [find('b'), find('i')];
  const openers = new HoverOpeners();
  for (const element of [town, arrow]) openers.pass(element);
  arrow.outerHTML = '<u>x</u>';
  openers.pass(find('u'));
  expect(openers.openersOf(find('u'))).toEqual([find('p')]);
  openers.forget();
});

test('entries that light up under the pointer have not opened each other, and a menu has its opener', () => {
  show('<ul><li>One<li>Two</ul><button>More</button><menu hidden><li>Three<li>Four</menu>');
  const [one, two, more, three, four] = ['ul li', 'ul li + li', 'button', 'menu li', 'menu li + li'].map(
    find,
  );
  const openers = new HoverOpeners();
  const go = (element: HTMLElement) => {
    openers.pass(element);
    find('.lit')?.classList.remove('lit');
    element.classList.add('lit');
    if (element === more) find('menu').hidden = false;
  };
  for (const each of [one, two, one, two, more, three, four, three, four, more, four]) go(each!);
  expect([one, two, more].map(each => openers.openersOf(each!))).toEqual([[], [], []]);
  expect([three, four].map(each => openers.openersOf(each!))).toEqual([[more], [more]]);
  openers.forget();
});

test('a menu that has waited empty in the page belongs to the entry at which it was filled', () => {
  show('<ul><li>One<li>Two</ul>');
  const [one, two] = [find('li'), find('li + li')];
  const openers = new HoverOpeners();
  openers.pass(one);
  document.body.append(document.createElement('menu'));
  openers.pass(two);
  find('menu').innerHTML = '<b>Three</b>';
  openers.pass(find('b'));
  expect(openers.openersOf(find('b'))).toEqual([two]);
  openers.end();
});

test.each([
  ['in its row', 'td + td', false, undefined, ['td']],
  ['beside the table', 'section', false, 'tr', []],
  ['beside the table, in a component', 'section', true, 'tr', []],
])('a button that a page lays %s has come with the pointer', (_, place, isInComponent, entry, shownBy) => {
  show('<section><table><tr><td>Rome<td><tr><td>Oslo<td></table></section>');
  const openers = new HoverOpeners();
  const [town, layer] = [find('td'), document.createElement(isInComponent ? 'div' : 'button')];
  const button = isInComponent
    ? layer.attachShadow({ mode: 'open' }).appendChild(document.createElement('button'))
    : layer;
  openers.pass(town, [town]);
  button.textContent = 'Delete';
  layer.style.cssText = 'position: absolute; top: 9px';
  find(place).append(layer);
  openers.pass(button, [button]);
  const found = openers.entryOf(button)?.entry;
  const isEntry = entry ? find(entry).contains(found!) : found;
  expect(isEntry).toBe(entry && true);
  expect(openers.openersOf(button)).toEqual(shownBy.map(each => find(each)));
  openers.end();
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

test('a tip that comes up in a button is no part of its name, a text that takes the place of another is', () => {
  show('<button><svg width="9" height="9"></svg></button>');
  const [button, cache] = [find('button'), new ElementFullSelectorCache()];
  const text = () => [describeElement(button, cache).elementSelectors].flat()[0]!.text;
  describeAtRest(button, cache);
  button.append('Delete it');
  expect(text()).toBeUndefined();
  button.replaceChildren('Continue');
  expect(text()).toBe('Continue');
});

test.each([
  ['<p>one</p><p><br></p><p>two <b>bold</b></p>', 'one\n\ntwo bold'],
  ['one<br>two<div>three<br></div>', 'one\ntwo\nthree'],
  ['<ul><li>a</li><li>b\u200b</li></ul><span contenteditable="false">@ann</span>', 'a\nb'],
])('an editor with %s', (html, text) => {
  show(`<div contenteditable>${html}</div>`);
  expect(writtenText(find('div'))).toBe(text);
});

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
])('a field that %s', (_, html, isForKeys) => {
  show(html);
  expect(isKeyReader(find('textarea, input'))).toBe(isForKeys);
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

test.each([
  ['exact', { value: '{{@user.size}}', text: 'Small' }, 'l', { success: true }],
  ['exact', { value: 'gone', text: 'Very  large' }, 'l', { success: true }],
  ['exact', { text: 'gone', position: '2' }, 'l', { success: true }],
  ['exact', { text: 'gone' }, 's', { success: false, message: 'Could not select "gone"' }],
  ['exact', { position: 'x' }, 's', { success: false, message: 'Could not parse "x" into int' }],
  ['any', {}, 'l', { success: true }],
] as const)('an option %s by %o', (type, selector, value, result) => {
  show('<select><option value="s">Small<option value="l"> Very large </select>');
  const select = find<HTMLSelectElement>('select');
  const felt: string[] = [];
  for (const each of ['input', 'change']) document.body.addEventListener(each, () => felt.push(each));
  expect(selectOption(select, type, selector, { 'user.size': { value: 'l' } })).toEqual(result);
  expect([select.value, felt.slice(0, 2)]).toEqual([value, result.success ? ['input', 'change'] : ['input']]);
});

test('a query shows what it finds, and tells the trainer of the element it means', () => {
  show('<ul><li>one</li><li hidden>two</li><li>three</li></ul>');
  const handler = new QueryOverlayHandler(new ContentStore());
  const ask = (css_query: string, type: string) => {
    const primarySelectors = { css_query, value: css_query };
    handler.update({ selectionType: 'element', findDescriptor: { type, primarySelectors } } as never);
    const shown = [...find(`#${GROUP_ID}`).children].map(part => part.textContent);
    return [sent.pop()?.dispatchAction.target, shown];
  };
  handler.register();
  expect(find(`#${VORN_HIGHLIGHT_ID}`).checkVisibility()).toBe(false);
  const last = { tagName: 'li', availableAttrProps: { innerText: 'three' } };
  expect(ask('li', 'find_last')).toMatchObject([last, ['0', '1', '2 elements found']]);
  expect(ask('ul', 'find_all')).toMatchObject([
    { elements: [expect.stringMatching(/ul\[1\]$/)] },
    expect.anything(),
  ]);
  expect(ask('h1', 'find_first')).toMatchObject([{ selectionType: 'element' }, ['0 element found']]);
  // Nobody can finish writing a query without it being wrong at times.
  expect(ask('li[', 'find_first')).toEqual([{}, ['0 element found']]);
  handler.unregister();
  expect(find(`#${VORN_OVERLAY_ID}`)).toBeNull();
});

test('the keyboard picks any element: Tab and the arrows lead to it', async () => {
  show('<header>Shop</header><p hidden>Old</p><ul><li>one <a href="#go">go</a><li id="it">two</ul>');
  const mode = new SelectionMode(new ContentStore());
  mode.pick({ mode: 'assert' });
  for (const key of ['Tab', 'ArrowUp', 'ArrowRight', 'Enter']) await press(key);
  await vi.waitFor(() => expect(sent).toMatchObject([{ availableAttrProps: { id: 'it' } }]));
  for (const key of ['ArrowUp', 'ArrowLeft', ' ']) await press(key);
  await vi.waitFor(() => expect(sent[1]).toMatchObject({ availableAttrProps: { localName: 'header' } }));
  expect(location.hash).toBe('');
  mode.refresh();
  mode.end();
  const heard = vi.fn();
  addEventListener('keydown', heard, { once: true });
  await press('ArrowUp');
  expect(heard).toHaveBeenCalled();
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

test('panels of the trainer move, and stay in their corner when the window changes', () => {
  vi.useFakeTimers();
  show(
    '<iframe id="panel" style="position: fixed; margin: 0; border: 0; left: 40px; top: 30px; width: 100px; height: 50px">',
  );
  const { style } = find('#panel');
  const ask = (frameAction: TrainerFrameAction, more: object) =>
    handleFrameWindowMessage(
      new MessageEvent('message', {
        data: { action: TRAINER_FRAME_ACTION, frameAction, frameName: 'panel', ...more },
        source: window,
      }),
    );
  ask(TrainerFrameAction.TRAINER_DRAG_MOVE, { offsetX: 5, offsetY: -3 });
  ask(TrainerFrameAction.TRAINER_DRAG_MOVE, { offsetX: 5, offsetY: -3 });
  expect([style.left, style.top]).toEqual(['50px', '24px']);

  ask(TrainerFrameAction.TRAINER_SET_SIZE, { width: 200, height: '50%' });
  vi.advanceTimersByTime(800);
  expect([style.width, style.height]).toEqual(['200px', '50%']);
  expect(style.left).toBe(`${innerWidth - 216}px`);

  ask(TrainerFrameAction.TRAINER_TRACK_DRAGGABLE_FRAME, { resizeHandlerOn: true });
  Object.assign(style, { transition: 'none', left: '0px' });
  for (let resize = 0; resize < 3; resize++) dispatchEvent(new Event('resize'));
  expect(style.left).toBe('0px');
  vi.advanceTimersByTime(100);
  expect(style.left).toBe(`${innerWidth - 216}px`);
});
