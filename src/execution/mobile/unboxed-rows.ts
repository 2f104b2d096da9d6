import type { PageSourceElement } from '../../model/page/page-source.ts';

/** Two texts of one size are as high but for this share. */
const mostUneven = 0.1;

/** So many, each with the same kinds of buttons, are rows whatever these say. */
const enoughRows = 3;

interface PartReader {
  isButton(part: PageSourceElement): boolean;
  /** One text, or several, with nothing to press. */
  isLabel(part: PageSourceElement): boolean;
  kindOf(part: PageSourceElement): string;
  /** What can be done with each row. */
  wordsOf(button: PageSourceElement): string;
}

const haveOneSize = (a: PageSourceElement, b: PageSourceElement): boolean =>
  Math.abs(a.height - b.height) < mostUneven * a.height;

/** How much of the two lies side by side. */
const overlapOf = (a: PageSourceElement, b: PageSourceElement | undefined): number =>
  b ? Math.max(0, Math.min(a.y + a.height, b.y + b.height) - Math.max(a.y, b.y)) : 0;

/** Whether buttons stand before the texts of their rows, such as boxes to tick. */
function comeFirst(parts: readonly PageSourceElement[], buttons: readonly PageSourceElement[]): boolean {
  const votes = buttons.map(button => {
    const at = parts.indexOf(button);
    return Math.sign(overlapOf(button, parts[at + 1]) - overlapOf(button, parts[at - 1]));
  });
  const sum = votes.reduce<number>((all, vote) => all + vote, 0);
  return sum ? sum > 0 : buttons[0] === parts[0] && buttons.at(-1) !== parts.at(-1);
}

/**
 * The rows of a list that has no box around any of them, where each has something to press: that tells where one ends, whatever
 * they say, and though the edge of the screen may have cut off the name of the first. Nothing where there are none.
 */
export function findUnboxedRows(
  parts: readonly PageSourceElement[],
  { isButton, isLabel, kindOf, wordsOf }: PartReader,
): PageSourceElement[][] {
  const isPlain = (part: PageSourceElement) => isButton(part) || isLabel(part);
  const buttons = parts.filter(isButton);
  if (buttons.length < 2) return [];
  const areFirst = comeFirst(parts, buttons);
  const groups: PageSourceElement[][] = [];
  for (const [at, part] of parts.entries()) {
    // Such as an advertisement among them.
    if (!isPlain(part)) continue;
    const before = parts[at - 1];
    const isNew =
      !before ||
      !isPlain(before) ||
      (buttons.includes(part) === areFirst && buttons.includes(before) !== areFirst);
    if (isNew) groups.push([]);
    groups.at(-1)!.push(part);
  }
  const rows = groups.filter(group => group.some(isButton) && group.some(isLabel));
  // "Follow" may be "Following" in some rows.
  const toldBy = rows.length < enoughRows ? wordsOf : kindOf;
  const pressed = new Set(rows.map(row => row.filter(isButton).map(toldBy).join('\n')));
  if (rows.length < 2 || pressed.size > 1 || rows.length <= parts.filter(part => !isPlain(part)).length)
    return [];
  return areFirst ? rows : rows.map(row => withoutTitle(row, rows));
}

/** What stands above some rows is written in another size: without it a row has the sizes of another one. */
function withoutTitle(
  row: PageSourceElement[],
  rows: readonly (readonly PageSourceElement[])[],
): PageSourceElement[] {
  const isLike = (other: readonly PageSourceElement[]) =>
    other.length <= row.length &&
    other.every((part, at) => haveOneSize(part, row[row.length - other.length + at]!));
  const alike = rows.filter(other => other !== row && isLike(other)).map(({ length }) => length);
  if (alike.length) {
    const start = row.length - Math.max(...alike);
    return row.slice(0, start).some(part => !haveOneSize(part, row[start]!)) ? row.slice(start) : row;
  }
  const begin = rows.map(([first]) => first!);
  const usual = begin.toSorted((a, b) => countLike(b, begin) - countLike(a, begin))[0]!;
  return row.slice(
    Math.max(
      0,
      row.findIndex(part => haveOneSize(part, usual)),
    ),
  );
}

const countLike = (part: PageSourceElement, all: readonly PageSourceElement[]): number =>
  all.filter(other => haveOneSize(part, other)).length;
