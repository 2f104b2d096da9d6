import { type Caret, caretIn, placeOfCaret } from '../caret.ts';
import { editorAround, getTagNameFromElement, isInputField, isTextField } from './element-kinds.ts';

const lines =
  /^(?:address|article|blockquote|br|dd|div|dl|dt|figure|h[1-6]|hr|li|main|ol|p|pre|section|table|td|th|tr|ul)$/;

/** A place of the document, or a text of this length, by where it stands in the whole. */
interface Spot {
  node: Node;
  offset: number;
  at: number;
  length: number;
}

/** What an editor holds, as one text in which each place that the caret can come to has a number of its own. */
function spell(editor: Element): { text: string; spots: Spot[] } {
  let text = '';
  const spots: Spot[] = [];
  const read = (node: Node): void => {
    if (node.nodeType === Node.TEXT_NODE) {
      const { data } = node as Text;
      spots.push({ node, offset: 0, at: text.length, length: data.length });
      text += data.replaceAll('\u00a0', ' ');
      return;
    }
    const name = getTagNameFromElement(node as Element) ?? '';
    if (lines.test(name)) text += '\n';
    if (name === 'br') return;
    node.childNodes.forEach((child, offset) => {
      spots.push({ node, offset, at: text.length, length: 0 });
      read(child);
    });
    spots.push({ node, offset: node.childNodes.length, at: text.length, length: 0 });
  };
  read(editor);
  return { text, spots };
}

function numberOf(spots: Spot[], node: Node, offset: number): number | undefined {
  const spot = spots.find(each => each.node === node && (each.length > 0 || each.offset === offset));
  return spot && spot.at + offset - spot.offset;
}

/**
 * Between two texts the first: the letters that are typed there look like those before them. What is selected begins with
 * the second.
 */
function spotAt(spots: Spot[], at: number, beginsSelection = false): [Node, number] | undefined {
  const isIn = (spot: Spot) => spot.at <= at && at <= spot.at + spot.length;
  const texts = spots.filter(each => each.length > 0 && isIn(each));
  const spot = texts.at(beginsSelection ? -1 : 0) ?? spots.find(isIn);
  return spot && [spot.node, spot.offset + at - spot.at];
}

/** The selection of a web component is its own. */
function selectionAt(editor: Element): Selection | null {
  const root = editor.getRootNode() as ShadowRoot & { getSelection?(): Selection | null };
  return root.getSelection?.() ?? getSelection();
}

interface Reading {
  text: string;
  /** Absent where the caret is elsewhere. */
  from?: number | null | undefined;
  to?: number | null | undefined;
  select(from: number, to: number): void;
}

function read(editor: HTMLElement): Reading {
  if (isInputField(editor)) {
    const { value: text, selectionStart: from, selectionEnd: to } = editor;
    return { text, from, to, select: (start, end) => editor.setSelectionRange(start, end) };
  }
  const selection = selectionAt(editor);
  const range = selection?.rangeCount ? selection.getRangeAt(0) : undefined;
  const { text, spots } = spell(editor);
  return {
    text,
    from: range && numberOf(spots, range.startContainer, range.startOffset),
    to: range && numberOf(spots, range.endContainer, range.endOffset),
    select(start, end) {
      const [first, last] = [spotAt(spots, start, start < end), spotAt(spots, end)];
      if (first && last) selection?.setBaseAndExtent(...first, ...last);
    },
  };
}

/** Or a field; also in a frame of the page, as editors have one for their text and their buttons outside of it. */
export function editorWithKeyboard(): HTMLElement | undefined {
  let active = document.activeElement as HTMLElement | null;
  for (let next = active; next; next = activeInside(next)) active = next;
  if (active?.isContentEditable) return editorAround(active);
  return active && isTextField(active) ? active : undefined;
}

const activeInside = (element: HTMLElement): HTMLElement | null =>
  (element.shadowRoot ?? (element as HTMLIFrameElement).contentDocument)?.activeElement as HTMLElement | null;

/** Nothing where it is elsewhere. */
export function readCaret(editor: HTMLElement): Caret | undefined {
  const { text, from, to } = read(editor);
  return from == null || to == null ? undefined : caretIn(text, from, to);
}

/** How to put the caret where it belongs; nothing where it is there already, or where nobody can tell. */
export function wayOfCaret(editor: HTMLElement, caret: Caret): (() => void) | undefined {
  const now = read(editor);
  const from = placeOfCaret(now.text, caret);
  if (from === undefined) return undefined;
  const to = from + caret.to - caret.from;
  return now.from === from && now.to === to ? undefined : () => now.select(from, to);
}
