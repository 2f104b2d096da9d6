/*
 * Puts an assertion or variable into words for its card. One exported function builds the sentence
 * of what the entry checks or stores, from the entry alone. The other looks into the last answer
 * and tells what is at the place the entry points to, with separate helpers for headers and for
 * JSON body values. Both return undefined when there is nothing to say, which lets the caller fall
 * back to a text of its own.
 */
import {
  assertionHasTest,
  assertionRequiresValue,
  getAssertionTargetArgument,
} from '../../../../api-tests/document/assertions.ts';
import { findAssertionTargetValue } from '../../../../api-tests/document/responses.ts';
import type {
  Assertion,
  StepExecutionResult,
  VariableAssignment,
} from '../../../../api-tests/document/types.ts';
import { RichText } from '../../../shell/texts/rich-text.tsx';
import type { Text } from '../../../shell/texts/use-text.ts';
import styles from './validation.module.css';

/**
 * Merges both kinds with all fields optional, so either can be read here without first telling
 * them apart.
 */
type Entry = Partial<Assertion & VariableAssignment>;

const components = { target: <span className={styles.target} /> };

/** What the entry checks and what it keeps, as a sentence; nothing for one without a target. */
export function describeAssertionOrVariable(entry: Entry, text: Text) {
  const { assertTarget, assertType, description, value, variableName } = entry;
  if (!assertTarget) return undefined;
  const targetArgument = getAssertionTargetArgument(entry);
  const common = { targetTypeLabel: text(`assert.target.${assertTarget}`), targetArgument };
  // The text key depends on whether the target has an argument, so a target without one gets a
  // wording that leaves no gap. The key by kind keeps the two possible sentences distinct in the
  // returned array.
  const sentence = (kind: 'assert' | 'assign', values: object) => (
    <RichText
      key={kind}
      namespace="apiTestEditor"
      textKey={`assertionOrVariableCard.${kind}.value.${targetArgument ? 'withArgument' : 'withoutArgument'}`}
      values={{ ...common, ...values }}
      components={components}
    />
  );
  // Falsy parts drop out, such as an empty description or an assertion that has no complete test
  // yet. The value is blanked for types that need none, so one left over from an earlier type does
  // not show up.
  const parts = [
    description,
    assertType &&
      assertionHasTest(entry) &&
      sentence('assert', {
        assertType: text(`assert.type.${assertType}`),
        value: assertionRequiresValue({ assertType }) ? value : '',
      }),
    variableName && sentence('assign', { variableName }),
  ].filter(Boolean);
  // Puts a space between neighbours without turning elements into strings: a description and one
  // sentence become [description, ' ', sentence].
  return parts.length ? parts.flatMap((part, index) => (index ? [' ', part] : [part])) : undefined;
}

function describeFoundHeader(
  entry: Entry,
  result: StepExecutionResult | undefined,
  text: Text,
): string | undefined {
  if (!entry.headerName) return undefined;
  const found = findAssertionTargetValue({ ...entry, assertTarget: 'Header' }, result, {}) as
    | { value: string }
    | undefined;
  return found
    ? text('assertionFoundValue.found.header.with.value', { value: found.value })
    : text('assertionFoundValue.cannot.find.header');
}

/**
 * Arrays are tested before objects because typeof gives 'object' for both. So [1, 2, 3] is
 * reported by its length 3, { a: 1 } by its count of keys 1, and null or false as plain text
 * through String.
 */
function describeFoundJsonBodyValue(found: unknown, text: Text): string {
  if (found === undefined) return text('assertionFoundValue.cannot.find.anything.for.body.path');
  if (Array.isArray(found)) {
    return text('assertionFoundValue.found.jsonBody.value.array', { length: found.length });
  }
  if (typeof found === 'object' && found !== null) {
    return text('assertionFoundValue.found.jsonBody.value.object', { count: Object.keys(found).length });
  }
  return text('assertionFoundValue.found.jsonBody.property', { foundValue: String(found) });
}

/** What the last answer has where the entry looks; nothing without an answer or a place to look. */
export function describeFound(
  entry: Entry,
  result: StepExecutionResult | undefined,
  variables: Record<string, string>,
  text: Text,
): string | undefined {
  if (!result?.response) return undefined;
  if (entry.assertTarget === 'Header') return describeFoundHeader(entry, result, text);
  // A path of nothing but blanks counts as no place to look, so it ends in undefined rather than
  // in a "cannot find" message.
  if (entry.assertTarget === 'JSONBody' && entry.bodyPath?.trim()) {
    return describeFoundJsonBodyValue(findAssertionTargetValue(entry, result, variables), text);
  }
  if (entry.assertTarget === 'Status' || entry.assertTarget === 'Size') {
    const foundValue = String(findAssertionTargetValue(entry, result, variables));
    return text('assertionFoundValue.found.jsonBody.property', { foundValue });
  }
  return undefined;
}
