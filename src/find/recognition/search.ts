import type { ElementSelector } from '../../model/page/index.ts';
import type { CodeComparison } from './element/codes.ts';
import { nearlySameNames } from './element/names.ts';
import type { Namesakes } from './element/namesakes.ts';
import type { Relative } from './element/relatives.ts';
import type { RowComparison } from './rows/verdict.ts';

export interface Candidate extends Relative {
  codes: CodeComparison;
}

/** What is known before anybody is chosen. */
export interface Search {
  recorded: ElementSelector;
  then: Namesakes;
  candidates: readonly Candidate[];
  /** Those of them that belong to another row: none is the recorded one. */
  others: ReadonlySet<Candidate>;
  /** In their order on the page. */
  namesakes: readonly Candidate[];
  /** Those in the recorded row whose names are the most like the recorded one, where each row may have one. */
  inItsRow: readonly Candidate[];
  /** The only one in the page that is for the same, such as to send the form. */
  ofKind: Element | undefined;
  compareRow: (element: Element) => RowComparison;
}

export const isNearlyNamesake = ({ likeness = 1 }: Relative): boolean => likeness >= nearlySameNames;

/** What is done in another row is done to somebody else. */
export const belongsToOther = (row: RowComparison, { kept, changed }: CodeComparison): boolean =>
  row === 'other' || (row === 'gone' && kept <= changed);

export const findOnlyOf = ([only, another]: readonly Candidate[]): Candidate | undefined =>
  another ? undefined : only;
