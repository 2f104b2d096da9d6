import type { Assertion, ResponseTarget } from './types.ts';
import { unbuilt } from './unbuilt.ts';
import { AssertionTarget, AssertionType } from './vocabulary.ts';

export interface Choice<Value extends string> {
  value: Value;
  label: string;
}

export const ASSERT_TARGETS: readonly Choice<AssertionTarget>[] = [
  { value: AssertionTarget.Status, label: 'Status code' },
  { value: AssertionTarget.JSONBody, label: 'JSON body' },
  { value: AssertionTarget.TextBody, label: 'Text body' },
  { value: AssertionTarget.Header, label: 'Header' },
  { value: AssertionTarget.Size, label: 'Size' },
];

/** The comparison in words, for example "is present". */
export function humanizeAssertionType(_type: AssertionType): string {
  return unbuilt('humanizeAssertionType');
}

export const ASSERT_TYPES: readonly Choice<AssertionType>[] = Object.values(AssertionType).map(value => ({
  value,
  label: value,
}));

/** The comparisons that make sense for the target. */
export function getAssertTypesForTarget(_target?: AssertionTarget): readonly Choice<AssertionType>[] {
  return unbuilt('getAssertTypesForTarget');
}

/** Whether its type compares against a value. */
export function assertionRequiresValue(_assertion: Pick<Assertion, 'assertType'>): boolean {
  return unbuilt('assertionRequiresValue');
}

/** Whether it is complete enough to be checked. */
export function assertionHasTest(_assertion: Partial<Assertion>): boolean {
  return unbuilt('assertionHasTest');
}

/** The header's name or the path in the body, where the target has one. */
export function getAssertionTargetArgument(_entry: ResponseTarget): string | undefined {
  return unbuilt('getAssertionTargetArgument');
}

/** Its description, or a sentence made of target, comparison and value. */
export function describeAssertion(_assertion: Partial<Assertion>): string {
  return unbuilt('describeAssertion');
}

/** Throws for a text that is no regular expression with its slashes. */
export function extractFromRegexLiteral(_text: string): { pattern: string; flags: string } {
  return unbuilt('extractFromRegexLiteral');
}
