import { createInstance } from 'i18next';
import type { KnownKey } from '../channels/text-keys.ts';

/** The texts that the main process shows itself; `startTexts` reads them. */
export const i18n = createInstance();

export const translate = <const Key extends string>(
  key: KnownKey<Key>,
  values: Record<string, unknown> = {},
): string => i18n.t(key as string, values);
