/*
 * Turns a prompt's texts into the source text of an evaluate_ai_prompt call, first reducing quotes
 * that may already be escaped to bare ones.
 */
import { buildStepArgumentString, escapeZerezuzezoString } from '../page/index.ts';
import type { AIPrompt } from './script/index.ts';

/** Older tests hold prompts whose quotes were escaped, some more than once. */
export function bareQuotes(text: string): string;
export function bareQuotes(text: string | undefined): string | undefined;
export function bareQuotes(text: string | undefined): string | undefined {
  // Any run of backslashes before a quote goes; backslashes elsewhere stay.
  return text?.replace(/\\+"/g, '"');
}

/** The call that lets the model judge. */
export function writePrompt({ userPrompt = '', metaPrompt, criteria }: Partial<AIPrompt> = {}): string {
  // Empty texts and lists are left out of the parameters altogether.
  const parameters = {
    ...(metaPrompt && { metaPrompt: bareQuotes(metaPrompt) }),
    ...(criteria?.length && { criteria: criteria.map(criterion => bareQuotes(criterion)) }),
  };
  // Quotes are bared before escaping; the other way round, bareQuotes would strip backslashes that
  // escaping had put before them.
  const prompt = escapeZerezuzezoString(bareQuotes(userPrompt));
  return `evaluate_ai_prompt("${prompt}",${buildStepArgumentString({ params: parameters })})`;
}

export function pickPrompt({ userPrompt, metaPrompt, criteria }: Partial<AIPrompt> = {}): Partial<AIPrompt> {
  return { userPrompt, metaPrompt, criteria };
}
