import reasons from '../../../../resources/reasons.ja.json';
import sentences from '../../../../resources/sentences.ja.json';
import attributeNames from '../../../../resources/texts/ja/trainer-forms.json';
import { type Name, type Part, type Phrase, phraseMarks, phraseOf } from '../../../model/page/index.ts';
import { partsOf, type SentencePart } from './sentence-parts.ts';

const slot = /\{\{(\w+)\}\}/g;
const slotsIn = (text: string): string[] => [...text.matchAll(slot)].map(([, name]) => name!);

/** How a phrase is said, by its English words. */
const wordingsIn = (texts: Record<string, string>) =>
  Object.entries(texts).map(([english, translation]) => {
    const slots = slotsIn(english);
    return {
      english,
      words: english.replace(slot, '{}'),
      slots,
      translation: translation.replace(slot, '{}'),
      order: slotsIn(translation).map(name => slots.indexOf(name)),
    };
  });
const wordings = wordingsIn(sentences);
const byWords = new Map([...wordingsIn(reasons), ...wordings].map(wording => [wording.words, wording]));

const withoutVerb = (words: string): string => words.replace(/<\/?(?:b|small)>/g, '').trimEnd();

/** Numbers, marks and names such as "Aria Controls" are the same in every language. */
const isSame = (words: string): boolean =>
  !/[a-z]{2}/.test(words) || /^[A-Z][\w-]*(?: [A-Z][\w-]*)*$/.test(words);

/** Sentences begin with a capital letter, and Japanese has no articles. */
function findWording(words: string) {
  const plain = withoutVerb(words);
  const inside = plain.slice(0, 1).toLowerCase() + plain.slice(1);
  return byWords.get(plain) ?? byWords.get(inside) ?? byWords.get(inside.replace(/^(?:the|an?) /, ''));
}

export const hasWording = (words: string): boolean =>
  findWording(words) !== undefined || isSame(withoutVerb(words));

/** Nothing for a phrase that cannot be said as a whole: half a translation reads worse than none. */
function translate({ words, parts }: Phrase): Phrase | undefined {
  const wording = findWording(words);
  if (!wording && !isSame(withoutVerb(words))) return undefined;
  const order = wording?.order ?? [...parts.keys()];
  const said = order.map(at => translatePart(parts[at]!, wording?.slots[at]));
  return said.includes(undefined) ? undefined : phraseOf(wording?.translation ?? words, ...(said as Part[]));
}

function translatePart(part: Part, slotName = ''): Part | undefined {
  if (typeof part === 'object' && 'words' in part) return translate(part);
  if (!isAttribute(slotName)) return part;
  // What can be read of an element has the name that the forms give it.
  const name = String(typeof part === 'object' ? (part as Name).text : part);
  return (attributeNames as Record<string, string>)[`trainer:form.property.${name}`] ?? part;
}

const isAttribute = (slotName: string): boolean => slotName === 'attribute' || slotName === 'part';

const japanese = '\\p{sc=Han}\\p{sc=Hira}\\p{sc=Kana}ー';
const betweenScripts = new RegExp(`(?<=[${japanese}])(?=[\\w<])|(?<=[\\w>])(?=[${japanese}])`, 'gu');

/** As the application's Japanese texts are set. */
export const spaced = (text: string): string => text.replace(betweenScripts, ' ');

/** A phrase of the step model in Japanese, as it is drawn. */
export function tellInJapanese(phrase: Phrase): SentencePart[] | undefined {
  const said = translate(phrase);
  return (
    said &&
    partsOf(said).map(({ kind, text }) => ({
      kind,
      text: /text|verb/.test(kind)
        ? spaced(text).replaceAll('\t', '。')
        : text.replace(/^“/, '「').replace(/”$/, '」'),
    }))
  );
}

// Stored tests have texts alone: there the English words are patterns by which the web application knows a phrase.

/** What a slot takes, where it is not just anything. */
const shapes: Record<string, string> = {
  keys: '.+',
  number: '\\d+',
  ordinal: 'first|second|third|fourth|fifth|sixth|seventh|eighth|ninth|\\d+(?:st|nd|rd|th)',
  url: '\\S+',
};
/** Words of people and pages, whatever they look like. */
const verbatim = ['app', 'id', 'keys', 'kind', 'method', 'number', 'prompt', 'tag', 'url', 'word'];

const readPattern = (text: string): RegExp => {
  const literal = text.replace(/[.*+?^$()|[\]\\]/g, '\\$&');
  return new RegExp(`^${literal.replace(slot, (_, name) => `(?<${name}>${shapes[name] ?? '.+?'})`)}$`, 's');
};
let patterns: RegExp[] | undefined;

/** Letters of their own stand for the names, which take no part in the search. */
const firstMark = 0xe000;
const isMark = (text: string): boolean => /^[\ue000-\uf8ff]$/.test(text);

/** Sentences of ours need a few. Others can be taken apart in so many ways that the window would stand still. */
const mostReadings = 300;
const longestText = 1000;
let readings = 0;

function read(text: string, names: readonly Part[]): Phrase | undefined {
  if (++readings > mostReadings || text.length > longestText) return undefined;
  patterns ??= wordings.map(({ english }) => readPattern(english));
  for (const [at, pattern] of patterns.entries()) {
    const found = pattern.exec(text);
    const { words, slots } = wordings[at]!;
    const parts = found && slots.map(name => readPart(name, found.groups![name]!.replace(/,$/, ''), names));
    if (parts && !parts.includes(undefined)) return phraseOf(words, ...(parts as Part[]));
  }
  return isSame(text) ? asItIs(text, names) : undefined;
}

function readPart(slotName: string, text: string, names: readonly Part[]): Part | undefined {
  if (isMark(text)) return names[text.charCodeAt(0) - firstMark];
  if (verbatim.includes(slotName)) return asItIs(text, names);
  return read(text, names) ?? (isAttribute(slotName) && /^[\w-]+$/.test(text) ? text : undefined);
}

function asItIs(text: string, names: readonly Part[]): Phrase {
  const pieces = text.split(/([\ue000-\uf8ff])/).filter(Boolean);
  const parts = pieces.map(piece => (isMark(piece) ? names[piece.charCodeAt(0) - firstMark]! : piece));
  return phraseOf('{}'.repeat(parts.length), ...parts);
}

/** The phrase with the parts that the model gave it, of one in which only the names are known. */
export function recognize({ words, parts }: Phrase): Phrase | undefined {
  readings = 0;
  let at = 0;
  const text = words.replace(phraseMarks, found =>
    found === '{}' ? String.fromCharCode(firstMark + at++) : '',
  );
  const said = text.split('\t').map(sentence => read(sentence.trim(), parts));
  if (said.includes(undefined)) return undefined;
  return phraseOf(said.map(() => '{}').join('\t'), ...(said as Phrase[]));
}
