import { editorAround, membersOf, readCaret } from '../../model/page/dom/index.ts';
import type { Caret } from '../../model/page/index.ts';
import { focusedElement } from './element-steps.ts';
import { isKeyReader } from './key-reader.ts';

/** Buttons beside an editor do something to what is selected in it, or write where the caret is. */
export function caretBeside(pressed: Element): Caret | undefined {
  const focused = focusedElement() as HTMLElement;
  if (!focused.isContentEditable && focused.localName !== 'textarea') return undefined;
  const editor = focused.isContentEditable ? editorAround(focused) : focused;
  if (membersOf(editor).contains(pressed) || isKeyReader(editor)) return undefined;
  const caret = readCaret(editor);
  // Whoever has only written is there anyway.
  return caret && (caret.after || caret.to > caret.from) ? caret : undefined;
}
