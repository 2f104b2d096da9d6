interface Piece {
  text: string;
  /** Of the variable, where the piece is a reference to one. */
  name?: string;
}

/** The text as literal pieces and references such as "{{@api.url}}" or "{{token}}", in order. */
export function splitAtReferences(text: string): Piece[] {
  const pieces: Piece[] = [];
  let end = 0;
  for (const match of text.matchAll(/\{\{@?(?<name>[^{}]+)\}\}/g)) {
    if (match.index > end) pieces.push({ text: text.slice(end, match.index) });
    pieces.push({ text: match[0], name: match.groups!.name! });
    end = match.index + match[0].length;
  }
  if (end < text.length) pieces.push({ text: text.slice(end) });
  return pieces;
}
