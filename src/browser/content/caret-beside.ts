import { editorWithKeyboard, membersOf, readCaret } from '../../model/page/dom/index.ts';
import type { Caret } from '../../model/page/index.ts';
import { isKeyReader } from './key-reader.ts';

/** Buttons beside an editor do something to what is selected in it, or write where the caret is. */
export function caretBeside(pressed: Element): Caret | undefined {
  const editor = editorWithKeyboard();
  if (!editor || editor.localName === 'input' || isKeyReader(editor) || membersOf(editor).contains(pressed))
    return undefined;
  const caret = readCaret(editor);
  // Whoever has only written is there anyway.
  return caret && (caret.after || caret.to > caret.from) ? caret : undefined;
}
