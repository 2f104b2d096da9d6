import { isValidVariableName } from '../../model/page/text/variable-references.ts';

/** Whether a reference to a variable has been begun before the caret: "{{@", or "{{" and later "@". */
export function matchVariableTrigger(text: string): { matchString: string; matchIndex: number } | undefined {
  const opened = text.lastIndexOf('{{');
  const closed = text.lastIndexOf('}}');
  const at = text.lastIndexOf('@');
  if (opened < 0 || closed > opened || at < opened) return undefined;
  // A letter more, so that a name of which nothing is typed yet counts.
  if (!isValidVariableName(`${text.slice(at + 1)}_`)) return undefined;
  return { matchString: text.slice(opened, at + 1), matchIndex: opened };
}
