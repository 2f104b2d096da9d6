/** What a part of a step's sentence is to the reader. */
export interface SentencePart {
  kind: 'verb' | 'text' | 'target' | 'value' | 'variable' | 'gap';
  text: string;
}

/** Stands in the sentence of a step that is being made, for what nobody has said yet. */
export const GAP = '\uFFFC';

/** What a step does, where it takes more than the first word to say it. */
const longVerbs = [
  'ELSE IF',
  'GenAI Assert',
  'Right click',
  'Simulate click and hold',
  'Perform long press',
  'Press back',
  'Set viewport size',
  'Set file input',
  'Set cookie',
  'Remove cookie',
  'Clear cookies',
  'Set orientation',
  'Testing PDF',
];
const verbPattern = new RegExp(
  `^(?:${longVerbs.join('|')}|(?:[A-Z][a-z]+\\+)+(?:right )?[\\p{L}-]+|[\\p{L}-]+)`,
  'u',
);

/** Quoted names of things on the page stand behind "the", or behind the attribute that has them. */
const beforeTarget = /(?:\bthe|\blink|\btab|\bwith (?!value\b)[\w-]+) $/;
/** A quoted text may hold another one, whose quotes have a backslash as a rule. */
const markedPattern =
  /\bvariable "([^"]+)"|"((?:\\"[^"]*\\"|[^"]|(?<=[\s"])"(?=[^\s"])[^"]*")*)"|\{\{@?([^{}]+)\}\}/g;

/** Takes a sentence of the step model apart, so that its verb and its target are seen at a glance. */
export function partsOfSentence(sentence: string): SentencePart[] {
  const verb = verbPattern.exec(sentence)?.[0] ?? '';
  return [...part('verb', verb), ...partsOfText(sentence.slice(verb.length))];
}

/** The words for an element, a cookie or a tab, without the article that joins them to a sentence. */
export function partsOfPhrase(phrase: string): SentencePart[] {
  const [first, ...others] = partsOfText(phrase);
  const words = first?.text.replace(/^the /, '') ?? '';
  return [...(first ? part(first.kind, words) : []), ...others];
}

/** The same for words of the user: only the variables in them stand out. */
export const partsOfDescription = (description: string): SentencePart[] =>
  description.split(/(\{\{@?[^{}]+\}\})/).flatMap((text, at) => {
    const isReference = at % 2 === 1;
    return isReference ? part('variable', text.replace(/^\{\{@?|\}\}$/g, '')) : part('text', text);
  });

/** Plain words about a step, with names in the quotes that its sentence has. */
export const withFineQuotes = (text: string): string => text.replaceAll(/"([^"]+)"/g, '“$1”');

function partsOfText(text: string): SentencePart[] {
  const parts: SentencePart[] = [];
  let end = 0;
  for (const match of text.matchAll(markedPattern)) {
    const [whole, variable, quoted, reference] = match;
    const before = text.slice(end, match.index);
    end = match.index + whole.length;
    if (variable !== undefined) {
      parts.push(...part('text', `${before}variable `), ...part('variable', variable));
    } else if (reference !== undefined) {
      parts.push(...part('text', before), ...part('variable', reference));
    } else {
      const kind: SentencePart['kind'] = beforeTarget.test(text.slice(0, match.index)) ? 'target' : 'value';
      const inside = partsOfDescription(`“${quoted!.replaceAll('\\"', '"')}”`).map(each =>
        each.kind === 'text' ? { ...each, kind } : each,
      );
      parts.push(...part('text', before), ...inside);
    }
  }
  return [...parts, ...part('text', text.slice(end))];
}

const gapPattern = new RegExp(`([“"]?${GAP}[”"]?)`);

/** What is missing has no quotes either. */
const part = (kind: SentencePart['kind'], text: string): SentencePart[] =>
  text
    .split(gapPattern)
    .filter(Boolean)
    .map(piece => (piece.includes(GAP) ? { kind: 'gap', text: '' } : { kind, text: piece }));
