import english from '../../../../resources/texts/en/step-sentences.json';
import translations from '../../../../resources/texts/ja/step-sentences.json';
import attributeNames from '../../../../resources/texts/ja/trainer-forms.json';
import { partsOfSentence, type SentencePart } from './sentence-parts.ts';

/**
 * Steps are described in English, also where they are stored with a test. Each English text here is the pattern by which
 * a sentence, or a phrase within one, is known again; the Japanese text of the same key says it in Japanese.
 */
interface Wording {
  pattern: RegExp;
  translation: string;
}

const slot = /\{\{(\w+)\}\}/g;

/** What a slot takes, where it is not just anything. */
const shapes: Record<string, string> = {
  keys: '.+',
  number: '\\d+',
  ordinal: 'first|second|third|fourth|fifth|sixth|seventh|eighth|ninth|\\d+(?:st|nd|rd|th)',
  url: '\\S+',
};
/** Words of people and pages, whatever they look like. */
const verbatim = ['app', 'id', 'keys', 'kind', 'method', 'number', 'prompt', 'tag', 'url'];

const readPattern = (text: string): RegExp => {
  const literal = text.replace(/[.*+?^$()|[\]\\]/g, '\\$&');
  return new RegExp(`^${literal.replace(slot, (_, name) => `(?<${name}>${shapes[name] ?? '.+?'})`)}$`, 's');
};

let known: Wording[] | undefined;
const wordings = (): Wording[] => {
  known ??= Object.entries(english).map(([key, text]) => ({
    pattern: readPattern(text),
    translation: (translations as Record<string, string>)[key]!,
  }));
  return known;
};

/** Quoted parts take no part in the search: letters of their own stand for them. */
const firstMark = 0xe000;
const isMark = (text: string): boolean => /^[\ue000-\uf8ff]$/.test(text);

/** Numbers, marks and names such as "Aria Controls" are the same in every language. */
const isSame = (text: string): boolean =>
  !/[a-z]{2}/.test(text) || /^[A-Z][\w-]*(?: [A-Z][\w-]*)*$/.test(text);

/** Nothing for a text that cannot be said as a whole: half a translation reads worse than none. */
function translate(text: string, parts: readonly SentencePart[]): string | undefined {
  for (const { pattern, translation } of wordings()) {
    const found = pattern.exec(text);
    if (!found) continue;
    const said = new Map<string, string | undefined>();
    for (const [name, given] of Object.entries(found.groups ?? {})) {
      said.set(name, fill(name, given.replace(/,$/, ''), parts));
    }
    if ([...said.values()].includes(undefined)) continue;
    return translation.replace(slot, (_, name) => said.get(name)!);
  }
  return isSame(text) ? text : undefined;
}

function fill(name: string, given: string, parts: readonly SentencePart[]): string | undefined {
  if (verbatim.includes(name)) return given;
  const isAttribute = name === 'attribute' || name === 'part';
  const said = (isAttribute && nameOfAttribute(given, parts)) || translate(given, parts);
  return said?.replace(/<\/?b>/g, '') ?? (isAttribute && /^[\w-]+$/.test(given) ? given : undefined);
}

/** The names that pages give to what can be read of an element, as the forms call them. */
function nameOfAttribute(given: string, parts: readonly SentencePart[]): string | undefined {
  const name = isMark(given) ? parts[given.charCodeAt(0) - firstMark]!.text.slice(1, -1) : given;
  return (attributeNames as Record<string, string>)[`trainer:form.property.${name}`];
}

const japanese = '\\p{sc=Han}\\p{sc=Hira}\\p{sc=Kana}ー';
const betweenScripts = new RegExp(
  `(?<=[${japanese}])(?=\\w|<(?!/?b>))|(?<=\\w|(?<!</?b)>)(?=[${japanese}])`,
  'gu',
);

/** As the application's Japanese texts are set. */
export const spaced = (text: string): string => text.replace(betweenScripts, ' ');

function toJapanese(parts: readonly SentencePart[]): SentencePart[] {
  const text = parts
    .map(({ kind, text }, at) => (/text|verb/.test(kind) ? text : String.fromCharCode(firstMark + at)))
    .join('');
  const sentences = text.split('\t').map(sentence => translate(sentence.trim(), parts));
  if (sentences.includes(undefined)) return [...parts];
  return spaced(sentences.join('。'))
    .split(/(<b>.*?<\/b>|[\ue000-\uf8ff])/)
    .filter(Boolean)
    .map((piece): SentencePart => {
      if (piece.startsWith('<b>')) return { kind: 'verb', text: piece.slice(3, -4) };
      if (!isMark(piece)) return { kind: 'text', text: piece };
      const part = parts[piece.charCodeAt(0) - firstMark]!;
      return { ...part, text: part.text.replace(/^“/, '「').replace(/”$/, '」') };
    });
}

/** Lists draw the same sentences again and again. */
const told = new Map<string, SentencePart[]>();
const mostTold = 5000;

/** A sentence or a phrase of the step model in Japanese, taken apart. */
export function tellInJapanese(text: string): SentencePart[] {
  const known = told.get(text);
  if (known) return known;
  const parts = toJapanese(partsOfSentence(text));
  if (told.size >= mostTold) told.clear();
  told.set(text, parts);
  return parts;
}
