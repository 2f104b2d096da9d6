import type { Ace } from 'ace-builds';

/** Puts in the part that differs, so that the caret and the way back by "undo" stay. */
export function replaceText(session: Ace.EditSession, next: string): void {
  const { doc } = session;
  const old = doc.getValue();
  if (old === next) return;
  const shorter = Math.min(old.length, next.length);
  let start = 0;
  while (start < shorter && old[start] === next[start]) start++;
  let end = 0;
  while (end < shorter - start && old.at(-1 - end) === next.at(-1 - end)) end++;
  const from = doc.indexToPosition(start, 0);
  const to = doc.indexToPosition(old.length - end, 0);
  session.replace({ start: from, end: to } as Ace.Range, next.slice(start, next.length - end));
}
