import {
  FAKE_DATA_EXPRESSION,
  PATTERN_REGEXP,
  RANDOM_FORMAT,
} from '../../model/page/text/template-patterns.ts';
import { findVariables } from '../../model/page/text/variable-references.ts';
import { shownVariableName } from '../../model/page/variables/user-namespace.ts';

/** "{{@name" without its end. */
const unfinishedReference = /\{\{\s*@[\w.]*(?![^{}]*\}\})/;

/** What makes up texts and tells the day, and what only looks like it. Other braces belong to the text. */
const pattern = new RegExp(`^(?:\\s*(?:${RANDOM_FORMAT}|${FAKE_DATA_EXPRESSION})\\s*|date(?::iso)?)$`);
const likePattern = /^\s*(?:[a-z]+\s*:\s*\d+|fake\b.*|date(?:\s*:\s*\w*)?)\s*$/i;

/** The first expression in a text that will not become a value; names of members belong to their variable. */
export function doubtfulReference(
  text: string,
  names: readonly string[],
): { kind: 'unfinished' | 'pattern' | 'unknown'; reference: string } | undefined {
  const unfinished = names.length && unfinishedReference.exec(text)?.[0];
  if (unfinished) return { kind: 'unfinished', reference: unfinished };
  const misspelt = [...text.matchAll(PATTERN_REGEXP)].find(
    ([, inner = '']) => likePattern.test(inner) && !pattern.test(inner),
  );
  if (misspelt) return { kind: 'pattern', reference: misspelt[0] };
  // Where no variables are offered, none are meant.
  if (!names.length) return undefined;
  const isOf = (reference: string) => (name: string) =>
    reference.startsWith(name) && /^(?:[.[]|$)/.test(reference.slice(name.length));
  const unknown = findVariables(text).find(name => !names.some(isOf(shownVariableName(name))));
  return unknown === undefined ? undefined : { kind: 'unknown', reference: unknown };
}
