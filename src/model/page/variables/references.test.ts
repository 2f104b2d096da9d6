import { expect, test } from 'vitest';
import { namespace } from './namespace-map.ts';
import { canonicalizeVariablePatternsInObject, humanizeVariablePatternsInObject } from './references.ts';

const record = (name: string, humanizedName: string) => ({ name, humanizedName });
const variables = namespace({
  user: { app: record('user.app', 'app'), mobile: record('user.mobile', 'mobile') },
  web: { defaults: { url: record('web.defaults.url', 'app.url') } },
  mobile: { os_version: record('mobile.os_version', 'os.version') },
});

test('references change between stored and shown names, and back', () => {
  const shown = { a: ['{{@app.url}} @app {{@app.items[0] + @unknown}}'], b: null, c: 5 };
  const stored = { a: ['{{@web.defaults.url}} @app {{@user.app.items[0] + @unknown}}'], b: null, c: 5 };
  expect(canonicalizeVariablePatternsInObject(variables, shown)).toEqual(stored);
  expect(canonicalizeVariablePatternsInObject(variables, stored)).toEqual(stored);
  expect(humanizeVariablePatternsInObject(variables, stored)).toEqual(shown);
  for (const unambiguous of ['{{@mobile.os_version}}', '{{@user.app.url}}']) {
    expect(canonicalizeVariablePatternsInObject(variables, unambiguous)).toBe(unambiguous);
  }
  expect(humanizeVariablePatternsInObject(variables, '{{@user.app.url}}')).toBe('{{@user.app.url}}');
});
