import { plainDigits } from '../../model/page/index.ts';
import { withoutRoot } from '../../model/steps/answers.ts';
import { keepLongNumbers } from '../../model/steps/long-numbers.ts';
import { findMismatch, type Mismatch } from '../../model/steps/script/perform-assertion.ts';
import {
  assertionRequiresValue,
  comparesNumbers,
  describeAssertion,
  extractFromRegexLiteral,
  getAssertionTargetArgument,
} from './assertions.ts';
import type { Assertion, VariableAssignment } from './types.ts';
import type { AssertionTarget, AssertionType } from './vocabulary.ts';

/*
 * Whatever a person or an answer has written enters a script as a JSON string literal, never as code. References to
 * variables in it are replaced when the script runs.
 */

/** A name is shown as it is written: the braces of a reference are escaped, so nothing replaces them. */
const nameLiteral = (text: string): string => literal(text).replaceAll('{{', '{\\u007b');

function literal(text: string): string {
  // Two signs end a line of a script, though not of JSON.
  return JSON.stringify(text).replaceAll('\u2028', '\\u2028').replaceAll('\u2029', '\\u2029');
}

const expression = (text: string): string =>
  text.includes('{{') ? `resolved(${literal(text)})` : literal(text);

const numeral = (text: string): string =>
  `numeral(${expression(text.includes('{{') ? text : plainDigits(text))})`;

/** How a script says that a comparison does not hold. Texts stand in quotes. */
const failure = (words: string, quote = "'", quoteExpected = quote): string =>
  `"expected ${quote}" + actual + "${quote} ${words} ${quoteExpected}" + expected + "${quoteExpected}"`;

/** What the rule book calls each, and what is said when it does not hold. */
const comparators: Partial<Record<AssertionType, [comparator: string, failure: string]>> = {
  Equals: ['equals', failure('to equal')],
  NotEquals: ['does_not_equal', failure('to not equal')],
  Contains: ['contains', failure('to include')],
  DoesNotContain: ['does_not_contain', failure('to not include')],
  StartsWith: ['starts_with', failure('to start with')],
  EndsWith: ['ends_with', failure('to end with')],
  MatchesRegExp: ['matches_regex', failure('to match', "'", '')],
  GreaterThan: ['greater_than', failure('to be above', '')],
  GreaterThanOrEqualTo: ['greater_than_or_equals', failure('to be at least', '')],
  LessThan: ['less_than', failure('to be below', '')],
  LessThanOrEqualTo: ['less_than_or_equals', failure('to be at most', '')],
};

const reasons: Record<Exclude<Mismatch, 'missing' | 'different'>, string> = {
  incomparable: ", but they can't be compared by size",
  ambiguous: ', but one of them is a number that can be read in two ways',
  'no pattern': ', which is no pattern',
  'nothing expected': ', as every text does',
};

/** What the statements below call. They stand in a block of their own, away from the names of the user's script. */
export const inBlock = (checks: readonly string[]): string =>
  [
    '{',
    `const findMismatch = ${findMismatch};`,
    `const keepLongNumbers = ${keepLongNumbers};`,
    // Read once for all checks, and value by value only where a number is long: a large answer takes seconds.
    'let read;',
    'const jsonBody = () => {',
    '  const hasLongNumber = () => /[\\d.]{16}/.test(pm.response.text());',
    '  read = read || { value: pm.response.json(hasLongNumber() ? keepLongNumbers : undefined) };',
    '  return read.value;',
    '};',
    `const reasons = ${JSON.stringify(reasons)};`,
    // One that comes several times is one list, as HTTP has it.
    'const headerNamed = name => pm.response.headers.filter(({ key }) => key.toLowerCase() === name)',
    "  .map(({ value }) => value).reduce((all, value) => (all === undefined ? value : all + ', ' + value), undefined);",
    // Every answer differs from a reference that has stayed one.
    'const resolved = text => {',
    '  const value = pm.variables.replaceIn(text);',
    '  const left = (value.match(/{{[^{}]+}}/g) || []).find(reference => text.includes(reference));',
    "  if (left) throw new Error(left + ' has no value');",
    '  return value;',
    '};',
    // Every status and size differs from what is no number.
    'const numeral = text => {',
    `  if (!/^\\s*\\d+\\s*$/.test(text)) throw new Error('"' + text + '" is no number');`,
    '  return Number(text);',
    '};',
    ...checks,
    '}',
  ].join('\n');

