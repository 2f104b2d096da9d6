import { encodeSingleKey, humanizeKeys } from '../../../model/steps/index.ts';
import type { KeyPress } from '../../../model/steps/script/index.ts';

/** Keys as one text: "abc[ENTER]". */
export const toKeyString = (presses: readonly KeyPress[]): string =>
  humanizeKeys(presses.map(({ key }) => key))
    .map(inBrackets)
    .join('');

const inBrackets = (name: string): string => (/^\w{2,}$/.test(name) ? `[${name}]` : name);

/** An empty pair of brackets is two keys. */
const tokenPattern = /\[[A-Z]+\d*\]|./gsu;

export function readKeyString(keyString: string): KeyPress[] {
  return (keyString.match(tokenPattern) ?? []).map(token => ({ key: encodeSingleKey(token) }));
}

/** What was recorded knows more than its text, such as keys for other platforms: it stays as long as that does. */
export const keysOfString = (keyString: string, recorded: readonly KeyPress[]): KeyPress[] =>
  keyString === toKeyString(recorded) ? [...recorded] : readKeyString(keyString);
