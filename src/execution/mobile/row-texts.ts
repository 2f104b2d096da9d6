import { once } from '../../find/selectors/once.ts';
import {
  ancestorsOf,
  isSwitch,
  type PageSourceElement,
  type PageSourceElementsMap,
} from '../../model/page/page-source.ts';
import { isDay, isMeasure, isState } from './states.ts';

/** Fields say what somebody has entered. */
const fields = /(EditText|TextField)$/;
/** What may be read out as a whole, with all that it holds. */
const boxes = /(Cell|Other|Layout|ViewGroup|\.View|Button|Switch)$/;
const fewestParts = 3;
/** A box that says so much of what is said in it reads it out. */
const readOut = 0.6;
/** Pictures from a font. */
const glyphs = /^[\p{Co}\s]*$/u;

/** Some apps describe a whole row in one element, line by line. */
export const toLines = (text: string): string[] =>
  text
    .split('\n')
    .map(line => line.trim())
    .filter(Boolean);

/** What the element itself shows, or is called for those who cannot see it. A switch shows whether it is on. */
export const wordsOf = ({
  type,
  text,
  value,
  'content-desc': description,
  label,
}: PageSourceElement): string =>
  [isSwitch(type) ? '' : text, type === 'XCUIElementTypeTextView' ? value : '', description, label]
    .map(words => String(words ?? ''))
    .find(words => !glyphs.test(words)) ?? '';

/** "Mum, See you at 7" or "Mum. See you at 7", but not "Dr. Weiss". */
export const toParts = (text: string): string[] => text.split(/, |(?<=[\p{L}\p{N}]{3})\. /u);

const measured = /\p{Sc}|\d:\d\d|\d \p{Ll}{3}/u;

/** Some apps put but a blank between what a row says: "Evening 31 songs", "Savings £ 8,000.00". */
function withMeasureApart(text: string): string {
  const starts = [...text.matchAll(/(?<=\p{L}[^\s,]*|\d) (?=[\p{Sc}\p{N}][^,\n]*$)/gu)].map(
    ({ index }) => index,
  );
  const start = starts.findLast(at => measured.test(text.slice(at)) && isMeasure(text.slice(at + 1)));
  return start === undefined ? text : `${text.slice(0, start)},${text.slice(start)}`;
}

const fewestWords = 3;
/** "Kay Garland", "Walk the dog", "Order #1044", "12 Mill Lane" */
const beginning =
  /^(?:\p{N}+\s)?[\p{L}\p{N}][^\s,]*(?:\s(?:[\p{Lu}\p{Lo}][^\s,]*|#\S+))?(?:\s\p{Ll}[^\s,]*)*(?=\s)/u;

/** The name that a row begins with, where nothing but blanks stands between all that is said of it. */
function withNameApart(element: PageSourceElement): string {
  const { type, vornMetadata } = element;
  const text = wordsOf(element);
  const isWhole = type.endsWith('Other') && !vornMetadata.childrenIds.length && !/, |\n/.test(text);
  const [name = ''] = (isWhole && text.split(' ').length >= fewestWords && beginning.exec(text)) || [];
  const last = name.slice(name.lastIndexOf(' ') + 1);
  const own = last !== name && isState(last) ? name.slice(0, -last.length - 1) : name;
  return own ? `${own}\n${text.slice(own.length + 1)}` : text;
}

/** A row may be read out as one sentence, too: "Mum, See you at 7, 09:40", "Kitchen, Off", "Adults: 2" or "10:30: Dentist". */
function splitWords(element: PageSourceElement): string[] {
  const said = withNameApart(element).replace(/: (?=\d{1,2}$)|(?<=^\P{L}*\d[:.]\d\d): /u, '\n');
  const parts = boxes.test(element.type) ? toParts(withMeasureApart(said)) : [];
  const [, detail] = parts;
  // "Garland, Kay" is one name, "Van 5, Kay" is none, and "Ticket, Single" has the value "Single".
  const isValue = detail !== undefined && detail === element.value;
  const isOneText =
    !detail ||
    isDay(said) ||
    (parts.length < fewestParts && !isValue && !parts.some(isState) && !/\p{N}/u.test(said));
  return (isOneText ? [said] : parts).flatMap(toLines);
}

export interface Saying {
  text: string;
  element: PageSourceElement;
  /** The same in each row, where its rows are built alike. */
  place: string;
  /** What people see, and not what a picture is called for those who don't. */
  isShown: boolean;
  /** Somebody has typed it. */
  isTyped: boolean;
  /** The text stands on something to press inside of the row. */
  isPressed: boolean;
  /** What says this text alone. */
  label: PageSourceElement | undefined;
}

export type TextReader = ReturnType<typeof createTextReader>;

/** Who says what on one screen. */
export function createTextReader(elements: PageSourceElementsMap) {
  const around = once((element: PageSourceElement) => ancestorsOf(element, elements));
  const childrenOf = (element: PageSourceElement): PageSourceElement[] =>
    element.vornMetadata.childrenIds.flatMap(id => elements[id] ?? []);
  const partsIn = (element: PageSourceElement): PageSourceElement[] => [
    element,
    ...childrenOf(element).flatMap(partsIn),
  ];

  /** What it says, but for what is said in it again. */
  const linesOf = once((element: PageSourceElement): readonly string[] => {
    const said = wordsOf(element);
    const again = (said ? childrenOf(element).flatMap(linesIn) : []).filter(text => said.includes(text));
    return again.length && again.join(' ').length >= readOut * said.length ? [] : splitWords(element);
  });
  const linesIn = once((element: PageSourceElement): readonly string[] => [
    ...new Set([...linesOf(element), ...childrenOf(element).flatMap(linesIn)]),
  ]);

  /** A button, and no row that can be pressed: it may say how many, but not more, and holds nothing to press by itself. */
  const isPressed = once((element: PageSourceElement): boolean => {
    if (!element.type.endsWith('Button') && element.clickable !== 'true') return false;
    const lines = linesIn(element);
    const isShort = lines.length < fewestParts && lines.filter(text => !isMeasure(text)).length < 2;
    return isShort && !partsIn(element).some(part => part !== element && part.clickable === 'true');
  });

  /** In reading order. What a button says is not about its row, unless the row is a button. */
  function sayingsIn(row: readonly PageSourceElement[]): Saying[] {
    const all = row.flatMap((part, at) =>
      partsIn(part).flatMap(element => {
        const isTyped = fields.test(element.type);
        if (isTyped && (!element.text || element.text === element.hint)) return [];
        const pressed = [element, ...around(element)].find(each => each !== part && isPressed(each));
        const isInside = pressed?.xpath.startsWith(part.xpath) ?? false;
        const id = String(element['resource-id'] ?? '');
        return linesOf(element).map((text, line) => ({
          text,
          element,
          place: [id || `${at}${element.xpath.slice(part.xpath.length)}`, line].join(' '),
          isTyped,
          isShown: Boolean(element.text) || !(element['content-desc'] || element.type.endsWith('Image')),
          isPressed: isInside || (row.length > 1 && isPressed(part)),
          label: linesOf(element).length === 1 ? element : undefined,
        }));
      }),
    );
    const own = all.filter(({ isTyped }) => !isTyped);
    // Notes that can be ticked off are written in fields.
    const isTold = own.some(({ isShown, isPressed }) => isShown && !isPressed);
    return own.length && !isTold ? all : own;
  }

  return { around, childrenOf, partsIn, linesOf, linesIn, sayingsIn, isPressed };
}
