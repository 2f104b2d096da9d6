import reasons from '../../../../resources/reasons.ja.json';
import sentences from '../../../../resources/sentences.ja.json';
import attributeNames from '../../../../resources/texts/ja/trainer-forms.json';
import { type Name, type Part, type Phrase, phraseOf } from '../../../model/page/index.ts';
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
