import { type ModifierFlag, modifierFlags } from '../../model/steps/keys.ts';

/** Ctrl and Shift choose several entries of a list. */
export const heldKeysOf = (event: MouseEvent): Partial<Record<ModifierFlag, true>> =>
  Object.fromEntries(modifierFlags.filter(key => event[key]).map(key => [key, true]));
