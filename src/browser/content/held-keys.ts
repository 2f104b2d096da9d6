import { type ModifierKey, modifierKeys } from '../../model/steps/keys.ts';

/** Ctrl and Shift choose several entries of a list. */
export const heldKeysOf = (event: MouseEvent): Partial<Record<ModifierKey, true>> =>
  Object.fromEntries(modifierKeys.filter(key => event[key]).map(key => [key, true]));

let heldKey: string | undefined;

export function noteHeldKey(event: Event): void {
  heldKey = event.type === 'keydown' ? (event as KeyboardEvent).key : undefined;
}

/** Any, not only those that the browser tells of with the pointer. */
export const isKeyHeld = (): boolean => heldKey !== undefined;
