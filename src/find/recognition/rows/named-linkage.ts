import { holds } from '../words/texts.ts';
import { splitWords } from '../words/words.ts';

/** Kinds of signs that may be what tells a row. */
const telling: readonly string[] = ['name', 'either', 'rival', 'joint', 'lead'];

/**
 * What a row says, "2: name 0 ida berg; mention 0 hb 12", where one of its names is known to tell it: the others are only
 * mentioned there.
 */
export function withNameOfRow(linkage: string, name: string): string {
  const [others = '', said = ''] = linkage.split(/(?<=^\d+: )/);
  const signs = said.split('; ').map(sign => /^(\w+) (\d+ (.*))$/.exec(sign) ?? []);
  if (!signs.some(([, , , words]) => words === name)) return linkage;
  const kindOf = (kind = '', words = '') =>
    words === name ? 'name' : telling.includes(kind) ? 'mention' : kind;
  return others + signs.map(([, kind, counted, words]) => `${kindOf(kind, words)} ${counted}`).join('; ');
}

/** "Remove Kay Garland" says itself which of the texts beside it is the name of its row. */
export function withNameSaidBy(linkage: string, names: readonly (readonly string[])[]): string {
  const signs = Array.from(linkage.matchAll(/(\w+) 0 ([^;]+)/g), ([, kind = '', words = '']) => ({
    kind,
    words,
  }));
  if (signs.some(({ kind }) => kind === 'name')) return linkage;
  const own = names.map(name => name.flatMap(splitWords));
  const isSaid = (phrase: readonly string[]) =>
    own.some(name => name.length > phrase.length && holds(name, phrase));
  const [said, another] = signs.filter(
    ({ kind, words }) => (telling.includes(kind) || kind === 'mention') && isSaid(words.split(' ')),
  );
  return said && !another ? withNameOfRow(linkage, said.words) : linkage;
}
