import type { DatabaseQueryResultSet } from '../../../api/models/index.ts';
import { literalText } from '../../../model/page/template/index.ts';
import { readQueryAnswer } from '../../../model/steps/index.ts';
import { stringify } from '../../kit/values.ts';

/** A cell of the result that has been chosen. */
export interface ResultCell {
  /** From 0, as the step counts them and the table shows them. */
  row: number;
  column: string;
}

export const targetOf = ({ row, column }: ResultCell): string => `${row}.${column}`;

export const valueAt = (result: DatabaseQueryResultSet | undefined, source: string, target = ''): unknown =>
  result && readQueryAnswer(result as never, source, target);

/** A text of the database, as a check compares with it. */
export const asExpected = (value: unknown): unknown =>
  typeof value === 'string' ? literalText(value) : value;

/** The cell that a target names, if the result has such a column. */
function cellOf(target: string, result: DatabaseQueryResultSet): ResultCell | undefined {
  const [, row, column] = /^\s*(\d+)\.(.*)$/s.exec(target) ?? [];
  const isThere = result.columns?.some(({ name }) => name === column);
  return row !== undefined && column !== undefined && isThere
    ? { row: Number.parseInt(row, 10), column }
    : undefined;
}

interface TargetChange {
  target: string;
  /** What the check compares with from now on. */
  value?: unknown;
  /** What the table shows as chosen from now on. */
  cell?: ResultCell;
}

/**
 * What a new target of a check brings with it. The expected value follows as long as it is what the last chosen cell
 * says: nobody has typed it.
 */
export function changeQueryTarget(
  target: string,
  expected: unknown,
  result: DatabaseQueryResultSet | undefined,
  selected: ResultCell | undefined,
): TargetChange {
  const cell = result && cellOf(target, result);
  if (!cell) return { target };
  const valueIn = (place: ResultCell) => asExpected(valueAt(result, 'result', targetOf(place)));
  const follows = selected && stringify(expected) === stringify(valueIn(selected));
  return { target, cell, ...(follows && { value: valueIn(cell) }) };
}
