/** A text and where its lines begin: a long one stays one string, and only what is in sight is cut out of it. */
export interface TextLines {
  text: string;
  starts: Uint32Array;
}

/** Longer ones go on in the next line: no browser draws a line of a megabyte. */
const longestLine = 5000;

export function toLines(text: string): TextLines {
  let starts = new Uint32Array(Math.max(16, text.length >> 4));
  let count = 1;
  const add = (start: number) => {
    if (count === starts.length) {
      const larger = new Uint32Array(count * 2);
      larger.set(starts);
      starts = larger;
    }
    starts[count++] = start;
  };
  for (let start = 0; ; ) {
    const end = text.indexOf('\n', start);
    const stop = end < 0 ? text.length : end;
    for (start += longestLine; start < stop; start += longestLine) add(start);
    if (end < 0) break;
    start = end + 1;
    add(start);
  }
  return { text, starts: starts.slice(0, count) };
}

/** Without its line break. */
export function lineAt({ text, starts }: TextLines, index: number): string {
  const line = text.slice(starts[index], starts[index + 1]);
  return line.endsWith('\n') ? line.slice(0, -1) : line;
}
