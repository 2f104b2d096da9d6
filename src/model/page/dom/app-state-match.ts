import type { AppStateAttribute } from '../index.ts';

/** The smallest deviation unit of a number, as a fraction of its expected value. */
const APP_STATE_RANGE_MIN_DEVIATION_UNIT_BY_PERCENTAGE = 0.1;
/** A number matches within this many deviation units of the expected value. */
const APP_STATE_RANGE_MAX_MATCH_DEVIATIONS = 3;
/** At this many deviation units nothing is left of the similarity. */
const APP_STATE_MAX_SIMILARITY_DEVIATIONS = 5;

/** What the service has learned of one value at a step. */
export interface AppStateModelAttribute {
  expected_value?: number | null;
  recent_values?: string[] | null;
  standard_deviation?: number | null;
}

interface AppStateMatch {
  /** What the page's value was compared with. */
  targetValue: string | number;
  isMatch: boolean;
  /** From 0 to 1. */
  similarity: number;
}

type AppStateString = AppStateAttribute & { found_value?: string };
type AppStateNumber = AppStateAttribute & { found_value?: number };

export function isAppStateString(attribute: AppStateAttribute | undefined): attribute is AppStateString {
  return attribute?.value_type === 'string' && isAbsentOr('string', attribute.found_value);
}

export function isAppStateNumber(attribute: AppStateAttribute | undefined): attribute is AppStateNumber {
  return attribute?.value_type === 'number' && isAbsentOr('number', attribute.found_value);
}

function isAbsentOr(type: 'string' | 'number', value: unknown): boolean {
  return value === undefined || value === null || typeof value === type;
}

/** No result where nothing was learned, which is not the same as no match. */
export function appStateAttributeMatch(
  captured: AppStateAttribute,
  learned: AppStateModelAttribute | undefined,
): AppStateMatch | undefined {
  if (isAppStateString(captured)) return matchText(captured.found_value, learned?.recent_values ?? []);
  if (isAppStateNumber(captured)) return matchNumber(captured.found_value, learned ?? {});
  return undefined;
}

function matchText(found: string | undefined, recent: string[]): AppStateMatch | undefined {
  const [latest] = recent;
  if (latest === undefined) return undefined;
  return found !== undefined && recent.includes(found)
    ? { targetValue: found, isMatch: true, similarity: 1 }
    : { targetValue: latest, isMatch: false, similarity: 0 };
}

function matchNumber(
  found: number | undefined,
  { expected_value: expected, standard_deviation: deviation }: AppStateModelAttribute,
): AppStateMatch | undefined {
  if (expected === undefined || expected === null) return undefined;
  if (found === undefined || found === null) return { targetValue: expected, isMatch: false, similarity: 0 };
  const { similarity, deviationUnit } = getAppChangeNormalized(
    found,
    expected,
    expected * APP_STATE_RANGE_MIN_DEVIATION_UNIT_BY_PERCENTAGE,
    APP_STATE_MAX_SIMILARITY_DEVIATIONS,
    deviation,
  );
  const isMatch = isValueInPositiveIntegerRange(
    found,
    expected,
    deviationUnit,
    APP_STATE_RANGE_MAX_MATCH_DEVIATIONS,
  );
  return { targetValue: expected, isMatch, similarity };
}

/** A change measured in the units in which such a value usually varies. */
export function getAppChangeNormalized(
  value: number,
  reference: number,
  minDeviationUnit: number,
  maxDeviations: number,
  standardDeviation?: number | null,
) {
  const deviationUnit = Math.max(minDeviationUnit, standardDeviation ?? 0) || 1;
  const rawChange = value - reference;
  const normalizedChange = rawChange / deviationUnit;
  const similarity = Math.max(0, 1 - Math.abs(normalizedChange) / (maxDeviations || 1));
  return { rawChange, normalizedChange, deviationUnit, similarity };
}

function getPositiveIntegerRange(center: number, deviationUnit: number, deviations: number) {
  const reach = deviations * deviationUnit;
  return { minimum: Math.round(Math.max(center - reach, 0)), maximum: Math.round(center + reach) };
}

function isValueInPositiveIntegerRange(
  value: number,
  center: number,
  deviationUnit: number,
  deviations: number,
): boolean {
  const { minimum, maximum } = getPositiveIntegerRange(center, deviationUnit, deviations);
  return value >= minimum && value <= maximum;
}
