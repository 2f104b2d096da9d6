import { elementToSelector } from '../../find/index.ts';
import { editorWithKeyboard, nextFrame, wayOfCaret } from '../../model/page/dom/index.ts';
import type { Caret, ElementSelector } from '../../model/page/index.ts';

const signsOfMake = ['tag_name', 'id', 'class_name', 'label', 'aria_label', 'placeholder'] as const;

/** Blocks of a text are told from each other by nothing but what is written in them. */
export function isOfSameMake(editor: HTMLElement, recorded: ElementSelector): boolean {
  const now = elementToSelector(editor);
  return editor.isContentEditable && signsOfMake.every(sign => now[sign] === recorded[sign]);
}

/** Editors look where the caret is only now and then. */
const noticingMs = 150;

/** A search may need a moment to come to what it looks for, and takes the caret there. */
export async function bringCaret(caret: Caret, longestMs: number): Promise<boolean> {
  const until = performance.now() + longestMs;
  const wayThere = () => {
    const editor = editorWithKeyboard();
    return editor && wayOfCaret(editor, caret);
  };
  let put = wayThere();
  for (; put && performance.now() < until; put = wayThere()) await nextFrame();
  if (!put) return true;
  put();
  await new Promise(resolve => setTimeout(resolve, noticingMs));
  return !wayThere();
}
