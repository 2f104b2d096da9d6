import type { Name, Part, Phrase } from '../../../model/page/index.ts';

/** What a part of a step's sentence is to the reader. */
export interface SentencePart {
  kind: 'verb' | 'quiet' | 'text' | 'target' | 'value' | 'variable' | 'gap';
  text: string;
}

/** Stands in the sentence of a step that is being made, for what nobody has said yet. */
export const GAP = '\uFFFC';

/** A phrase as it is drawn. Of the verbs in it only the outermost stands out. */
export function partsOf(phrase: Phrase): SentencePart[] {
  const parts: SentencePart[] = [];
  for (const part of flatten(phrase)) {
    const last = parts.at(-1);
    if (part.kind === last?.kind && /text|verb|quiet/.test(part.kind)) last.text += part.text;
    else parts.push(part);
  }
  return parts;
}

function flatten(given: Part, kind: 'text' | 'verb' | 'quiet' = 'text', isBelowVerb = false): SentencePart[] {
  if (typeof given !== 'object') return part(kind, String(given));
  if ('text' in given) return partsOfName(given);
  const { words, parts } = given;
  const hasVerb = !isBelowVerb && words.includes('<b>');
  const gaps = parts.values();
  let pieceKind = kind;
  return words.split(/(<\/?(?:b|small)>|\{\})/).flatMap(piece => {
    if (piece === '{}') return flatten(gaps.next().value!, pieceKind, isBelowVerb || hasVerb);
    if (!/^<\/?(?:b|small)>$/.test(piece)) return part(pieceKind, piece);
    pieceKind = piece === '<small>' ? 'quiet' : piece === '<b>' && hasVerb ? 'verb' : kind;
    return [];
  });
}

function partsOfName({ kind, text }: Name): SentencePart[] {
  if (kind === 'variable') return part(kind, text);
  return partsOfDescription(`“${text}”`).map(each => (each.kind === 'text' ? { ...each, kind } : each));
}

/** Words of the user: only the variables in them stand out. */
export const partsOfDescription = (description: string): SentencePart[] =>
  description.split(/(\{\{@?[^{}]+\}\})/).flatMap((text, at) => {
    const isReference = at % 2 === 1;
    return isReference ? part('variable', text.replace(/^\{\{@?|\}\}$/g, '')) : part('text', text);
  });

/** For where nothing stands out: variables by their names alone. */
export const withPlainVariables = (text: string): string =>
  partsOfDescription(text)
    .map(part => part.text)
    .join('');

/** Plain words about a step, with names in the quotes that its sentence has. */
export const withFineQuotes = (text: string): string => text.replaceAll(/"([^"]+)"/g, '“$1”');

const gapPattern = new RegExp(`([“"]?${GAP}[”"]?)`);

/** What is missing has no quotes either. */
const part = (kind: SentencePart['kind'], text: string): SentencePart[] =>
  text
    .split(gapPattern)
    .filter(Boolean)
    .map(piece => (piece.includes(GAP) ? { kind: 'gap', text: '' } : { kind, text: piece }));
