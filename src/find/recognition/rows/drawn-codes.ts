import { maybeGetRootNode, membersOf } from '../../../model/page/dom/index.ts';
import type { ElementSelector } from '../../../model/page/index.ts';
import { isDrawnAtRandom } from '../element/codes.ts';
import type { Root } from '../element/relatives.ts';
import { splitWords } from '../words/words.ts';
import { recordCodes, toSaying } from './sayings.ts';

/** On each side of its own. */
const mostBeside = 3;
const shortest = 6;
/** Some draw them from all that is on a keyboard. */
const signs = /[^\w-]/g;
/** Numbers of records, also as some databases write them. */
const ofRecord = /^[\da-f-]+$/i;

/**
 * Some editors give each block a code that they draw anew whenever the page loads, and some servers keep such codes. Where
 * one tells a row, this is what it is written in, and the codes of the rows around it: "data-id tvpAlFiVXc k3_f9Qa0Zt".
 */
export function rowCodesOf(element: Element, told: Pick<ElementSelector, 'stands_by' | 'row_linkage'>) {
  const telling = new Set(wordsOfSigns(told));
  if (!telling.size) return undefined;
  const root = maybeGetRootNode(element) as Root;
  for (const key of recordCodes) {
    const codes = readCodes(key, root);
    const at = codes.findIndex(code => telling.has(toWords(code)));
    const near = at < 0 ? [] : codes.slice(Math.max(0, at - mostBeside), at + mostBeside + 1);
    const mayBeDrawn = near.every(code => code.length >= shortest && !ofRecord.test(code));
    if (mayBeDrawn && isDrawnAtRandom(near.join('').replace(signs, ''))) return [key, ...near].join(' ');
  }
  return undefined;
}

/** Where none of them is there any more, but others are, all were drawn anew, and tell nothing. */
export function withoutDrawnCodes(recorded: ElementSelector, root: Root): ElementSelector {
  const [key, ...codes] = recorded.row_codes?.split(' ') ?? [];
  const now = key ? readCodes(key, root) : [];
  if (!now.length || codes.some(code => now.includes(code))) return recorded;
  const drawn = codes.map(toWords);
  const { stands_by = '', row_linkage = '', row_codes: _, ...others } = recorded;
  const beside = stands_by.split('/').filter(words => words && !drawn.includes(words));
  const [count = '', said = ''] = row_linkage.split(/(?<=^\d+: )/);
  const signs = said.split('; ').filter(sign => sign && !drawn.includes(wordsOfSign(sign)));
  return {
    ...others,
    ...(beside.length && { stands_by: beside.join('/') }),
    ...(signs.length && { row_linkage: count + signs.join('; ') }),
  };
}

const readCodes = (key: string, root: Root): string[] => [
  ...new Set(
    Array.from(membersOf(root).querySelectorAll(`[${key}]`), each => each.getAttribute(key)!).filter(Boolean),
  ),
];

const toWords = (code: string): string => toSaying(splitWords(code));

/** "joint 0 ida berg" */
const wordsOfSign = (sign: string): string => sign.replace(/^\w+ \d+ /, '');

const wordsOfSigns = ({ stands_by = '', row_linkage = '' }: ElementSelector): string[] =>
  [
    ...stands_by.split('/'),
    ...row_linkage
      .replace(/^\d+: /, '')
      .split('; ')
      .map(wordsOfSign),
  ].filter(Boolean);
