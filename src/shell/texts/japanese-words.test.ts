import { readFileSync } from 'node:fs';
import { glob } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { valuesInJapanese, words } from '../../../resources/words.ja.json';

const root = join(import.meta.dirname, '../../..');
const isJapanese = /[\p{sc=Han}\p{sc=Hira}\p{sc=Kana}]/u;
const letter = '[\\p{sc=Han}\\p{sc=Hira}\\p{sc=Kana}ー]';

/** What stands in quotes in a line of JSON or of a source; keys are in English. */
const quoted = /"(?:[^"\\\n]|\\.)*"|'(?:[^'\\\n]|\\.)*'/g;

const patterns = [
  ...['resources/texts/ja/*.json', 'resources/*.ja.json'],
  ...['src/service/**/*.ts', 'src/ui/shell/guides/*.ts'],
];
/** The list itself names what is never said. */
const isOther = (file: string) => file.endsWith('words.ja.json') || file.includes('.test.');

/** Values show as a letter, or as a dot where they may be words of ours, which need no blank. */
const withoutMarks = (text: string, hasPhrases: boolean): string =>
  text
    .replace(/<\/?\w+>/g, '')
    .replace(/\{\{?(\w+)\}?\}/g, (_, name) => (hasPhrases || valuesInJapanese.includes(name) ? '・' : 'X'));

const rules: Record<string, RegExp> = {
  'a blank between Japanese and other letters': new RegExp(`${letter}[A-Za-z\\d]|[A-Za-z\\d%]${letter}`, 'u'),
  'wide signs: （ ） ： ？ ！': new RegExp(
    `[${letter.slice(1, -1)}」）][?!:]|\\S: |${letter} ?\\(|${letter}\\)`,
    'u',
  ),
  'names in 「 」': /[“”]/,
  'one sign for what goes on: …': /\.\.\.|\s…/,
  ...Object.fromEntries(words.map(({ use, never }) => [use, new RegExp(never, 'u')])),
};

test('Japanese texts have one word for one thing, and are set alike', async () => {
  const faults: string[] = [];
  for await (const file of glob(patterns, { cwd: root })) {
    if (isOther(file)) continue;
    const texts = readFileSync(join(root, file), 'utf8').match(quoted) ?? [];
    for (const text of texts.filter(each => isJapanese.test(each))) {
      const said = withoutMarks(text.slice(1, -1).replaceAll('\\n', '\n'), !file.includes('texts/ja/'));
      const broken = Object.keys(rules).filter(rule => rules[rule]!.test(said));
      if (broken.length) faults.push(`${file}: ${text}: ${broken.join('; ')}`);
    }
  }
  expect(faults).toEqual([]);
});
