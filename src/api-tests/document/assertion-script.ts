import { plainDigits } from '../../model/page/index.ts';
import {
  assertionRequiresValue,
  comparesNumbers,
  comparesOrder,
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
  // These two end a line of a script, though not of JSON.
  return JSON.stringify(text).replaceAll('\u2028', '\\u2028').replaceAll('\u2029', '\\u2029');
}

const expression = (text: string): string =>
  text.includes('{{') ? `pm.variables.replaceIn(${literal(text)})` : literal(text);

const numeral = (text: string): string => expression(text.includes('{{') ? text : plainDigits(text));

const ordered: Partial<Record<AssertionType, string>> = {
  GreaterThan: 'above',
  GreaterThanOrEqualTo: 'at.least',
  LessThan: 'below',
  LessThanOrEqualTo: 'at.most',
};

/** Statements that compare the texts `actual` and `expected`. */
const compared: Partial<Record<AssertionType, string>> = {
  Equals: 'pm.expect(actual).to.equal(expected);',
  NotEquals: 'pm.expect(actual).to.not.equal(expected);',
  Contains: 'pm.expect(actual).to.include(expected);',
  DoesNotContain: 'pm.expect(actual).to.not.include(expected);',
  StartsWith: 'pm.expect(actual.slice(0, expected.length)).to.equal(expected);',
  EndsWith: 'pm.expect(actual.slice(Math.max(0, actual.length - expected.length))).to.equal(expected);',
};

type Complete = Assertion & { assertType: AssertionType };

/** What a comparison starts from: an expression that may be undefined, and how its value becomes a text. */
interface Actual {
  found: string;
  /** Said when nothing is there to compare. */
  missing?: string;
  /** Lines that give `expected` the form of what was found. */
  normalize?: string[];
}

const refuseMissing = (reason: string): string =>
  `if (found === undefined) throw new Error(${nameLiteral(reason)});`;

const textOfFound = "(found !== null && typeof found === 'object' ? JSON.stringify(found) : String(found))";

function comparison(assertion: Complete, { found, missing, normalize = [] }: Actual): string[] {
  const { assertType, value = '', caseSensitive } = assertion;
  const isNegative = assertType === 'NotEquals' || assertType === 'DoesNotContain';
  const lines = [`const found = ${found};`];
  if (missing) lines.push(isNegative ? 'if (found === undefined) return;' : refuseMissing(missing));
  if (comparesOrder(assertType)) {
    lines.push(`pm.expect(parseFloat(found)).to.be.${ordered[assertType]}(parseFloat(${numeral(value)}));`);
    return lines;
  }
  const fold = caseSensitive === false ? '.toLowerCase()' : '';
  if (assertType === 'MatchesRegExp') {
    const { pattern, flags } = extractFromRegexLiteral(value);
    const allFlags = fold && !flags.includes('i') ? `${flags}i` : flags;
    lines.push(
      `pm.expect(${textOfFound}).to.match(new RegExp(${expression(pattern)}, ${literal(allFlags)}));`,
    );
    return lines;
  }
  const statement = compared[assertType];
  if (!statement) throw unexpected(assertion);
  lines.push(`let expected = ${expression(value)};`, ...normalize);
  lines.push(`const actual = ${textOfFound}${fold};`);
  if (fold) lines.push(`expected = expected${fold};`);
  return [...lines, statement];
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
  '  const wanted = JSON.parse(expected);',
  `  if (require('lodash').isEqual(wanted, found)) expected = ${textOfFound};`,
  "  else if (typeof found !== 'string') expected = JSON.stringify(wanted);",
  '} catch { /* a plain text */ }',
];

const statements: Record<AssertionTarget, (assertion: Complete) => string[] | undefined> = {
  Status(assertion) {
    const { assertType, value } = assertion;
    if (!value) return undefined;
    const expected = `parseInt(${numeral(value)})`;
    if (assertType === 'Equals') return [`pm.response.to.have.status(${expected});`];
    if (assertType === 'NotEquals') return [`pm.response.to.not.have.status(${expected});`];
    if (comparesOrder(assertType)) {
      return [`pm.expect(pm.response.code).to.be.${ordered[assertType]}(${expected});`];
    }
    return comparison(assertion, { found: 'pm.response.code.toString()' });
  },
  Header(assertion) {
    const { assertType, headerName } = assertion;
    if (!headerName) return undefined;
    const name = literal(headerName);
    if (assertType === 'Present') return [`pm.response.to.have.header(${name});`];
    if (assertType === 'NotPresent') return [`pm.response.to.not.have.header(${name});`];
    const missing = `The response has no header "${headerName}"`;
    return comparison(assertion, { found: `pm.response.headers.get(${name})`, missing });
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
    const words = { Equals: 'equal', NotEquals: 'not.equal', ...prefixed('be.', ordered) };
    return [
      `pm.expect(pm.response.responseSize).to.${words[assertType as 'Equals']}(parseInt(${numeral(value)}));`,
    ];
  },
};

const prefixed = (prefix: string, words: Record<string, string>): Record<string, string> =>
  Object.fromEntries(Object.entries(words).map(([key, word]) => [key, prefix + word]));

const valueInBody = (path: string): string =>
  path ? `require('lodash').get(pm.response.json(), ${expression(path)})` : 'pm.response.json()';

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
    Header: headerName && `pm.response.headers.get(${literal(headerName)})`,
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
    `  pm.variables.set(${literal(variableName)}, typeof found === 'string' ? found : JSON.stringify(found));`,
    '})();',
  ].join('\n');
}
