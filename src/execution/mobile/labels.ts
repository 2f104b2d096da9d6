import { once } from '../../find/selectors/once.ts';
import type { PageSourceElement, PageSourceElementsMap } from '../../model/page/page-source.ts';
import { isField } from './likeness.ts';
import { type Saying, wordsOf } from './row-texts.ts';
import type { RowReader } from './rows.ts';
import { isMeasure, isState } from './states.ts';

/** "Status: Paid" */
const inOneText = /^(\S[^:：\n]*)(?::\s|：)\s*\S/;
export const labelIn = (text: string): string | undefined => inOneText.exec(text)?.[1];

/** "AB-1044-X" */
const code = /^\S*\d\S*$/;

/** How much of a value it is: "Paid" may be what a sum is called. */
const valueIn = ({ text }: Saying): number =>
  isMeasure(text) ? 2 : Number(isState(text) || code.test(text));
const mayLabel = (label: Saying, own: Saying): boolean => !valueIn(label) || valueIn(label) < valueIn(own);

export interface Label {
  text: string;
  /** What stands under it may have another one next time, and still be the same text. */
  isTitle: boolean;
  /** A field, which says what was wrong with it. */
  isField?: boolean;
}

const leastLarger = 1.1;
const isLarger = ({ element: one }: Saying, { element: other }: Saying): boolean =>
  one.height > leastLarger * other.height;
/** A text of two lines is no larger. */
const mostLarger = 1.7;
const hasOtherSize = (one: Saying, other: Saying): boolean =>
  [one.element.height / other.element.height, other.element.height / one.element.height].some(
    ratio => ratio > leastLarger && ratio < mostLarger,
  );

/** Whatever somebody has typed there. */
const nameOf = (field: PageSourceElement): string | undefined =>
  ['hint', 'placeholderValue', 'content-desc', 'label'].map(name => String(field[name] ?? '')).find(Boolean);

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
  const fields = Object.values(elements).filter(({ type }) => isField({ type }));
  let all: Saying[] | undefined;
  const textsOfScreen = () => (all ??= rows.labelsOf(screen).filter(({ label }) => label));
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

  /** A text is told from the next entry of a list by its size, or by standing closer to what it belongs to. */
  function titleOver(own: Saying, texts: readonly Saying[]): Label | undefined {
    const [over, under] = [true, false].map(isOver => nextTo(own, texts, isOver));
    const title = over!.saying;
    if (!title || valueIn(title) > 1) return undefined;
    const above = nextTo(title, texts, true);
    const isAlone = !texts.some(each => each !== title && isOnLineOf(each.element, title.element));
    const isCloser = under!.saying
      ? over!.gap < under!.gap
      : above.saying !== undefined && !hasOtherSize(above.saying, title);
    const isOfIt = hasOtherSize(title, own) ? over!.gap <= under!.gap : isCloser;
    return isAlone && above.gap > over!.gap && isOfIt
      ? { text: title.text, isTitle: isLarger(title, own) }
      : undefined;
  }

  /** The text that stands right over a field without a name. */
  function titleOf(field: PageSourceElement): string | undefined {
    const gapTo = ({ element }: Saying) => field.y - endOf(element);
    const isOver = (title: Saying) =>
      isInColumnOf(title.element, field) && gapTo(title) >= 0 && gapTo(title) < title.element.height;
    return textsOfScreen()
      .filter(isOver)
      .sort((a, b) => gapTo(a) - gapTo(b))[0]?.text;
  }

  /** What stands right under a field, and is no label of the next one, says what is wrong with it. */
  function fieldOver(element: PageSourceElement): Label | undefined {
    if (!rows.isOnlyText(element)) return undefined;
    const inColumn = fields.filter(field => isInColumnOf(field, element));
    const gapTo = (field: PageSourceElement) => Math.abs(element.y - endOf(field));
    // Entries below a search stand as close to each other.
    const isInList = (gap: number) =>
      !fields.some(field => rowAround(field) === rowAround(element)) &&
      textsOfScreen().some(({ element: { y } }) => y >= endOf(element) && y - endOf(element) <= gap);
    const isOver = (field: PageSourceElement) => gapTo(field) < element.height && !isInList(gapTo(field));
    const field = inColumn.find(isOver);
    const next = inColumn.find(({ y }) => y >= endOf(element) && y - endOf(element) < element.height);
    const isLabel = next && [undefined, wordsOf(element)].includes(nameOf(next));
    const text = field && !isLabel && (nameOf(field) ?? titleOf(field));
    return text ? { text, isTitle: false, isField: true } : undefined;
  }

  function besideIt(element: PageSourceElement): Label | undefined {
    const texts = textsOfScreen().filter(each => rowAround(each.element) === rowAround(element));
    const own = texts.find(each => each.element === element);
    if (!own) return undefined;
    const line = texts.filter(each => each !== own && isOnLineOf(each.element, element));
    // Names side by side, such as the heads of columns, are no values of each other.
    if (!valueIn(own) && line.length > 1) return undefined;
    const before = line.filter(each => texts.indexOf(each) < texts.indexOf(own));
    const label = before.find(each => mayLabel(each, own));
    if (label) {
      const count = before.length - before.indexOf(label);
      // What is said of Bob next is "Bob 2".
      return { text: count > 1 ? `${label.text} ${count}` : label.text, isTitle: false };
    }
    if (!isMeasure(own.text) && !isState(own.text)) return line.length ? undefined : titleOver(own, texts);
    const [over, under] = [true, false].map(isOver => nextTo(own, texts, isOver));
    const isUnder = under!.gap < over!.gap;
    const { saying: nearest } = isUnder ? under! : over!;
    // A figure may stand over what it counts.
    if (!nearest || !mayLabel(nearest, own) || (isUnder && !isMeasure(own.text))) return undefined;
    return { text: nearest.text, isTitle: !isUnder && isLarger(nearest, own) };
  }

  return once((element: PageSourceElement): Label[] => {
    const text = labelIn(wordsOf(element));
    return [text ? { text, isTitle: false } : [], fieldOver(element) ?? besideIt(element) ?? []].flat();
  });
}
