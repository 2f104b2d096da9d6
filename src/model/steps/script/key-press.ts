import { fieldsOf, type WithCaret } from '../../page/index.ts';
import { type ModifierKey, modifierKeys } from '../keys.ts';
import type { WithPause } from './press-args.ts';

export interface SingleKeyPress extends Partial<Record<ModifierKey, boolean>> {
  key: string;
}

/** Whoever recorded it had waited for the page. */
export interface WithAnswer {
  /**
   * The page had answered what was written before: shown a list to choose from, or taken the text out of its field, to write
   * the next there. Or what fills the window had come up, and the key was for that.
   */
  isAnswered?: boolean;
}

/** A key press with its variants on other platforms. */
export interface KeyPress extends SingleKeyPress, WithCaret, WithAnswer, WithPause {
  /** What the clipboard held, unless the test has copied it: by now it may hold anything. */
  pasted?: string;
  mac?: SingleKeyPress;
  windows?: SingleKeyPress;
}

function isKeyPress(value: unknown): value is SingleKeyPress {
  const press = fieldsOf(value);
  return (
    typeof press.key === 'string' &&
    modifierKeys.every(modifier => press[modifier] === undefined || typeof press[modifier] === 'boolean')
  );
}

export function isCrossPlatformKeyPress(value: unknown): value is KeyPress {
  const { mac, windows } = fieldsOf(value);
  return [mac, windows].every(press => press == null || isKeyPress(press)) && isKeyPress(value);
}
