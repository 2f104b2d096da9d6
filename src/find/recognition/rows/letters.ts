import { membersOf } from '../../../model/page/dom/index.ts';
import type { Saying } from './sayings.ts';

const bold = 600;
/** Than the other texts of a row. */
const [larger, smaller] = [1.15, 0.9];
/** Browsers write them in another size, which says nothing. */
const ofBrowser = 'button, input, select, textarea, code, kbd, samp, pre';

export interface Letters {
  /** Larger than most of the row, or bold. */
  isLarge: boolean;
  isSmall: boolean;
}

/** How each text of a row is written: its name stands out, whatever its makers call it. */
export function createLetterReader(sayings: readonly Saying[]): (saying: Saying) => Letters {
  const sizes = sayings
    .map(sizeOf)
    .filter(size => size !== undefined)
    .toSorted((a, b) => a - b);
  const middle = sizes[Math.floor((sizes.length - 1) / 2)];
  return saying => {
    const size = sizeOf(saying) ?? middle ?? 0;
    const usual = middle ?? size;
    const isBold = isWritten(saying) && Number(getComputedStyle(saying.part!).fontWeight) >= bold;
    return { isLarge: isBold || size > larger * usual, isSmall: size < smaller * usual };
  };
}

const isWritten = ({ part, isInAttribute }: Saying): boolean => part !== null && !isInAttribute;

const sizeOf = (saying: Saying): number | undefined =>
  isWritten(saying) && !membersOf(saying.part!).matches(ofBrowser)
    ? Number.parseFloat(getComputedStyle(saying.part!).fontSize)
    : undefined;
