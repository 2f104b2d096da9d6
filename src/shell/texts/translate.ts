import { createInstance } from 'i18next';

/** The texts that the main process shows itself; `startTexts` reads them. */
export const i18n = createInstance();

export const translate = (key: string, values: Record<string, unknown> = {}): string => i18n.t(key, values);
