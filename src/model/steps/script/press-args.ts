import { fieldsOf, placeIn, type WithCaret, type WithPlace, withCaretIn } from '../../page/index.ts';
import { type ModifierKey, modifierKeys } from '../keys.ts';

export interface WithPause {
  /** How long nothing was done before it, where editors may ask for that: what follows quickly is undone together. */
  afterMs?: number;
}

export type HeldKeys = Partial<Record<ModifierKey, boolean>>;

/** How an element is pressed, where it is not just a press in its middle. */
export interface PressArgs extends WithPlace, WithCaret, WithPause, HeldKeys {
  /** How long the button is down, where that is longer than a press takes. */
  heldMs?: number;
  /** Where the page had saved by then what was changed before: it does so by itself after a while. */
  savedTo?: string;
}

/** From the record that a verb takes as its argument, `click({ctrlKey: true})`, or from anything with such members. */
export function pressArgsIn(given: unknown): PressArgs {
  const members = fieldsOf(given);
  const held = modifierKeys.filter(key => members[key] === true);
  const heldMs = Number(members.heldMs) > 0 && { heldMs: Number(members.heldMs) };
  const afterMs = Number(members.afterMs) > 0 && { afterMs: Number(members.afterMs) };
  const savedTo = typeof members.savedTo === 'string' && { savedTo: members.savedTo };
  const keys = Object.fromEntries(held.map(key => [key, true]));
  return { ...placeIn(given), ...withCaretIn(given), ...keys, ...heldMs, ...afterMs, ...savedTo };
}
