import { mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { DEFAULT_NAMESPACE, NAMESPACES } from '../channels/text-namespaces.ts';

export type Texts = Record<string, string>;

interface MergedTexts {
  /** By language and namespace. */
  languages: Record<string, Record<string, Texts>>;
  /** What a person has to put right, one line each. */
  problems: string[];
}

/**
 * Texts are written in one file for each feature and language, under the keys that the code uses:
 * "settings:proxy.url", or without a namespace in front for one of "common".
 */
export function mergeTexts(files: { language: string; name: string; texts: Texts }[]): MergedTexts {
  const problems: string[] = [];
  const languages: MergedTexts['languages'] = {};
  const wrong = ({ language, name }: { language: string; name: string }, what: string) =>
    problems.push(`${language}/${name}: ${what}`);

  for (const file of files) {
    languages[file.language] ??= Object.fromEntries(NAMESPACES.map(namespace => [namespace, {}]));
    for (const [fullKey, text] of Object.entries(file.texts)) {
      const [, namespace = DEFAULT_NAMESPACE, key] = /^(?:(\w+):)?(.*)$/s.exec(fullKey)!;
      const target = languages[file.language]![namespace];
      if (!target) wrong(file, `"${namespace}" is no namespace`);
      else if (key! in target) wrong(file, `"${fullKey}" stands in another file, too`);
      else target[key!] = text;
    }
    for (const other of new Set(files.map(({ language }) => language))) {
      const twin = files.find(({ language, name }) => language === other && name === file.name);
      const missing = Object.keys(twin?.texts ?? {}).filter(key => !(key in file.texts));
      if (!twin) problems.push(`${other}/${file.name}: missing`);
      if (missing.length) wrong(file, `no text for ${missing.join(', ')}`);
    }
  }
  return { languages, problems };
}

/** `folder` has a folder for each language. */
export function readTexts(folder: string): MergedTexts {
  const languages = readdirSync(folder);
  return mergeTexts(
    languages.flatMap(language =>
      readdirSync(join(folder, language)).map(name => ({
        language,
        name,
        texts: JSON.parse(readFileSync(join(folder, language, name), 'utf8')),
      })),
    ),
  );
}

/** Writes "<language>/<namespace>.json" into each folder. */
export function writeTexts({ languages }: MergedTexts, folders: readonly string[]): void {
  for (const [language, namespaces] of Object.entries(languages)) {
    for (const folder of folders) {
      mkdirSync(join(folder, language), { recursive: true });
      for (const [namespace, texts] of Object.entries(namespaces)) {
        writeFileSync(join(folder, language, `${namespace}.json`), JSON.stringify(texts));
      }
    }
  }
}
