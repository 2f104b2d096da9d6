import { compactWhitespace, normalizeText, truncateText } from '../../model/page/index.ts';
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

/** A text in quotes, its variables under the names that users see. */
export function humanizeText(text: string): string {
  const shown = text.replaceAll('{{@web.defaults.', '{{@app.').replaceAll('{{@user.', '{{@');
  return `"${humanizeValue(normalizeText(shown), quotedTextLimit).replaceAll('"', '\\"')}"`;
}

/** Counts from the start when ascending, otherwise from the end. */
export function humanizeOrdinal(position: number, ascending = false): string {
  if (position < 1) return '';
  if (position === 1 && !ascending) return 'last';
  return (ordinalWords[position - 1] ?? numberedOrdinal(position)) + (ascending ? '' : ' to last');
}

/** As in 1st, 12th and 22nd. */
export function numberedOrdinal(position: number): string {
  const isTeen = position % 100 >= 11 && position % 100 <= 13;
  const ending = isTeen ? undefined : ['st', 'nd', 'rd'][(position % 10) - 1];
  return `${position}${ending ?? 'th'}`;
}

export function humanizeSnippet(invariantId: string | undefined, snippet: NamedSnippet | undefined): string {
  const name = snippet?.name ? ` "${compactWhitespace(snippet.name)}"` : '';
  if (!invariantId) return `one-time JavaScript snippet${name}`;
  return `reusable JavaScript snippet${snippet ? name : ` (DELETED: ${invariantId})`}`;
}
