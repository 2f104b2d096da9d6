import {
  capitalized,
  HIDDEN_VALUE,
  normalizeText,
  type Phrase,
  phraseOf,
  quoted,
  say,
  stringify,
  truncateText,
  withoutArticle,
} from '../../model/page/index.ts';
import { getAssertionHumanizedText, isPresence } from '../../model/steps/index.ts';
import {
  type ComparisonCondition,
  type ConditionDescriptor,
  ConditionType,
  findMismatch,
  type Mismatch,
  OnFailure,
} from '../../model/steps/script/index.ts';
import type { ValueSource } from '../page-host/contract.ts';
import type { Session } from '../session.ts';
import { assertionFailed, StepFailure, Undecided, unmet } from '../step-failure.ts';
import { compareInTime } from './compare-in-time.ts';
import { mentionsSecret, resolveValue } from './values.ts';

export interface Verdict {
  holds: boolean;
  /** What is the case, in one sentence. */
  because: Phrase;
  /** What has to be said although the check holds. */
  remark?: Phrase | undefined;
  /** The test expects what nothing can be compared with: whether that holds, nobody knows. */
  isOpen?: boolean;
}

export interface FoundValue {
  /** What the value is of: the text of the "Total" element. */
  subject: Phrase;
  value: unknown;
  isSecret?: boolean | undefined;
  /** Of an element of the page. */
  kind?: ValueSource['kind'];
  /** What is wrong with asking for it. */
  remark?: Phrase | undefined;
}

/** The result of an assertion. `onFailure` counts for whatever keeps the check from passing. */
export async function asserted(judging: Promise<Verdict>, onFailure: OnFailure = OnFailure.FailImmediately) {
  try {
    const verdict = await judging;
    if (verdict.holds) return passed(verdict);
    throw assertionFailed(say`${verdict.because}.`);
  } catch (error) {
    if (error instanceof StepFailure && onFailure !== OnFailure.FailImmediately)
      Object.assign(error.result, { onFailure });
    throw error;
  }
}

/** The result of a condition. */
export function decided(verdict: Verdict) {
  if (verdict.holds) return passed(verdict);
  const because = say`${verdict.because}.`;
  if (verdict.isOpen) throw new Undecided(because);
  throw new StepFailure(say`The condition does not hold: ${because}`, unmet(because));
}

const passed = ({ because, remark }: Verdict) => ({
  said: say`${because}.`,
  assertResult: { success: true },
  ...(remark && { remark }),
});

/** For a check of whether something is there, or is not. */
export function isWantedThere({ presenceType }: { presenceType: string }): boolean {
  if (isPresence(presenceType)) return presenceType === 'present';
  throw new Undecided(say`vorn does not know how to check that something is ${quoted(presenceType)}.`);
}

export const tellPresence = (phrase: Phrase, isThere: boolean): Phrase =>
  isThere ? say`${capitalized(phrase)} is there` : say`${capitalized(phrase)} is not there`;

export const numberOf = (phrase: Phrase): Phrase => say`the number of ${withoutArticle(phrase)}`;

/** What a value was taken from: the text of the "Total" element. */
export const partOf = (attribute: string, phrase: Phrase): Phrase =>
  attribute === 'innerText' || attribute === 'chosenText'
    ? say`the text of ${phrase}`
    : say`the ${attribute} of ${phrase}`;

