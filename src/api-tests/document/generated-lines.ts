/** Marks lines of a script that the system has written, so that it can take them out again. */

const safeId = /[^\w-]/g;
const marker = (edge: string, what: string, id = ''): string =>
  // A line break in an id would turn the rest of it into code.
  `// vorn:${edge} ${what} ${id.replace(safeId, '')}`.trimEnd();

export const beginGenerated = (what: string, id?: string): string => marker('begin', what, id);
export const endGenerated = (what: string, id?: string): string => marker('end', what, id);

/**
 * The lines without what stands between two marks that belong together, and so many lines after it. A mark without its
 * partner is left alone.
 */
export function withoutGenerated(lines: string[], what: string, linesAfter = 0): string[] {
  const begin = beginGenerated(what);
  const kept: string[] = [];
  for (let at = 0; at < lines.length; at++) {
    const line = lines[at]!;
    const end = line.startsWith(begin) ? lines.indexOf(line.replace('vorn:begin', 'vorn:end'), at) : -1;
    if (end < 0) kept.push(line);
    else at = end + linesAfter;
  }
  return kept;
}
