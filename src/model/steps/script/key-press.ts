import { fieldsOf, type WithCaret } from '../../page/index.ts';
import { type ModifierKey, modifierKeys } from '../keys.ts';

export interface SingleKeyPress extends Partial<Record<ModifierKey, boolean>> {
  key: string;
}

/** A key press with its variants on other platforms. */
export interface KeyPress extends SingleKeyPress, WithCaret {
  /** The page had shown something for what was written, as a list to choose from. */
  isAnswered?: boolean;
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
