import { useCallback } from 'react';
import { useTranslation } from 'react-i18next';
import { type Phrase, say } from '../../../model/page/index.ts';
import { type HumanizedStep, stepDescription } from '../../../model/steps/index.ts';
import { wordsIn } from './sentence-language.ts';

/** What the step list says of a step: the user's own description, else its sentence. */
export const descriptionIn = (
  language: string,
  { said = say``, userDescription }: Partial<HumanizedStep>,
): string => stepDescription({ userDescription }) ?? wordsIn(language, said);

/** The language in which steps are described. */
export const useLanguage = (): string => useTranslation().i18n.language;

/** Says what the step model says of steps and elements in the user's language. */
export function useStepWords(): (text: Phrase) => string {
  const language = useLanguage();
  return useCallback(text => wordsIn(language, text), [language]);
}
