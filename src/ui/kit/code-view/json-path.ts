/*
 * Finds the path of a line from its indentation, without parsing the whole text: it climbs from
 * the line to the opening line around it, level by level, and puts the name or position found at
 * each level in front of the path.
 */
import type { TextLines } from './text-lines.ts';

/** Where the value of a line of indented JSON stands: "items[0].id". */
export function pathAt({ text, starts }: TextLines, index: number): string {
  // A long line goes on in the next one.
  const isLine = (at: number) => at === 0 || text[starts[at]! - 1] === '\n';
  const indentOf = (at: number) => {
    let end = starts[at]!;
    while (text[end] === ' ') end++;
    return end - starts[at]!;
  };
  let line = index;
  while (!isLine(line)) line--;
  let indent = indentOf(line);
  let path = '';
  while (indent > 0) {
    const name = nameIn(text.slice(starts[line]! + indent, starts[line + 1]));
    let earlier = 0;
    for (line--; line > 0; line--) {
      if (!isLine(line)) continue;
      const other = indentOf(line);
      if (other < indent) break;
      // A closing bracket at this indent belongs to a sibling whose opening line is counted too,
      // so the 3 in `[{…}, {…}, 3]` gets index 2.
      if (other === indent && !'}]'.includes(text[starts[line]! + other]!)) earlier++;
    }
    path = (name === undefined ? `[${earlier}]` : segment(name)) + path;
    indent = indentOf(line);
  }
  return path.replace(/^\./, '');
}

function nameIn(line: string): string | undefined {
  const [, name] = /^("(?:[^"\\]|\\.)*")\s*:/.exec(line) ?? [];
  return name && JSON.parse(name);
}

/**
 * Names with dots, brackets, quotes or braces would break the dotted form, so `first.name` becomes
 * `["first.name"]`.
 */
const segment = (name: string): string =>
  /^[^.[\]'"{}]+$/.test(name) ? `.${name}` : `[${JSON.stringify(name)}]`;
