/*
 * Words what people read about an element: how a step names it, that several matched, or why none
 * was found. The naming helpers return phrases that are put into longer ones, so a sentence grows
 * from parts and stays a `Phrase` until it is rendered. An explanation of a miss starts with the
 * failure and the nearest element, then adds the page's language and the time spent, where they
 * apply.
 */
import { type Alike, ordinalPhrase, type SimilarElement, selectorPhrase } from '../../find/index.ts';
import {
  type ElementSelector,
  type FindElementDescriptor,
  type Phrase,
  quoted,
  say,
} from '../../model/page/index.ts';
import { fromScriptFind, phraseOfFind, type ScriptFind } from '../../model/steps/index.ts';
import type { FindAnswer } from '../find-host/contract.ts';

/** As a sentence names the element that a step means: the "Save" button. */
export const phraseOfWanted = (find: Pick<FindElementDescriptor, 'findType' | 'findTarget'>): Phrase =>
  phraseOfFind(fromScriptFind(find as ScriptFind)) ?? say`the element`;

/** Of one whose text is taken or compared. */
export const phraseOfAsked = (find: Pick<FindElementDescriptor, 'findType' | 'findTarget'>): Phrase =>
  phraseOfFind(fromScriptFind(find as ScriptFind), true) ?? say`the element`;

export const phraseOfSelector = (selector: ElementSelector): Phrase => say`the ${selectorPhrase(selector)}`;

export const tellOfAlike = ({ count, position }: Alike): Phrase =>
  say`${count} elements meet the selected criteria, and the ${ordinalPhrase(position)} of them was taken.`;

/** Shorter waits are none to people. */
const shortestWaitMs = 2_000;

export function explainMissing(phrase: Phrase, answer: FindAnswer, tookMs: number): Phrase {
  const { result, similar, isInOtherLanguage } = answer;
  const known = explainSimilar(phrase, result.foundCandidate?.attributes, similar);
  const missing = isInOtherLanguage
    ? say`${known} The page is in another language than when the step was recorded.`
    : known;
  // 10_000 ms reads as 10 seconds and 2_499 as 2. Waits below `shortestWaitMs` are not mentioned,
  // so the number is at least 2 and the plural fits.
  const seconds = Math.round(tookMs / 1000);
  return tookMs < shortestWaitMs ? missing : say`${missing} The page was searched for ${seconds} seconds.`;
}

function explainSimilar(
  phrase: Phrase,
  rejected: ElementSelector | undefined,
  similar: SimilarElement | undefined,
): Phrase {
  // A candidate that the find itself turned down goes before `similar`, which is then not
  // mentioned.
  if (rejected) {
    return say`Could not find ${phrase}. The most similar element, ${phraseOfSelector(rejected)}, differs too much from it.`;
  }
  const missing = say`Could not find ${phrase}.`;
  if (!similar) return missing;
  const other = phraseOfSelector(similar.selector);
  // The text of the row tells apart elements that would read the same, such as one button repeated
  // in each row.
  return similar.row
    ? say`${missing} The most similar element is ${other} beside ${quoted(similar.row)}.`
    : say`${missing} The most similar element is ${other}.`;
}
