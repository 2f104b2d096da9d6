import reasons from '../../../resources/texts/ja/trainer-reasons.json';
import { tellReason } from '../../ui/trainer/panel/failure-reason.ts';
import { wordsIn } from '../../ui/trainer/steps/sentence-language.ts';
import type { Language } from './texts.ts';

const japanese = (key: string, values: Record<string, unknown> = {}): string =>
  (reasons as Record<string, string>)[`trainer:${key}`]!.replace(/\{\{(\w+)\}\}/g, (_, name) =>
    String(values[name] ?? ''),
  );

/** What a run says of a step: why it has failed, or which element stands in for the one that was meant. */
export const reasonIn = (language: Language, english: string): string =>
  language === 'ja' ? wordsIn(language, tellReason(japanese, english, language)) : english;
