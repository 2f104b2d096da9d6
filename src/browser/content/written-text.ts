const blocks =
  /^(?:address|article|blockquote|dd|div|dl|dt|figure|h[1-6]|hr|li|main|ol|p|pre|section|table|td|th|tr|ul)$/;

/**
 * The text of an editor as somebody would write it anew: a line for each paragraph, whatever space the page leaves
 * between them.
 */
export function writtenText(editor: HTMLElement): string {
  const lines: string[] = [];
  let line: string | undefined;
  const endLine = () => {
    if (line !== undefined) lines.push(line);
    line = undefined;
  };
  const read = (node: Node): void => {
    if (node.nodeType === Node.TEXT_NODE) {
      const text = node.textContent!.replaceAll('\u200b', '').replaceAll('\u00a0', ' ');
      if (text) line = (line ?? '') + text;
      return;
    }
    if (!(node instanceof HTMLElement) || node.contentEditable === 'false') return;
    const name = node.localName;
    if (name === 'br') {
      line ??= '';
      // The last one in a paragraph only gives it its height.
      if (node.nextSibling) endLine();
      return;
    }
    const isBlock = blocks.test(name);
    if (isBlock) endLine();
    for (const child of node.childNodes) read(child);
    if (isBlock) endLine();
  };
  for (const child of editor.childNodes) read(child);
  endLine();
  return lines.join('\n');
}
