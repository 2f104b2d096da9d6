import type { DatabaseQueryResultSet } from '../../../api/models/index.ts';
import { safelyGeneratePatternPreview, type TemplateVariables } from '../../../model/page/template/index.ts';
import { holds } from '../answers/judge.ts';
import type { CheckRow } from '../answers/row-values.ts';
import { valueAt } from './result-cell.ts';

export type Outcome = 'success' | 'failure' | 'no_target' | 'no_results';

/** Whether the check would pass with the current result, and what that has at its place. */
export function testQueryAssertion(
  row: CheckRow,
  result: DatabaseQueryResultSet | undefined,
  variables: TemplateVariables,
): { outcome: Outcome; actual?: unknown } {
  if (!result) return { outcome: 'no_results' };
  if (!row.target) return { outcome: 'no_target' };
  const actual = valueAt(
    result,
    row.source?.value ?? '',
    safelyGeneratePatternPreview(row.target, variables) ?? '',
  );
  const isThere = actual !== undefined && actual !== null;
  return { outcome: isThere && holds(row, actual, variables) ? 'success' : 'failure', actual };
}