type Complete = Assertion & { assertType: AssertionType };

/** What a comparison starts from: an expression that may be undefined, and how its value becomes a text. */
interface Actual {
  found: string;
  /** Said when nothing is there to compare. */
  missing?: string;
  /** What is expected, where that is not simply the value. */
  expected?: string;
  /** Lines that give `expected` the form of what was found. */
  normalize?: string[];
}

const refuseMissing = (reason: string): string =>
  `if (found === undefined) throw new Error(${nameLiteral(reason)});`;

const textOfFound = `(found !== null && typeof found === 'object' ? JSON.stringify(found) : String(found))`;

function comparison(assertion: Complete, { found, missing, expected, normalize = [] }: Actual): string[] {
  const { assertType, value = '', caseSensitive } = assertion;
  const [comparator, sentence] = comparators[assertType] ?? [];
  if (!comparator) throw unexpected(assertion);
  if (assertType === 'MatchesRegExp') extractFromRegexLiteral(value);
  return [
    `const found = ${found};`,
    ...(missing ? [refuseMissing(missing)] : []),
    `let expected = ${expected ?? expression(value)};`,
    ...normalize,
    `const actual = typeof found === 'number' ? found : ${textOfFound};`,
    `const mismatch = findMismatch('${comparator}', actual, expected, ${caseSensitive === false}, typeof found === 'string' ? 'text' : 'page');`,
    `if (mismatch) throw new Error(${sentence} + (reasons[mismatch] || ''));`,
  ];
}

const unexpected = ({ assertTarget, assertType }: Assertion): Error =>
  new Error(`Unexpected ${targetWords[assertTarget!]} assert type: ${assertType}`);

const targetWords: Record<AssertionTarget, string> = {
  Header: 'header',
  JSONBody: 'JSON body',
  Size: 'size',
  Status: 'status',
  TextBody: 'text body',
};

/**
 * A number, a list or a record is compared as JSON, whatever blanks and order of fields the expected text has; a text
 * may stand in the quotes that JSON has around it.
 */
const asJson = [
  'try {',
  '  const wanted = JSON.parse(expected, keepLongNumbers);',
  `  if (require('lodash').isEqual(wanted, found)) expected = ${textOfFound};`,
  "  else if (typeof found !== 'string') expected = JSON.stringify(wanted);",
  '} catch { /* a plain text */ }',
];

