/** Texts (element text, slot text, label text) are cut to this many UTF-16 units. */
export const MAX_SELECTOR_INNER_TEXT_LENGTH = 300;

/** What stands for a value that nobody may see. */
export const HIDDEN_VALUE = '************';

/** Wider than `\s`: pages also hide zero-width and control characters in their texts. */
const whitespaceRuns =
  /[\t\n\v\f\r \u0085\u00a0\u1680\u180e\u2000-\u200d\u2028\u2029\u202f\u205f\u2060\u3000\ufeff]+/g;

type MaybeText = string | null | undefined;

export function compactWhitespace(text: string): string;
export function compactWhitespace(text: MaybeText): string | undefined;
export function compactWhitespace(text: MaybeText): string | undefined {
  return text?.replace(whitespaceRuns, ' ').trim();
}

/** Compacted, cut, and with double quotes escaped; the cut comes first, so quotes can make it longer. */
export function formatText(text: string): string;
export function formatText(text: MaybeText): string | undefined;
export function formatText(text: MaybeText): string | undefined {
  return normalizeText(text)?.replaceAll('"', '\\"');
}

export function normalizeText(text: string, truncate?: boolean): string;
export function normalizeText(text: MaybeText, truncate?: boolean): string | undefined;
export function normalizeText(text: MaybeText, truncate = true): string | undefined {
  const compact = compactWhitespace(text);
  return truncate ? truncateText(compact, MAX_SELECTOR_INNER_TEXT_LENGTH) : compact;
}

/** The first UTF-16 units. A character of two units, such as an emoji, is never cut in half: services refuse halves. */
export function truncateText(text: string, length: number): string;
export function truncateText(text: MaybeText, length: number): string | undefined;
export function truncateText(text: MaybeText, length: number): string | undefined {
  if (!text || text.length <= length) return text ?? undefined;
  return text.slice(0, isFirstHalf(text.charCodeAt(length - 1)) ? length - 1 : length);
}

const isFirstHalf = (unit: number): boolean => unit >= 0xd800 && unit <= 0xdbff;
