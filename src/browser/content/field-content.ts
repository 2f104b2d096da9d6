import { isPicker } from '../../model/page/dom/index.ts';
import { writtenText } from './written-text.ts';

/** Of a field or an editor, as somebody has written it. */
export const textOf = (field: HTMLElement): string =>
  field.isContentEditable ? writtenText(field) : (field as HTMLInputElement).value;

/** What a whole text cannot be written in place of. */
const content = 'audio, blockquote, h1, h2, h3, h4, h5, h6, hr, img, li, pre, table, video';

export const isEmptyEditor = (editor: HTMLElement): boolean =>
  !writtenText(editor).trim() && !editor.querySelector(`${content}, [contenteditable=false]`);

/** Numbers and dates have no value while they are being written. */
export const isUnfinished = (field: HTMLElement): boolean =>
  isPicker(field) || (field as HTMLInputElement).validity?.badInput === true;

/** Fields of components lie in some boxes of their own. */
const mostBoxes = 5;

/** The nearest one in which something is written beside the empty field. */
function boxWithWords(field: HTMLElement): HTMLElement {
  let box = field.parentElement?.parentElement ?? field;
  for (let level = 2; level < mostBoxes && box.parentElement && !box.textContent.trim(); level++)
    box = box.parentElement;
  return box;
}

/** The entries that stand with a field, how they look, and whether the caret is still in it. */
export function lookAround(field: HTMLElement): string {
  const around = boxWithWords(field);
  const isIn = (field.getRootNode() as Document | ShadowRoot).activeElement === field;
  const others = [...around.querySelectorAll('*')].filter(each => !each.contains(field));
  const looks = others.map(({ attributes }) => Array.from(attributes, ({ value }) => value).join());
  return `${isIn} ${looks.join('/')} ${around.textContent}`;
}
