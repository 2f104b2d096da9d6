import { once } from '../../find/recognition/row-lists.ts';
import type { PageSourceElement, PageSourceElementsMap } from '../../model/page/page-source.ts';
import { type Saying, wordsOf } from './row-texts.ts';
import type { RowReader } from './rows.ts';
import { isMeasure, isState } from './states.ts';

/** "Status: Paid" */
const inOneText = /^(\S[^:：\n]*)(?::\s|：)\s*\S/;
export const labelIn = (text: string): string | undefined => inOneText.exec(text)?.[1];

/** How much of a value it is: "Paid" may be what a sum is called. */
const valueIn = ({ text }: Saying): number => (isMeasure(text) ? 2 : Number(isState(text)));
const mayLabel = (label: Saying, own: Saying): boolean => !valueIn(label) || valueIn(label) < valueIn(own);

const endOf = ({ y, height }: PageSourceElement): number => y + height;
const isOnLineOf = (one: PageSourceElement, other: PageSourceElement): boolean =>
  Math.abs(one.y + endOf(one) - other.y - endOf(other)) < Math.min(one.height, other.height);
const isInColumnOf = (one: PageSourceElement, other: PageSourceElement): boolean =>
  one.x < other.x + other.width && other.x < one.x + one.width;

/**
 * Tells what a text is the value of: what stands before it on its line, or next to it in its column. Many apps put no box
 * around the two.
 */
export function createLabelReader(elements: PageSourceElementsMap, rows: RowReader) {
  const screen = Object.values(elements).filter(({ vornMetadata }) => vornMetadata.parentId === undefined);
  let all: Saying[] | undefined;
  const rowAround = (element: PageSourceElement) => rows.listedAround(element)[0]?.parts;

  /** The nearest text over it, or under it, and how far that is. */
  function nextTo({ element }: Saying, texts: readonly Saying[], isOver: boolean) {
    const gapTo = (other: PageSourceElement) =>
      isOver ? element.y - endOf(other) : other.y - endOf(element);
    const [nearest] = texts
      .filter(other => isInColumnOf(other.element, element) && !isOnLineOf(other.element, element))
      .map(saying => ({ saying, gap: gapTo(saying.element) }))
      .filter(({ gap }) => gap >= 0)
      .sort((a, b) => a.gap - b.gap);
    return nearest ?? { saying: undefined, gap: Infinity };
  }

  function besideIt(element: PageSourceElement): string | undefined {
    all ??= rows.labelsOf(screen).filter(({ label }) => label);
    const texts = all.filter(each => rowAround(each.element) === rowAround(element));
    const own = texts.find(each => each.element === element);
    if (!own) return undefined;
    const before = texts.slice(0, texts.indexOf(own)).filter(each => isOnLineOf(each.element, element));
    const first = before.findIndex(each => mayLabel(each, own));
    if (first >= 0) return [before[first]!.text, before.length - first].join(' ').replace(/ 1$/, '');
    const [over, under] = [true, false].map(isOver => nextTo(own, texts, isOver));
    const isValue = valueIn(own) > 0;
    const { saying: nearest } = isValue && under!.gap < over!.gap ? under! : over!;
    if (!nearest) return undefined;
    if (nearest === under!.saying) return mayLabel(nearest, own) ? nearest.text : undefined;
    const above = nextTo(nearest, texts, true);
    const isFirst = above.gap > over!.gap || valueIn(above.saying!) > 0;
    const isValueOfIt = isValue ? mayLabel(nearest, own) : over!.gap <= under!.gap && valueIn(nearest) < 2;
    return isFirst && isValueOfIt ? nearest.text : undefined;
  }

  return once((element: PageSourceElement): string[] =>
    [labelIn(wordsOf(element)), besideIt(element)].filter(label => label !== undefined),
  );
}
