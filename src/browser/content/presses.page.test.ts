import { expect, test } from 'vitest';
import { elementsAtPoint } from '../../model/page/dom/index.ts';
import type { PressPlace } from '../../model/page/index.ts';
import { ClickSequence } from './click-sequence.ts';
import { DraggedEntry } from './dragged-entry.ts';
import { elementAfterMove } from './element-steps.ts';
import { isOwnElement } from './own-elements.ts';
import { tellingPlace } from './press-place.ts';
import { pressedElement } from './pressed-element.ts';
import { edgeUnderPointer } from './records/spoken-parts.ts';
import { find, sent, show } from './testing/tested-page.ts';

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
    'the cross of a chip that is named to screen readers',
    `<div role="button" aria-label="Remove"><b>Red</b><i role="presentation"><svg id="it" width="9" height="9">
      <title>Delete</title><path class="hit"/></svg></i></div>`,
  ],
  [
    'the cross of a chip, which is a button in a button',
    '<button>Red<b role="button" tabindex="0" id="it"><i class="hit">×</i></b></button>',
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
  [
    'an icon that takes an entry away',
    '<div role="option">Rome <i id="it" class="icon-remove hit" style="padding: 5px"></i></div>',
  ],
  [
    'the icon of an entry that says the same',
    '<div role="option" id="it"><i class="icon-trash hit" style="padding: 5px"></i> Delete all</div>',
  ],
  [
    'the words of a menu in an entry',
    '<div role="option">To <div role="listbox" aria-expanded="false" tabindex="0" id="it"><b class="hit">Rome</b></div></div>',
  ],
  ['a field in a link', '<a><input id="it" class="hit"></a>'],
  ['a line of an icon', '<p><svg id="it" width="20" height="20"><g><path class="hit"/></g></svg></p>'],
  [
    'the full one of two stars in one place',
    '<i id="it"><svg width="9" height="9"><path class="hit"/></svg><svg style="display: none"></svg></i>',
  ],
  [
    'one of two stars that lie on each other',
    `<i id="it" style="display: block; position: relative"><b style="position: absolute; left: 0"><svg width="9" height="9"></svg></b>
      <b style="position: absolute; left: 0"><svg width="9" height="9"><path class="hit"/></svg></b></i>`,
  ],
  [
    'the star of a choice that says how many there are to screen readers alone',
    `<label id="it"><input type="radio" style="position: absolute"><i style="position: absolute; clip-path: inset(50%)">Three</i>
      <svg width="30" height="30"><path class="hit"/></svg></label>`,
  ],
  [
    'the icon beside the words of a choice',
    '<label><input type="radio">By train <svg id="it" width="9" height="9"><path class="hit"/></svg></label>',
  ],
  [
    'one of two icons beside each other',
    '<i><b><svg width="9" height="9"></svg></b><b><svg id="it" width="9" height="9"><path class="hit"/></svg></b></i>',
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

test.each([
  ['a sign in an entry', '<div role="option" id="it" style="width: 200px">Ann <i>×</i></div>', 100],
  ['a sign in a link', '<a id="it" style="display: block; width: 200px">Ann <i>×</i></a>', 100],
  [
    'a sign that a style draws',
    '<p id="it" style="width: 200px">Ann</p><style>p::after { content: "×" }</style>',
    100,
  ],
  [
    'a box that a label draws',
    '<label id="it" style="display: inline-block; width: 8px"><b style="position: absolute; width: 1px">Ann</b></label>',
    100,
  ],
  ['one of the signs of a button', '<button id="it" style="width: 200px"><b>▴</b><i>▾</i></button>', 100],
  ['a word of an entry', '<div role="option" id="it" style="width: 200px">Ann <i>Lee</i></div>', undefined],
  ['an entry', '<p id="it" style="width: 200px">Ann</p>', undefined],
  ['a plan', '<img id="it" width="300" height="200">', 100],
  ['a picture in a link', '<a href="#"><img id="it" width="300" height="200"></a>', undefined],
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

test('four quick clicks are two double clicks, also where the page takes away what was clicked', async () => {
  show('<i>Rome</i>');
  const clicks = new ClickSequence();
  for (const count of [1, 2, 3, 4]) {
    clicks.setCount(count);
    clicks.add({ xPath: '//i[1]', listener: 'click' } as never, find('i'));
    await new Promise(resolve => setTimeout(resolve));
  }
  expect(sent.map(({ listener }) => listener)).toEqual(['click', 'double-click', 'click', 'double-click']);
});

test.each([
  ['brings it to the front', '<u></u><i>Rome</i>', true],
  ['lays a frame over it', '<i>Rome</i><u></u>', true],
  ['shows something else there', '<i>Rome</i><u>Oslo</u>', false],
  ['shows a button there', '<i>Rome</i><button></button>', false],
])('a double click where the first click %s', async (_, then, isDouble) => {
  show('<i>Rome</i>');
  const clicks = new ClickSequence();
  const pressed = find('i');
  clicks.setCount(1);
  clicks.add({ xPath: '//i[1]', listener: 'click' } as never, pressed);
  show(then);
  clicks.setCount(2);
  clicks.add({ xPath: '//i[2]', listener: 'click' } as never, find('body > :last-child'));
  await new Promise(resolve => setTimeout(resolve));
  expect(sent.map(({ listener }) => listener)).toEqual(['click', isDouble ? 'double-click' : 'click']);
});
