import { type ModifierKey, modifierKeys } from '../../model/steps/keys.ts';

/** Ctrl and Shift choose several entries of a list. */
export const heldKeysOf = (event: MouseEvent): Partial<Record<ModifierKey, true>> =>
  Object.fromEntries(modifierKeys.filter(key => event[key]).map(key => [key, true]));
