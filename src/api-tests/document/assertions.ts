import { plainDigits } from '../../model/page/index.ts';
import { isPattern } from '../../model/steps/script/perform-assertion.ts';
import type { Assertion, ResponseTarget } from './types.ts';
import { AssertionTarget, AssertionType } from './vocabulary.ts';

export interface Choice<Value extends string> {
  value: Value;
  label: string;
}

const ASSERT_TARGETS: readonly Choice<AssertionTarget>[] = [
  { value: 'Status', label: 'Status code' },
  { value: 'JSONBody', label: 'JSON body' },
  { value: 'TextBody', label: 'Text body' },
  { value: 'Header', label: 'Header' },
  { value: 'Size', label: 'Size in bytes' },
];

/** Types whose words are more than their name in lower case. */
const words: Partial<Record<AssertionType, string>> = {
  NotEquals: 'not equals',
  DoesNotContain: 'does not contain',
  Present: 'is present',
  NotPresent: 'is not present',
  GreaterThan: 'greater than',
  GreaterThanOrEqualTo: 'greater than or equal to',
  LessThan: 'less than',
  LessThanOrEqualTo: 'less than or equal to',
  StartsWith: 'starts with',
  EndsWith: 'ends with',
  MatchesRegExp: 'matches regular expression',
};

/** The comparison in words, for example "is present". */
function humanizeAssertionType(type: AssertionType): string {
  return words[type] ?? type.toLowerCase();
}

const ASSERT_TYPES: readonly Choice<AssertionType>[] = Object.values(AssertionType).map(value => ({
  value,
  label: humanizeAssertionType(value),
}));

const orderedTypes: readonly AssertionType[] = [
  'GreaterThan',
  'GreaterThanOrEqualTo',
  'LessThan',
  'LessThanOrEqualTo',
];
const numberTypes: readonly AssertionType[] = ['Equals', 'NotEquals', ...orderedTypes];

/** The comparisons that make sense for the target. */
export function getAssertTypesForTarget(target?: AssertionTarget): readonly Choice<AssertionType>[] {
  const isNumber = target === AssertionTarget.Status || target === AssertionTarget.Size;
  return isNumber ? ASSERT_TYPES.filter(({ value }) => comparesNumbers(value)) : ASSERT_TYPES;
}

export const comparesNumbers = (type: AssertionType): boolean => numberTypes.includes(type);

/** Whether its type compares against a value. */
export function assertionRequiresValue({ assertType }: Pick<Assertion, 'assertType'>): boolean {
  return !!assertType && assertType !== 'Present' && assertType !== 'NotPresent';
}

/** Whether it is complete enough to be checked. */
export function assertionHasTest(assertion: Partial<Assertion>): boolean {
  const { assertTarget, assertType, bodyPath, headerName, value } = assertion;
  if (!assertType) return false;
  const hasValue = value !== undefined && value !== null && value !== '';
  const hasWhatItNeeds = hasValue || !assertionRequiresValue({ assertType });
  switch (assertTarget) {
    case 'JSONBody':
      return !!bodyPath?.trim() && hasWhatItNeeds;
    case 'Header':
      return !!headerName && hasWhatItNeeds;
    case 'Status':
      return hasValue;
    case 'Size':
      return comparesNumbers(assertType) && hasValue;
    case 'TextBody':
      return hasWhatItNeeds;
    default:
      return false;
  }
}

/** What its value is not, though its comparison needs it. Variables tell only later. */
export function wrongValueOf({ assertTarget, assertType, value }: Partial<Assertion>) {
  if (!assertType || !value || value.includes('{{')) return undefined;
  if (assertType === 'MatchesRegExp')
    return REGEXP_LITERAL_PATTERN.test(value) && isPattern(value) ? undefined : 'pattern';
  const isNumber = assertTarget === AssertionTarget.Status || assertTarget === AssertionTarget.Size;
  return isNumber && comparesNumbers(assertType) && !isNumeral(plainDigits(value)) ? 'number' : undefined;
}

const isNumeral = (text: string): boolean => /^\d+$/.test(text);

/** The header's name or the path in the body, where the target has one. */
export function getAssertionTargetArgument(entry: ResponseTarget): string | undefined {
  if (entry.assertTarget === 'Header') return entry.headerName || undefined;
  if (entry.assertTarget === 'JSONBody') return entry.bodyPath || undefined;
  return undefined;
}

/** Its description, or a sentence made of target, comparison and value. */
export function describeAssertion(assertion: Partial<Assertion>): string {
  const { description, assertTarget, assertType, value } = assertion;
  if (description) return description;
  const target = ASSERT_TARGETS.find(choice => choice.value === assertTarget);
  if (!assertType || !target) return '';
  const argument = getAssertionTargetArgument(assertion);
  const expected = assertionRequiresValue({ assertType }) ? value : undefined;
  return [target.label, argument, humanizeAssertionType(assertType), expected]
    .filter(part => part !== undefined && part !== '')
    .join(' ');
}

const REGEXP_LITERAL_PATTERN = /^\/(?<pattern>.*)\/(?<flags>[dgimsuvy]*)$/;

/** Throws for a text that is no regular expression with its slashes. */
export function extractFromRegexLiteral(text: string): { pattern: string; flags: string } {
  const found = REGEXP_LITERAL_PATTERN.exec(text)?.groups;
  if (!found) {
    throw new Error(`Invalid regex format. Expected format: /pattern/flags. Received: ${text}`);
  }
  return { pattern: found.pattern!, flags: found.flags! };
}
