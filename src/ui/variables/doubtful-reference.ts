import { findVariables } from '../../model/page/text/variable-references.ts';
import { shownVariableName } from '../../model/page/variables/user-namespace.ts';

/** "{{@name" without its end. */
const unfinishedReference = /\{\{\s*@[\w.]*(?![^{}]*\}\})/;

/** The first reference in a text that will not become a value; names of members belong to their variable. */
export function doubtfulReference(
  text: string,
  names: readonly string[],
): { kind: 'unfinished' | 'unknown'; reference: string } | undefined {
  const unfinished = unfinishedReference.exec(text)?.[0];
  if (unfinished) return { kind: 'unfinished', reference: unfinished };
  const isOf = (reference: string) => (name: string) =>
    reference.startsWith(name) && /^(?:[.[]|$)/.test(reference.slice(name.length));
  const unknown = findVariables(text).find(name => !names.some(isOf(shownVariableName(name))));
  return unknown === undefined ? undefined : { kind: 'unknown', reference: unknown };
}
