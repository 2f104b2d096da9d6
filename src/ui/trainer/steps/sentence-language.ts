import { inEnglish, type Phrase, withoutArticle } from '../../../model/page/index.ts';
import {
  partsOf,
  partsOfDescription,
  type SentencePart,
  withFineQuotes,
  withPlainVariables,
} from './sentence-parts.ts';

let japanese: typeof import('./japanese-sentences.ts') | undefined;

/** Before anything is shown in a language. Steps whose sentences did not come are described in English. */
export async function loadSentences(language: string): Promise<void> {
  if (language !== 'ja' || japanese) return;
  try {
    japanese = await import('./japanese-sentences.ts');
  } catch (error) {
    console.error('The sentences of steps could not be loaded', error);
  }
}

/** The step model writes lists without a blank, and has a tab between sentences that belong to one step. */
function setApart({ kind, text }: SentencePart, at: number, parts: readonly SentencePart[]): SentencePart {
  const isContinued = parts[at - 1]?.text.endsWith('\t');
  const said = isContinued ? text.slice(0, 1).toLowerCase() + text.slice(1) : text;
  if (kind !== 'text') return { kind, text: said };
  const apart = said.replaceAll(/\t(.?)/g, (_, letter: string) => `; ${letter.toLowerCase()}`);
  return { kind, text: apart === ',' ? ', ' : apart };
}

/** A sentence of the step model in the user's language, as it is drawn. Older records have texts alone. */
export function sentenceIn(language: string, sentence: Phrase | string): SentencePart[] {
  if (typeof sentence === 'string') return partsOfDescription(withFineQuotes(sentence)).map(setApart);
  const said = language === 'ja' ? japanese?.tellInJapanese(sentence) : undefined;
  return (said ?? partsOf(sentence)).map(setApart);
}

/**
 * What a step, a run or a save has to say, in the user's language. A text alone is shown as it stands: it comes from
 * another program or an older record. What nobody has to read is left out.
 */
export function tellIn(language: string, said: Phrase | string = ''): string {
  if (typeof said === 'string') return withFineQuotes(said);
  const isWanted = ({ kind }: SentencePart) => kind !== 'quiet';
  if (language === 'ja' && japanese) return joined(sentenceIn(language, said).filter(isWanted));
  return partsOf(said)
    .filter(isWanted)
    .map(({ text }) => withPlainVariables(text))
    .join('');
}

/** The same for what stands for an element, a cookie or a tab, where each name is that of the target. */
export const phraseIn = (language: string, phrase: Phrase): SentencePart[] =>
  sentenceIn(language, withoutArticle(phrase)).map(part =>
    part.kind === 'value' ? { ...part, kind: 'target' } : part,
  );

/** The same as plain text. */
export function wordsIn(language: string, text: Phrase): string {
  return language === 'ja' && japanese ? joined(sentenceIn(language, text)) : inEnglish(text);
}

/** What people and pages have written stays as it is: only the joints are looked at. */
const joined = (parts: readonly SentencePart[]): string =>
  parts.reduce((words, part) => {
    const joint = words.slice(-1) + part.text.slice(0, 1);
    return words + (japanese!.spaced(joint) === joint ? '' : ' ') + part.text;
  }, '');