const statements: Record<AssertionTarget, (assertion: Complete) => string[] | undefined> = {
  Status(assertion) {
    const { assertType, value } = assertion;
    if (!value) return undefined;
    if (!comparesNumbers(assertType)) return comparison(assertion, { found: 'pm.response.code' });
    const expected = numeral(value);
    if (assertType === 'Equals') return [`pm.response.to.have.status(${expected});`];
    if (assertType === 'NotEquals') return [`pm.response.to.not.have.status(${expected});`];
    return comparison(assertion, { found: 'pm.response.code', expected });
  },
  Header(assertion) {
    const { assertType, headerName } = assertion;
    if (!headerName) return undefined;
    const name = literal(headerName);
    if (assertType === 'Present') return [`pm.response.to.have.header(${name});`];
    if (assertType === 'NotPresent') return [`pm.response.to.not.have.header(${name});`];
    const missing = `The response has no header "${headerName}"`;
    return comparison(assertion, { found: valueOfHeader(headerName), missing });
  },
  JSONBody(assertion) {
    const path = assertion.bodyPath?.trim();
    if (!path) return undefined;
    const found = valueInBody(path);
    const missing = `The response has nothing at "${path}"`;
    if (assertion.assertType === 'Present') return [`const found = ${found};`, refuseMissing(missing)];
    if (assertion.assertType === 'NotPresent')
      return [`pm.expect(${found}, ${nameLiteral(path)}).to.be.undefined;`];
    const isWhole = assertion.assertType === 'Equals' || assertion.assertType === 'NotEquals';
    return comparison(assertion, { found, missing, ...(isWhole && { normalize: asJson }) });
  },
  TextBody(assertion) {
    if (assertion.assertType === 'Present') return ['pm.expect(pm.response.text()).to.not.be.empty;'];
    if (assertion.assertType === 'NotPresent') return ['pm.expect(pm.response.text()).to.be.empty;'];
    return comparison(assertion, { found: 'pm.response.text()' });
  },
  Size(assertion) {
    const { assertType, value = '' } = assertion;
    if (!comparesNumbers(assertType)) throw unexpected(assertion);
    return comparison(assertion, { found: 'pm.response.responseSize', expected: numeral(value) });
  },
};

const valueOfHeader = (name: string): string => `headerNamed(${literal(name.toLowerCase())})`;

const valueInBody = (path: string): string =>
  withoutRoot(path) ? `require('lodash').get(jsonBody(), ${expression(withoutRoot(path))})` : 'jsonBody()';

/** The test that the assertion stands for. Throws for a comparison that its target does not have. */
export function buildAssertionScript(assertion: Assertion): string | undefined {
  const { assertTarget, assertType, value } = assertion;
  if (!assertType || !assertTarget) return undefined;
  // Every answer contains nothing.
  if (!value && assertionRequiresValue({ assertType })) return undefined;
  const lines = statements[assertTarget]?.({ ...assertion, assertType });
  return lines && inTest(describeAssertion(assertion), lines);
}

/** For an assertion that cannot be checked: the run says so, instead of leaving it out. */
export const failingTest = (assertion: Assertion, { message }: Error): string =>
  inTest(describeAssertion(assertion), [`throw new Error(${nameLiteral(message)});`]);

function inTest(name: string, lines: string[]): string {
  return [`pm.test(${nameLiteral(name)}, function () {`, ...lines.map(line => `  ${line}`), '});'].join('\n');
}

/** Gives the variable what the answer has at the target; a missing value is a failure, not an empty variable. */
export function buildVariableScript(entry: VariableAssignment): string | undefined {
  const { assertTarget, variableName, headerName, bodyPath, description } = entry;
  const found = {
    Header: headerName && valueOfHeader(headerName),
    JSONBody: valueInBody(bodyPath?.trim() ?? ''),
    Size: 'pm.response.responseSize',
    Status: 'pm.response.code',
    TextBody: 'pm.response.text()',
  }[assertTarget ?? 'TextBody'];
  if (!assertTarget || !variableName || !found) return undefined;
  const argument = getAssertionTargetArgument(entry);
  const missing = `The response has nothing for the variable "${variableName}"${argument ? ` at "${argument}"` : ''}`;
  return [
    '(function () {',
    '  let found;',
    `  try { found = ${found}; } catch { /* no JSON */ }`,
    '  if (found === undefined) {',
    `    pm.test(${nameLiteral(description || `Variable ${variableName}`)}, function () {`,
    `      throw new Error(${nameLiteral(missing)});`,
    '    });',
    '    return;',
    '  }',
    `  const name = ${literal(variableName)};`,
    "  const value = typeof found === 'string' ? found : JSON.stringify(found);",
    // Where later scripts can change it; only what hides it there is written over.
    '  (pm.environment.has(name) ? pm.environment : pm.collectionVariables).set(name, value);',
    '  if (pm.variables.get(name) !== value) pm.variables.set(name, value);',
    '})();',
  ].join('\n');
}
