import {
  MODIFIER_KEY_HUMANIZED_MAP,
  MODIFIER_KEY_IDENTIFIER_MAP,
  modifierKeys,
} from '../model/steps/keys.ts';
import type { HeldKeys } from '../model/steps/script/index.ts';
import type { ChromePage } from './chrome/chrome-page.ts';

const heldAmong = (keys: HeldKeys) => modifierKeys.filter(modifier => keys[modifier]);

export const namesOfHeld = (keys: HeldKeys): string[] =>
  heldAmong(keys).map(modifier => MODIFIER_KEY_HUMANIZED_MAP[modifier]);

/** Whatever comes of it, the keys are let go: a page would take all that follows for shortcuts. */
export async function withHeldKeys(
  { keyboard }: ChromePage,
  keys: HeldKeys,
  act: () => Promise<void>,
): Promise<void> {
  const held = heldAmong(keys).map(modifier => MODIFIER_KEY_IDENTIFIER_MAP[modifier]);
  for (const key of held) await keyboard.down(key);
  try {
    await act();
  } finally {
    for (const key of held.reverse()) await keyboard.up(key);
  }
}
