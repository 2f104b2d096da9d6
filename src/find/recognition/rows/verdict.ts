/** How the row of an element compares with the recorded one. */
export type RowComparison =
  /** It is called the same, or none was recorded. */
  | 'same'
  /** A slip of the pen in its name was mended, or it has one of its names still, and another beside it. */
  | 'mended'
  /** There are no rows any more, or it had no name and stands elsewhere: nobody could tell. */
  | 'unclear'
  /** Nothing is called any more as the recorded one was. */
  | 'gone'
  /** The recorded one is still there, or this one was there already. */
  | 'other';

export const isSameRow = (row: RowComparison): boolean => row === 'same' || row === 'mended';
