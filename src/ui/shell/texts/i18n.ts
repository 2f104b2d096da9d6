import { type BackendModule, createInstance, type InitOptions } from 'i18next';
import { initReactI18next } from 'react-i18next';
import { I18N_BASE_OPTIONS, I18nMessage } from '../../../shell/channels/texts.ts';
import { loadSentences } from '../../trainer/steps/sentence-language.ts';
import { builtTexts } from './built-texts.ts';

/** The window's texts. Components take them with `useText`; other code asks this. */
export const i18n = createInstance();

const I18N_CONFIG: InitOptions = {
  ...I18N_BASE_OPTIONS,
  react: { useSuspense: false },
  // Asks for the texts at once: they come while the window reads its state.
  initAsync: false,
};

const backend: BackendModule = {
  type: 'backend',
  init: () => {},
  read: (language, namespace, done) => {
    Promise.all([builtTexts(language), loadSentences(language)]).then(
      ([texts]) => done(null, texts[namespace] ?? {}),
      error => done(error, null),
    );
  },
};

/** Once, before the first thing is shown. */
export async function startTexts(language: string): Promise<void> {
  i18n.on('languageChanged', next => {
    // Tells the browser which shapes of Chinese characters to draw, and screen readers how to speak.
    document.documentElement.lang = next;
  });
  await i18n
    .use(backend)
    .use(initReactI18next)
    .init({ ...I18N_CONFIG, lng: language });
}

/** A page that is loaded again is told the language in which its window was opened. */
const languageKey = 'vorn.language';

export const languageAtStart = (): string =>
  sessionStorage.getItem(languageKey) ?? window.desktopApi.initialAppLanguage;

/** The language is chosen in the main process, which tells every window. */
export function followLanguage(): void {
  window.desktopApi.on(I18nMessage.LANGUAGE_CHANGED, ({ language }: { language: string }) => {
    sessionStorage.setItem(languageKey, language);
    i18n.changeLanguage(language).catch(error => console.error('Error changing app language', error));
  });
}
