import { messageOf } from '../reporting.ts';

/** What people or pages have written, and what it is to the reader of a sentence. */
export interface Name {
  readonly kind: 'target' | 'value' | 'variable';
  readonly text: string;
  /** As it stands between the quotes of the English sentence, where that is something else. */
  readonly escaped?: string;
}

interface Words {
  /** In English, with `phraseMarks`. Other languages know the phrase by them. */
  readonly words: string;
  readonly parts: readonly Part[];
}

/**
 * Words of ours, with other parts in their gaps: a sentence, or what stands for an element in one. No phrase is a symbol;
 * that one might be keeps phrases out of ordinary template strings, where they would read "[object Object]": the compiler
 * refuses symbols there. Inside of say`…` they are welcome, and `inEnglish` gives their text.
 */
export type Phrase = Words | (Words & symbol);

/** A text alone says the same in every language: numbers, keys, addresses. */
export type Part = Phrase | Name | string | number;

/** For words that are chosen while the application runs. */
export const phraseOf = (words: string, ...parts: Part[]): Phrase => ({ words, parts });

/** say`<b>Click</b> on ${element}` */
export const say = (words: readonly string[], ...parts: Part[]): Phrase =>
  phraseOf(words.join('{}'), ...parts);

/** Typefaces draw icons where no alphabet has its letters: nobody reads them. */
const drawnLetters = /\s*\p{Co}+\s*/gu;

/** The name of a thing that a step acts on. */
export const named = (text: string): Name => ({
  kind: 'target',
  text: text.replace(drawnLetters, ' ').trim() || text,
});
export const quoted = (text: string): Name => ({ kind: 'value', text });
export const variableNamed = (text: string | undefined): Name => ({ kind: 'variable', text: String(text) });

/** As it stands behind another article, or a word of another kind: "Save" button. */
export const withoutArticle = (phrase: Phrase): Phrase =>
  atStart(phrase, words => words.replace(/^(?:the|an?) /, ''));

/** As a sentence begins. */
export const capitalized = (phrase: Phrase): Phrase => atStart(phrase, capitalize);

/** Changes how it begins, also where it begins with another phrase. */
function atStart({ words, parts }: Phrase, change: (words: string) => string): Phrase {
  const [first, ...others] = parts;
  if (!words.startsWith('{}')) return { words: change(words), parts };
  const isPhrase = typeof first === 'object' && 'words' in first;
  return isPhrase ? { words, parts: [atStart(first, change), ...others] } : { words, parts };
}

export const capitalize = (text: string): string => text.charAt(0).toUpperCase() + text.slice(1);

/** Some texts have a backslash before each quote in the English sentence. */
export const withEscapes = (name: Name): Name =>
  name.text.includes('"') ? { ...name, escaped: name.text.replaceAll('"', '\\"') } : name;

/** The same with the references in its texts changed, such as `{{@user.total}}`. */
export function withReferences<Given extends Part>(part: Given, change: (text: string) => string): Given;
export function withReferences(part: Part, change: (text: string) => string): Part {
  if (typeof part === 'string') return part.includes('{{') ? change(part) : part;
  if (typeof part === 'number') return part;
  if ('words' in part) {
    return { words: part.words, parts: part.parts.map(each => withReferences(each, change)) };
  }
  if (!part.text.includes('{{')) return part;
  const { escaped } = part;
  return { ...part, text: change(part.text), ...(escaped !== undefined && { escaped: change(escaped) }) };
}

/** For a log: what pages and people have written may be somebody's secret, whatever it is called. */
export function withoutValues<Given extends Part>(part: Given): Given;
export function withoutValues(part: Part): Part {
  if (typeof part !== 'object') return part;
  if ('words' in part) return { words: part.words, parts: part.parts.map(withoutValues) };
  return part.kind === 'value' ? { kind: 'value', text: '…' } : part;
}

/** Says why something failed, in every language. Its message is the English one. */
export class SaidError extends Error {
  constructor(readonly reason: Phrase) {
    super(inEnglish(reason));
  }
}

/** Why something failed; what others have thrown is in their own words. */
export const reasonOfError = (error: unknown): Phrase =>
  error instanceof SaidError ? error.reason : say`${messageOf(error)}`;

/** The verb stands in `<b>`, what nobody has to read in `<small>`, and each part in a gap. */
export const phraseMarks = /<\/?(?:b|small)>|\{\}/g;

/** As sentences are stored with tests, logged and compared. */
export function inEnglish(part: Part): string {
  if (typeof part !== 'object') return String(part);
  if ('text' in part) return `"${part.escaped ?? part.text}"`;
  let at = 0;
  return part.words.replace(phraseMarks, mark => (mark === '{}' ? inEnglish(part.parts[at++]!) : ''));
}
