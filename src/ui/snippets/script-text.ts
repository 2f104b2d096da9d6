import type { StepParameter } from './parameters.ts';

/** Stands above a new script and tells what it can use. */
export const JS_SNIPPET_DOC_STRING = `/**
 * Runs in the page under test. "inputs.variables" holds the test's variables by name.
 * What it returns, or what its promise resolves to, is the result of the step.
 */
`;

const signatureStart = 'function vornSnippet(inputs';
const signatureEnd = ') {';
const signatureLine = /^((?:async )?)function vornSnippet\(inputs.*\) \{[ \t]*$/m;

export const DEFAULT_JS_SNIPPET_BODY = `${JS_SNIPPET_DOC_STRING}${signatureStart}${signatureEnd}
  return document.title;
}
`;
export const DEFAULT_SQL_SNIPPET_BODY = 'SELECT 1;\n';
export const DEFAULT_API_SNIPPET_BODY = `pm.test('The request succeeds', () => {
  pm.response.to.have.status(200);
});
`;

const literal = (text: string): string => {
  const escaped = JSON.stringify(text).slice(1, -1).replace(/\\"/g, '"').replace(/'/g, "\\'");
  return `'${escaped.replace(/[\u2028\u2029]/g, end => `\\u${end.charCodeAt(0).toString(16)}`)}'`;
};

/** The first line of a script with parameters, each with its default value. */
export function buildFunctionSignatureLineFromParameters(
  parameters: readonly Pick<StepParameter, 'name' | 'default_value'>[] = [],
): string {
  const texts = parameters
    .filter(({ name }) => name)
    .map(({ name, default_value: value }) => `${name} = ${value ? literal(value) : 'undefined'}`)
    .sort();
  return `${signatureStart}${texts.map(text => `, ${text}`).join('')}${signatureEnd}`;
}

/** The script with its first line as its parameters ask for it. A script without that line reads them by name. */
export function getUpdatedParameterizedSnippet(
  text: string,
  parameters: readonly StepParameter[] = [],
): string {
  const line = buildFunctionSignatureLineFromParameters(parameters);
  return text.replace(signatureLine, (_, async: string) => `${async}${line}`);
}
