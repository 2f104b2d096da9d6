import {
  compactWhitespace,
  inEnglish,
  type Name,
  normalizeText,
  type Part,
  type Phrase,
  phraseOf,
  quoted,
  say,
  shownVariableName,
  truncateText,
  withEscapes,
} from '../../model/page/index.ts';
import type { NamedSnippet } from './types.ts';

export const DEFAULT_SHORTEN_URL_LENGTH = 50;

const shorteningMark = '...';
const shortestLimit = 6;
const quotedTextLimit = 40;
const ordinalWords = ['first', 'second', 'third', 'fourth', 'fifth', 'sixth', 'seventh', 'eighth', 'ninth'];

/** The text, cut to the limit with a mark at its end; limits too small for that leave it whole. */
export function humanizeValue(text: string, limit?: number): string;
export function humanizeValue(text: string | undefined, limit?: number): string | undefined;
export function humanizeValue(text: string | undefined, limit?: number): string | undefined {
  if (!text || limit === undefined || limit < shortestLimit || text.length <= limit) return text;
  return truncateText(text, limit - shorteningMark.length) + shorteningMark;
}

/** The address, shortened in its middle: its host and its last part say most. */
export function humanizeUrl(url: string, limit?: number): string;
export function humanizeUrl(url: string | undefined, limit?: number): string | undefined;
export function humanizeUrl(url: string | undefined, limit = DEFAULT_SHORTEN_URL_LENGTH) {
  if (!url || url.length <= limit) return url;
  const kept = Math.max(limit - shorteningMark.length, 0);
  const head = Math.floor(kept / 2);
  return url.slice(0, head) + shorteningMark + url.slice(url.length - (kept - head));
}

export function humanizeValueArray(values: readonly string[] | undefined, separator = ','): string {
  const list = values ?? [];
  if (list.length <= 2) return list.join(' and ');
  return `${list.slice(0, -1).join(`${separator} `)}${separator} and ${list.at(-1)}`;
}

/** The same for parts of a sentence. */
export function listOf(parts: readonly Part[]): Part {
  const last = parts.at(-1) ?? '';
  if (parts.length < 2) return last;
  const others = parts.slice(0, -1).reduce((list, part) => say`${list}, ${part}`);
  return parts.length === 2 ? say`${others} and ${last}` : say`${others}, and ${last}`;
}

/** A text in quotes, its variables under the names that users see. */
export const humanizeText = (text: string): string => inEnglish(quotedText(text));

export function quotedText(text: string): Name {
  const shown = text.replace(/\{\{@([\w.]+)/g, (_, name: string) => `{{@${shownVariableName(name)}`);
  return withEscapes(quoted(humanizeValue(normalizeText(shown), quotedTextLimit)));
}

/** Counts from the start when ascending, otherwise from the end. */
export function humanizeOrdinal(position: number, ascending = false): string {
  if (position < 1) return '';
  if (position === 1 && !ascending) return 'last';
  return (ordinalWords[position - 1] ?? numberedOrdinal(position)) + (ascending ? '' : ' to last');
}

/** As in 1st, 12th and 22nd. */
export const numberedOrdinal = (position: number): string => `${position}${ordinalEnding(position)}`;

function ordinalEnding(position: number): string {
  const isTeen = position % 100 >= 11 && position % 100 <= 13;
  return (!isTeen && ['st', 'nd', 'rd'][(position % 10) - 1]) || 'th';
}

export const ordinalPhrase = (position: number): Phrase => {
  const word = ordinalWords[position - 1];
  return word ? phraseOf(word) : phraseOf(`{}${ordinalEnding(position)}`, position);
};

/** One of several: the second to last button. */
export function countedPhrase(position: number, ascending: boolean, thing: Phrase): Phrase {
  if (position < 1) return thing;
  if (ascending) return say`${ordinalPhrase(position)} ${thing}`;
  return position === 1 ? say`last ${thing}` : say`${ordinalPhrase(position)} to last ${thing}`;
}

export const humanizeSnippet = (invariantId: string | undefined, snippet: NamedSnippet | undefined): string =>
  inEnglish(snippetPhrase(invariantId, snippet));

export function snippetPhrase(invariantId: string | undefined, snippet: NamedSnippet | undefined): Phrase {
  const kind = `${invariantId ? 'reusable' : 'one-time'} JavaScript snippet`;
  if (invariantId && !snippet) return say`${phraseOf(kind)} (DELETED: ${invariantId})`;
  return snippet?.name ? phraseOf(`${kind} {}`, quoted(compactWhitespace(snippet.name))) : phraseOf(kind);
}
