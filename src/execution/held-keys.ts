import type { KeyInput } from 'puppeteer-core';
import { type HeldKeys, ModifierKey } from '../model/steps/script/index.ts';
import type { ChromePage } from './chrome/chrome-page.ts';

const modifiers: Record<ModifierKey, { key: KeyInput; name: string }> = {
  [ModifierKey.ALT_KEY]: { key: 'Alt', name: 'Alt' },
  [ModifierKey.CTRL_KEY]: { key: 'Control', name: 'Ctrl' },
  [ModifierKey.META_KEY]: { key: 'Meta', name: 'Cmd' },
  [ModifierKey.SHIFT_KEY]: { key: 'Shift', name: 'Shift' },
};

const heldAmong = (keys: HeldKeys) =>
  Object.values(ModifierKey)
    .filter(modifier => keys[modifier])
    .map(modifier => modifiers[modifier]);

export const namesOfHeld = (keys: HeldKeys): string[] => heldAmong(keys).map(({ name }) => name);

/** Whatever comes of it, the keys are let go: a page would take all that follows for shortcuts. */
export async function withHeldKeys(
  { keyboard }: ChromePage,
  keys: HeldKeys,
  act: () => Promise<void>,
): Promise<void> {
  const held = heldAmong(keys);
  for (const { key } of held) await keyboard.down(key);
  try {
    await act();
  } finally {
    for (const { key } of held.reverse()) await keyboard.up(key);
  }
}
