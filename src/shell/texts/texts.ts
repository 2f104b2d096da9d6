import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { BackendModule } from 'i18next';
import { AppLanguage, DEFAULT_LANGUAGE, I18N_BASE_OPTIONS, I18nMessage } from '../channels/texts.ts';
import { determinePathFromBuildDir } from '../config/build-folder.ts';
import { desktop } from '../desktop.ts';
import { getLanguage, setLanguage } from '../settings/settings.ts';
import { i18n } from './translate.ts';

/** `folder` holds "<language>/<namespace>.json". */
export async function startTexts(folder = determinePathFromBuildDir('locales')): Promise<void> {
  const files: BackendModule = {
    type: 'backend',
    init: () => {},
    read: (language, namespace, done) => {
      readFile(join(folder, language, `${namespace}.json`), 'utf8')
        .then(JSON.parse)
        .then(
          texts => done(null, texts),
          error => done(error, null),
        );
    },
  };
  await i18n
    .use(files)
    .init({ ...I18N_BASE_OPTIONS, lng: getLanguage(), preload: Object.values(AppLanguage) })
    .catch(error => console.error('Error initializing i18n instance', error));
  i18n.on('languageChanged', tellLanguage);
}

/** Any language that the application does not speak becomes the default one. */
export async function changeLanguage(language?: string): Promise<void> {
  const known = Object.values(AppLanguage).find(value => value === language) ?? DEFAULT_LANGUAGE;
  setLanguage(known);
  await i18n.changeLanguage(known).catch(error => console.error('Error changing app language', error));
}

function tellLanguage(language: string): void {
  const { channels } = desktop();
  channels.toAllWindows(I18nMessage.LANGUAGE_CHANGED, { language });
  channels.emit(I18nMessage.LANGUAGE_CHANGED, { locale: language });
}
