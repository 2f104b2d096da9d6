const sequenceStart = '\u001b';

/** As terminals take them. */
export const terminalColors = { red: `${sequenceStart}[31m`, gray: `${sequenceStart}[90m` } as const;

/** The text in the colour, and whatever comes after it without. */
export const colorTerminalText = (text: string, color: string): string =>
  `${color}${text}${sequenceStart}[0m`;

/** Each tag on a line of its own, as deep as it lies in the tree. */
export function indentXml(source: string): string {
  let depth = 0;
  const lines = source.split(/(?<=>)\s*(?=<)/).map(tag => {
    if (tag.startsWith('</')) depth--;
    const line = `${'  '.repeat(Math.max(depth, 0))}${tag}`;
    if (/^<\w/.test(tag) && !/\/>|<\//.test(tag)) depth++;
    return line;
  });
  return lines.join('\n');
}
