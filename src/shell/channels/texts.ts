/** Languages and groups of the texts that people read; the main process and the local pages share them. */

export enum AppLanguage {
  English = 'en',
  Japanese = 'ja',
}
export const DEFAULT_LANGUAGE = AppLanguage.English;

export enum I18nMessage {
  LANGUAGE_CHANGED = 'language-changed',
}

export const NAMESPACES = [
  'accessibility',
  'apiTestEditor',
  'browserLocalization',
  'common',
  'configuration',
  'coverage',
  'database',
  'dashboard',
  'error',
  'filter',
  'genai',
  'importPostman',
  'insights',
  'login',
  'mailbox',
  'output',
  'onboarding',
  'performance',
  'plans',
  'settings',
  'signup',
  'snippets',
  'test',
  'trainer',
  'variables',
] as const;
export const DEFAULT_NAMESPACE = 'common';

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
