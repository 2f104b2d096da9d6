import type { PostmanUrl } from './types.ts';
import { unbuilt } from './unbuilt.ts';

/** Takes an address apart as the collection format does. `raw` stays as it was typed. */
export function parseUrl(_text: string): PostmanUrl {
  return unbuilt('parseUrl');
}

/** The address that the record's parts make, without the query rows that are disabled or empty. */
export function urlText(_url: PostmanUrl | string | undefined): string {
  return unbuilt('urlText');
}

/**
 * What leaving the address field writes: the typed text taken apart, with what only the table knows carried over from
 * the record before (disabled and empty rows, descriptions, values of path variables). The same record when the text
 * is the one that it had.
 */
export function urlAfterTyping(_before: PostmanUrl | undefined, _text: string): PostmanUrl {
  return unbuilt('urlAfterTyping');
}

/** What a change of the query table writes to `raw`; the record's own `raw` when it has neither host nor path. */
export function rawAfterQueryChange(_url: PostmanUrl): string {
  return unbuilt('rawAfterQueryChange');
}
