import { removeParentElements } from '../../../model/page/dom/index.ts';
import type { ElementSelector } from '../../../model/page/index.ts';
import { otherNumbers } from './names.ts';
import type { Relative } from './relatives.ts';

export const toElement = ({ element }: Relative): Element => element;

/** Those that people could mistake for it share the page's texts between them. */
export function rivalsAmong(alike: readonly Relative[]): Element[] {
  const sameWords = alike.filter(hasSameWords);
  return (sameWords.length ? sameWords : alike).map(toElement);
}

/** A link and the heading in it are called the same, and are one thing to people. */
export const countApart = (relatives: readonly Relative[]): number =>
  removeParentElements(relatives.map(toElement)).length;

export interface Namesakes {
  /** How many were called the same, and which of them it was. */
  place: number;
  count?: number;
  /** How many had at least a similar name. */
  alike: number;
  /** How many had the same words in their names. */
  sameWords: number;
  /** What stood around it told it from the others. */
  isTold: boolean;
}

export function readNamesakes({ namesakes = '' }: ElementSelector): Namesakes {
  const [place = 0, count, alike = 1, sameWords = alike] = namesakes
    .split('/')
    .filter(part => part !== equalAround)
    .map(Number);
  return {
    place,
    ...(count && { count }),
    alike,
    sameWords,
    isTold: !namesakes.endsWith(equalAround),
  };
}

export const hasSameWords = ({ likeness = 1 }: Relative): boolean => likeness >= otherNumbers;

/** The mark of an element that is told from others of its name by its place only. */
export const equalAround = 'equal';
