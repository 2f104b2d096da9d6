import type { KeyboardEvent } from 'react';
import type { StoreAction } from '../../../trainer/store/action.ts';
import { redoEdit, undoEdit } from '../../../trainer/store/actions/step-list.ts';

/** What a key, or the window's menu in its place, does to the last edit of the steps. */
export function historyKey({ key, ctrlKey, metaKey, shiftKey }: KeyboardEvent): StoreAction | undefined {
  const pressed = ctrlKey || metaKey ? key.toLowerCase() : '';
  if (key === 'Redo' || pressed === 'y' || (pressed === 'z' && shiftKey)) return redoEdit();
  return key === 'Undo' || pressed === 'z' ? undoEdit() : undefined;
}
