import { partsOfPhrase, partsOfSentence, type SentencePart } from './sentence-parts.ts';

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
const setApart = (part: SentencePart): SentencePart => {
  if (part.kind !== 'text') return part;
  const text = part.text === ',' ? ', ' : part.text;
  return { ...part, text: text.replaceAll(/\t(.)/g, (_, letter: string) => `; ${letter.toLowerCase()}`) };
};

/** A sentence of the step model in the user's language, taken apart. */
export const sentenceIn = (language: string, sentence: string): SentencePart[] =>
  ((language === 'ja' && japanese?.tellInJapanese(sentence)) || partsOfSentence(sentence)).map(setApart);

/** The same for the words for an element, a cookie or a tab, where each name is that of the target. */
export const phraseIn = (language: string, phrase: string): SentencePart[] =>
  ((language === 'ja' && japanese?.tellInJapanese(phrase)) || partsOfPhrase(phrase)).map(part =>
    part.kind === 'value' ? { ...part, kind: 'target' } : part,
  );

/** The same as plain text. */
export function wordsIn(language: string, text: string): string {
  if (language !== 'ja' || !japanese) return text;
  const { spaced, tellInJapanese } = japanese;
  // What people and pages have written stays as it is: only the joints are looked at.
  return tellInJapanese(text).reduce((words, part) => {
    const joint = words.slice(-1) + part.text.slice(0, 1);
    return words + (spaced(joint) === joint ? '' : ' ') + part.text;
  }, '');
}
