import type { MobileElementAttributes } from '../../model/page/index.ts';
import type { Screen, ScreenFinding } from './find-element.ts';
import { labelIn } from './labels.ts';
import { isSaidOfSame } from './other-words.ts';
import { toLines, toParts, wordsOf } from './row-texts.ts';
import type { RowReader } from './rows.ts';

const wordsIn = ({ text, contentDesc, label }: MobileElementAttributes) =>
  String(text ?? contentDesc ?? label ?? '');

/**
 * Who checks the status of an order means what stands behind "Status", whatever it says, and no "Paid" elsewhere. `usual`:
 * what is found by its words, as a button is. `search` finds it by the signs that it is given.
 */
export function findValue(
  wanted: MobileElementAttributes,
  besideIt: string | undefined,
  { rows, labelsOf }: Screen,
  usual: ScreenFinding,
  search: (signs: MobileElementAttributes) => ScreenFinding,
): ScreenFinding {
  const { text: _, contentDesc: __, label, name, value: ___, inner: ____, ...others } = wanted;
  const said = wordsIn(wanted);
  const labelledBy = labelIn(said) ?? besideIt;
  const value = search({ ...others, ...(name !== label && { name }), ...(labelledBy && { labelledBy }) });
  const isFound = 'element' in usual;
  const isPressed = isFound && rows.buttonAround(usual.element) !== undefined;
  if ('element' in value && !(isFound && (value.isGuess || isPressed))) {
    return { ...value, isGuess: value.isGuess === true && !isSaidOfSame(said, wordsOf(value.element)) };
  }
  if (!labelledBy || 'missing' in usual) return usual;
  const labels = isFound && labelsOf(usual.element);
  const mayBeIt = labels && (!labels.length || labels.includes(labelledBy));
  return mayBeIt ? usual : { missing: true };
}

/** "Status, Paid" is another text with another status. Of a row that says more, its name is enough. */
const mostTexts = 2;

export function withOwnWords(
  wanted: MobileElementAttributes,
  finding: ScreenFinding,
  rows: RowReader,
): ScreenFinding {
  if (!('element' in finding)) return finding;
  const { content = [wordsIn(wanted)] } = wanted as { content?: string[] };
  const said = rows.textsIn([finding.element]);
  const isSame =
    content.flatMap(toParts).flatMap(toLines).length > mostTexts ||
    content.every(text => said.includes(text));
  return isSame ? finding : { ...finding, hasChanged: true };
}