export function judgeValue(
  found: FoundValue,
  condition: ConditionDescriptor,
  variables: Session['variables'],
): Verdict {
  const { subject, value, isSecret } = found;
  const actual = normalizeText(stringify(value), false);
  const shownActual = isSecret ? HIDDEN_VALUE : actual;
  if (condition.conditionType !== ConditionType.Comparison) {
    const holds = Boolean(value) && actual !== 'false' && actual !== '0';
    return { holds, because: say`${capitalized(subject)} is ${quoted(shownActual)}` };
  }
  const { comparisonType, conditionOptions } = condition;
  const expected = expectedText(condition, variables);
  // Pages take "aria-invalid" away when all is well: an attribute that is not there is an empty one.
  const isMissing = value === undefined && !found.kind;
  const compared = typeof value === 'number' || isMissing ? value : actual;
  const outcome = compareInTime(
    comparisonType,
    compared,
    expected,
    conditionOptions?.caseInsensitive === true,
    found.kind === 'css' ? 'style' : 'page',
  );
  const emptyCheck = explainEmptyCheck(outcome, condition.comparatorValue);
  const isVacuous = !outcome && isNegation(comparisonType) && isNothing(condition.comparatorValue, expected);
  const mismatch = emptyCheck ? undefined : isVacuous ? 'nothing expected' : outcome;
  const isHidden = isSecret || mentionsSecret(condition.comparatorValue, variables);
  const [shown, shownExpected] = [actual, expected].map(text => (isHidden ? HIDDEN_VALUE : shorten(text)));
  const because = tellComparison(subject, shown!, comparisonType, shownExpected!, mismatch);
  const isOpen =
    mismatch === 'no pattern' ||
    mismatch === 'nothing expected' ||
    mismatch === 'ambiguous' ||
    (mismatch === 'incomparable' && findMismatch(comparisonType, expected, expected) === mismatch);
  return { holds: !mismatch, because, remark: emptyCheck ?? found.remark, isOpen };
}

export const isNegation = (comparator: string): boolean => /^does_not_|_without$/.test(comparator);

/** Whatever there is differs from a variable that has turned out to hold nothing. */
const isNothing = (written: unknown, expected: string): boolean =>
  ['', 'null'].includes(expected) && normalizeText(stringify(written), false) !== expected;

/** Forms once let a check expect nothing. It stays green as before, and says so. */
export const explainEmptyCheck = (mismatch: Mismatch | undefined, expected: unknown): Phrase | undefined =>
  mismatch === 'nothing expected' && !stringify(expected)
    ? say`The check looks for an empty text, which every text has in it, so it compares nothing.`
    : undefined;

/** What came of a comparison, without the end of the sentence. */
export function tellComparison(
  subject: Phrase,
  actual: string,
  comparator: string,
  expected: string,
  mismatch: Mismatch | undefined,
): Phrase {
  const thing = capitalized(subject);
  const [is, wanted] = [quoted(actual), quoted(expected)];
  if (mismatch === 'missing') return say`${thing} is not there`;
  if (!mismatch) return say`${thing} is ${is}`;
  if (mismatch === 'incomparable')
    return say`${thing} is ${is}, which can't be compared by size with ${wanted}`;
  if (mismatch === 'ambiguous')
    return say`${thing} is ${is}, and the test expects ${wanted}: one of them is a number that can be read in two ways`;
  if (mismatch === 'no pattern')
    return say`${thing} is ${is}, but what the test expects is no pattern: ${wanted}`;
  if (mismatch === 'nothing expected')
    return say`${thing} is ${is}, but what the test looks for in it is empty`;
  const claim = phraseOf(`{} ${getAssertionHumanizedText(comparator)} {}`, say`it`, wanted);
  return say`${thing} is ${is}, but the test expects that ${claim}`;
}

function expectedText(
  { comparisonType, comparatorValue }: ComparisonCondition,
  variables: Session['variables'],
): string {
  const text = stringify(resolveExpected(comparatorValue, variables));
  return comparisonType === 'matches_regex' ? text : normalizeText(text, false);
}

/** Without the value that is expected there is nothing to judge by. */
function resolveExpected(value: unknown, variables: Session['variables']): unknown {
  try {
    return resolveValue(value, variables);
  } catch (error) {
    throw error instanceof StepFailure ? new Undecided(error.reason, error.result) : error;
  }
}

/** As much of a text as a sentence about it can hold. */
export const shorten = (text: string, length = 120): string =>
  text.length > length ? `${truncateText(text, length)}…` : text;
