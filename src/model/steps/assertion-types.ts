/** The comparators that every assertion chooses from, in the order in which they are offered. */
export const AssertStepTypes = {
  PRESENT: 'present',
  NOT_PRESENT: 'not_present',
  EQUALS: 'equals',
  DOES_NOT_EQUAL: 'does_not_equal',
  CONTAINS: 'contains',
  DOES_NOT_CONTAIN: 'does_not_contain',
  STARTS_WITH: 'starts_with',
  STARTS_WITHOUT: 'starts_without',
  ENDS_WITH: 'ends_with',
  ENDS_WITHOUT: 'ends_without',
  GREATER_THAN: 'greater_than',
  GREATER_THAN_OR_EQUALS: 'greater_than_or_equals',
  LESS_THAN: 'less_than',
  LESS_THAN_OR_EQUALS: 'less_than_or_equals',
  MATCHES_REGEX: 'matches_regex',
} as const;

type AssertionComparator = (typeof AssertStepTypes)[keyof typeof AssertStepTypes];

interface AssertionTypeRow {
  readonly value: AssertionComparator;
  readonly label: string;
}

export const ASSERTION_TYPES: readonly AssertionTypeRow[] = [
  { value: 'present', label: 'is present' },
  { value: 'not_present', label: 'is absent' },
  { value: 'equals', label: 'equals' },
  { value: 'does_not_equal', label: 'does not equal' },
  { value: 'contains', label: 'contains' },
  { value: 'does_not_contain', label: 'does not contain' },
  { value: 'starts_with', label: 'starts with' },
  { value: 'starts_without', label: 'does not start with' },
  { value: 'ends_with', label: 'ends with' },
  { value: 'ends_without', label: 'ends without' },
  { value: 'greater_than', label: 'is greater than' },
  { value: 'greater_than_or_equals', label: 'is greater than or equal to' },
  { value: 'less_than', label: 'is less than' },
  { value: 'less_than_or_equals', label: 'is less than or equal to' },
  { value: 'matches_regex', label: 'matches regex' },
];

/** For forms that hosts add. */
export const ASSERTION_TYPES_AS_MAP = Object.fromEntries(
  ASSERTION_TYPES.map(row => [row.value, row]),
) as Record<AssertionComparator, AssertionTypeRow>;

/** The words of a comparator in a sentence; one that is not in the table speaks for itself. */
export function getAssertionHumanizedText(comparator: string | undefined): string {
  return ASSERTION_TYPES.find(row => row.value === comparator)?.label ?? comparator ?? '';
}
