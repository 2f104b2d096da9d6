const sequenceStart = '\u001b';

/** As terminals take them. */
export const terminalColors = { red: `${sequenceStart}[31m`, gray: `${sequenceStart}[90m` } as const;

/** The text in the colour, and whatever comes after it without. */
export const colorTerminalText = (text: string, color: string): string =>
  `${color}${text}${sequenceStart}[0m`;

/** Each element on a line of its own, as deep as it lies in the tree. */
export function indentXml(source: string): string {
  let depth = 0;
  return source.replace(/>\s*(<(\/?)[^>]*?(\/?)>)/g, (_, tag, closing, empty) => {
    if (closing) depth--;
    const line = `>\n${'  '.repeat(Math.max(depth, 0))}${tag}`;
    if (!closing && !empty) depth++;
    return line.slice(0, -1);
  });
}
