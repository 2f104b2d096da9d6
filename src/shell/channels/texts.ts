import { DEFAULT_NAMESPACE, NAMESPACES } from './text-namespaces.ts';

/** Languages and groups of the texts that people read; the main process and the local pages share them. */

export { DEFAULT_NAMESPACE, NAMESPACES };

export enum AppLanguage {
  English = 'en',
  Japanese = 'ja',
}
export const DEFAULT_LANGUAGE = AppLanguage.English;

export enum I18nMessage {
  LANGUAGE_CHANGED = 'language-changed',
}

export const I18N_BASE_OPTIONS = {
  debug: false,
  supportedLngs: Object.values(AppLanguage),
  fallbackLng: DEFAULT_LANGUAGE,
  defaultNS: DEFAULT_NAMESPACE,
  ns: [...NAMESPACES],
  /** Keys are flat: a dot in them is a letter like any other. */
  keySeparator: false as const,
  /** An empty text counts as missing. */
  returnEmptyString: false,
  interpolation: { escapeValue: false },
};
