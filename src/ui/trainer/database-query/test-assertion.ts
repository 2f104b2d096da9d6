/*
 * Judges one check row against the latest result set, for display beside the row. The target's
 * pattern is filled in first, the value is then looked up in the result, and `useOutcome` compares
 * it.
 */
import type { DatabaseQueryResultSet } from '../../../api/models/index.ts';
import { safelyGeneratePatternPreview, type TemplateVariables } from '../../../model/page/template/index.ts';
import { useOutcome } from '../answers/judge.ts';
import type { CheckRow } from '../answers/row-values.ts';
import { valueAt } from './result-cell.ts';

export type Outcome = 'success' | 'failure' | 'no_target' | 'no_results' | 'pending' | 'endless';

/** Whether the check would pass with the current result, and what that has at its place. */
export function useQueryAssertion(
  row: CheckRow | undefined,
  result: DatabaseQueryResultSet | undefined,
  variables: TemplateVariables,
): { outcome: Outcome; actual?: unknown } {
  const target = row?.target && safelyGeneratePatternPreview(row.target, variables);
  const actual = result && row?.target ? valueAt(result, row.source?.value ?? '', target ?? '') : undefined;
  // Called before the early returns, since React needs the same hooks in each render.
  const outcome = useOutcome(row, actual ?? undefined, variables);
  if (!result) return { outcome: 'no_results' };
  if (!row?.target) return { outcome: 'no_target' };
  // No verdict yet counts as pending; other named outcomes pass through.
  if (typeof outcome !== 'boolean') return { outcome: outcome ?? 'pending', actual };
  return { outcome: outcome ? 'success' : 'failure', actual };
}
