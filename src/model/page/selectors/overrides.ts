import { isSimpleElementSelector } from './guards.ts';
import type { SelectorOverride } from './types.ts';

/** As the service has it. */
type StoredOverride = Omit<SelectorOverride, 'selector'> & { selector?: unknown };
export type ValidatedSelectorOverride = SelectorOverride & { accepted: true; selector_variant_id: string };

function validateSelectorOverride(
  override: StoredOverride | null | undefined,
): ValidatedSelectorOverride | undefined {
  if (!isSimpleElementSelector(override?.selector) || override.accepted === false) return undefined;
  const { selector, created_time, journey_run_id, step_run_id } = override;
  return {
    ...override,
    selector,
    accepted: true,
    selector_variant_id:
      override.selector_variant_id ?? `${selector.uuid}:${created_time}:${journey_run_id}:${step_run_id}`,
  };
}

/** Newest first; those of the same time keep their order. */
export function validateAndSortSelectorOverrides(
  overrides: readonly StoredOverride[],
): ValidatedSelectorOverride[] {
  return overrides
    .map(validateSelectorOverride)
    .filter(override => override !== undefined)
    .sort((a, b) => (b.created_time ?? 0) - (a.created_time ?? 0));
}
