import { editorAround, isTextField, wayOfCaret } from '../../model/page/dom/index.ts';
import type { Caret } from '../../model/page/index.ts';
import { nextFrame } from './readiness.ts';

export function editorWithKeyboard(): HTMLElement | undefined {
  let active = document.activeElement as HTMLElement | null;
  while (active?.shadowRoot?.activeElement) active = active.shadowRoot.activeElement as HTMLElement;
  if (active?.isContentEditable) return editorAround(active);
  return active && isTextField(active) ? active : undefined;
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
