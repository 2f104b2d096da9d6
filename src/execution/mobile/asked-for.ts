import { isDayFromNow } from '../../find/recognition/words/dates.ts';
import { fieldsOf, type MobileElementAttributes } from '../../model/page/index.ts';
import type { PageSourceElement } from '../../model/page/page-source.ts';
import type { ScreenFinding } from './find-element.ts';
import { labelIn } from './labels.ts';
import type { Screen } from './likeness.ts';
import { isSaidOfSame } from './other-words.ts';
import { toLines, toParts, wordsOf } from './row-texts.ts';
import type { RowReader, ScreenRow } from './rows.ts';
import { formOf, isDay, isLasting, isMeasure, isState } from './states.ts';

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
  const { label, name } = wanted;
  const said = wordsIn(wanted);
  const labelledBy = labelIn(said) ?? besideIt;
  const signs = {
    ...withoutOwnWords(wanted),
    ...(name !== label && { name }),
    ...(labelledBy && { labelledBy }),
    ...(formOf(said) && { form: formOf(said) }),
  };
  const found = search(signs);
  // All messages under fields may have one id.
  const isOfOtherField = (element: PageSourceElement) =>
    labelsOf(element).some(({ isField, text }) => isField && text !== labelledBy);
  const isOther = labelledBy !== undefined && 'element' in found && isOfOtherField(found.element);
  const value: ScreenFinding = isOther ? { missing: true } : found;
  const isNamed = 'element' in value && !value.isOnlyInPlace;
  if (!('element' in usual)) {
    const isSame = 'element' in value && (isNamed || isSaidOfSame(said, wordsOf(value.element)));
    return isSame ? value : labelledBy && 'alike' in usual ? { missing: true } : usual;
  }
  // Where a tab counts nothing any more, its name is left.
  const isOnlyName = ((wanted.inner ?? []) as string[]).includes(wordsOf(usual.element));
  if (isOnlyName) return { missing: true };
  if (rows.buttonAround(usual.element) !== undefined) return usual;
  // What stood by itself, such as a message, is not said by an entry of a list.
  const isInEntry = (row: ScreenRow) => {
    const list = row.parts[0]?.xpath.replace(/[^/]*$/, '') ?? '';
    return row.name.length > 0 && !rows.saysName(usual.element, row) && !wanted.xpath?.startsWith(list);
  };
  const stoodAlone = !isNamed && wanted.xpath !== undefined && wanted.ancestor === undefined;
  if (stoodAlone && rows.listedAround(usual.element).some(isInEntry)) return { missing: true };
  const labels = labelsOf(usual.element);
  // Under the same title something else may have come before it.
  const isText = isNamed && !labels.length && labelsOf(value.element).some(({ isTitle }) => isTitle);
  if (isNamed && !isText) return value;
  const mayBeIt =
    !labelledBy || !labels.length || labels.some(({ text, isTitle }) => isTitle || text === labelledBy);
  return mayBeIt ? usual : { missing: true };
}

const ownWords = ['text', 'contentDesc', 'label', 'name', 'value', 'inner'];

/** Its row is known by what the others say. */
function withoutOwnWords({ ancestor, ...wanted }: MobileElementAttributes): MobileElementAttributes {
  const { alsoSaid = [], isAnyNeeded, called = [], ...row } = fieldsOf(ancestor);
  const isOfOthers = (text: string) => text !== wordsIn(wanted);
  const [others, names] = [alsoSaid, called].map(texts => texts.filter(isOfOthers));
  return {
    ...Object.fromEntries(Object.entries(wanted).filter(([key]) => !ownWords.includes(key))),
    ...(ancestor !== undefined && {
      ancestor: {
        ...row,
        ...(called.length && { called: names.length ? names : called }),
        ...(others.length && { alsoSaid: others, isAnyNeeded }),
      },
    }),
  };
}

/** "Status, Paid" is another text with another status. Of a row that says more, its name is enough. */
const mostTexts = 2;
/** "Inbox, 3" and "Ann, Yesterday" */
const mayPass = (text: string): boolean =>
  isDay(text) || isDayFromNow(text) || (isMeasure(text) && !isLasting(text));
const partsIn = (texts: readonly string[]) => texts.flatMap(toParts).flatMap(toLines);

export function withOwnWords(
  wanted: MobileElementAttributes,
  finding: ScreenFinding,
  rows: RowReader,
): ScreenFinding {
  if (!('element' in finding)) return finding;
  const { content = [wordsIn(wanted)], called = [] } = wanted as { content?: string[]; called?: string[] };
  const now = partsIn(rows.textsIn([finding.element]));
  const parts = partsIn(content);
  const name = called.join(' ');
  // "Mum See you at 7" has but a blank behind the name.
  const rest = parts[0]?.startsWith(`${name} `) ? parts[0].slice(name.length + 1) : '';
  const before = rest ? [name, rest, ...parts.slice(1)] : parts;
  const saysMore = before.length > mostTexts || (rest !== '' && !isState(rest) && !isMeasure(rest));
  const isSame = saysMore || before.every(text => now.includes(text) || mayPass(text));
  return { ...finding, hasChanged: !isSame };
}
