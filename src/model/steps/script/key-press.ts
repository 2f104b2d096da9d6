export const ModifierKey = {
  ALT_KEY: 'altKey',
  CTRL_KEY: 'ctrlKey',
  META_KEY: 'metaKey',
  SHIFT_KEY: 'shiftKey',
} as const;
export type ModifierKey = (typeof ModifierKey)[keyof typeof ModifierKey];

export interface SingleKeyPress extends Partial<Record<ModifierKey, boolean>> {
  key: string;
}

/** A key press with its variants on other platforms. */
export interface KeyPress extends SingleKeyPress {
  mac?: SingleKeyPress;
  windows?: SingleKeyPress;
}

function isKeyPress(value: any): value is SingleKeyPress {
  return (
    typeof value?.key === 'string' &&
    Object.values(ModifierKey).every(
      modifier => value[modifier] === undefined || typeof value[modifier] === 'boolean',
    )
  );
}

export function isCrossPlatformKeyPress(value: any): value is KeyPress {
  return [value?.mac, value?.windows].every(press => press == null || isKeyPress(press)) && isKeyPress(value);
}
