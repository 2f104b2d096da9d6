import { afterEach, expect, test } from 'vitest';
import { readCaret, wayOfCaret } from './caret.ts';

afterEach(() => document.body.replaceChildren());

const edit = (html: string): HTMLElement => {
  document.body.innerHTML = `<div contenteditable>${html}</div>`;
  return document.body.firstElementChild as HTMLElement;
};
const select = (from: Node, start: number, to = from, end = start) =>
  getSelection()!.setBaseAndExtent(from, start, to, end);

const lines = '<h2>Tea</h2><p>One <b>cup</b> of tea</p><p><br></p><p><br></p><ul><li>Milk<li>Milk</ul>';

test.each<[string, (editor: HTMLElement) => void]>([
  ['the end of a heading', editor => select(editor.firstChild!.firstChild!, 3)],
  ['the beginning of the line below', editor => select(editor.children[1]!.firstChild!, 0)],
  ['the second of two empty lines', editor => select(editor.children[3]!, 0)],
  ['the second of two equal entries', editor => select(editor.querySelector('li + li')!.firstChild!, 2)],
  ['a word in bold letters', editor => select(editor.querySelector('b')!.firstChild!, 0, undefined, 3)],
  ['words of two lines', editor => select(editor.querySelector('b')!.firstChild!, 1, editor.children[3]!, 0)],
])('the caret comes back to %s', (_, put) => {
  const editor = edit(lines);
  put(editor);
  const caret = readCaret(editor)!;
  const ends = () => {
    const { startContainer, startOffset, endContainer, endOffset } = getSelection()!.getRangeAt(0);
    return [startContainer, startOffset, endContainer, endOffset];
  };
  const before = ends();
  expect(wayOfCaret(editor, caret)).toBeUndefined();
  select(editor.querySelector('li')!.firstChild!, 1);
  wayOfCaret(editor, caret)!();
  expect(ends()).toEqual(before);
});

test('the caret is known by the letters beside it where others have changed, and left alone where these have', () => {
  const editor = edit('<p>Monday</p><p>Dear Ann, welcome</p>');
  select(editor.lastChild!.firstChild!, 8);
  const caret = readCaret(editor)!;
  const change = (html: string) => {
    editor.innerHTML = html;
    select(editor, 0);
    wayOfCaret(editor, caret)?.();
    return getSelection()!.anchorOffset;
  };
  expect(change('<p>On a fine Monday</p><p>Dear Ann, welcome</p>')).toBe(8);
  expect(change('<p>Monday</p><p>Dear Bob, welcome</p>')).toBe(0);
  expect(change('<p>Twice</p><p>Dear Ann, welcome</p><p>Dear Ann, welcome</p>')).toBe(0);
});
