type Texts = Record<string, string>;
type Files = Record<string, Texts>;

/** One chunk of the build for each language; a window loads the languages that it shows. */
const languages: Record<string, () => Promise<{ files: Files }>> = {
  en: () => import('./built-texts-en.ts'),
  ja: () => import('./built-texts-ja.ts'),
};

const loaded = new Map<string, Promise<Record<string, Texts>>>();

/** By namespace, without the namespace in front of the keys. Languages without texts have none. */
export function builtTexts(language: string): Promise<Record<string, Texts>> {
  const texts = loaded.get(language) ?? read(language);
  loaded.set(language, texts);
  return texts;
}

async function read(language: string): Promise<Record<string, Texts>> {
  const namespaces: Record<string, Texts> = {};
  const { files } = (await languages[language]?.()) ?? { files: {} };
  for (const file of Object.values(files)) {
    for (const [fullKey, text] of Object.entries(file)) {
      const [, namespace = 'common', key] = /^(?:(\w+):)?(.*)$/s.exec(fullKey)!;
      namespaces[namespace] ??= {};
      namespaces[namespace][key!] = text;
    }
  }
  return namespaces;
}
