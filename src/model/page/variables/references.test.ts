/*
 * Checks that renaming between stored and shown names works in both directions over one shared map
 * of variables, first for references in plain values and then for objects read from a page or app.
 */
import { expect, test } from 'vitest';
import { namespace } from './namespace-map.ts';
import { canonicalizeVariablePatternsInObject, humanizeVariablePatternsInObject } from './references.ts';

const record = (name: string, humanizedName: string) => ({ name, humanizedName });
/**
 * The names overlap on purpose: "app" also begins "app.url", and the shown "mobile" also begins
 * the stored "mobile.os_version".
 */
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
  // Stored names map to themselves, so "mobile.os_version" matches whole before "mobile" could
  // turn it into "user.mobile.os_version".
  for (const unambiguous of ['{{@mobile.os_version}}', '{{@user.app.url}}']) {
    expect(canonicalizeVariablePatternsInObject(variables, unambiguous)).toBe(unambiguous);
  }
  // Shortened to "app.url" it would read back as "web.defaults.url", so the stored name stays.
  expect(humanizeVariablePatternsInObject(variables, '{{@user.app.url}}')).toBe('{{@user.app.url}}');
});

test('what was read of an element stays as the page has it, and what somebody asks of it does not', () => {
  // An xpath beside tag_name or rect marks what was read; primarySelectors has an xpath alone and
  // is still rewritten.
  const find = (text: string, wanted: string) => ({
    selector: { xpath: '/p', tag_name: 'p', text, shown_by: [{ text }] },
    configuration: { propertyPreferences: { text: { value: wanted } } },
    primarySelectors: { xpath: `//p[. = "${wanted}"]` },
    android: { xpath: '/a', rect: {}, text },
  });
  const [shown, stored] = ['{{@app.url}}', '{{@web.defaults.url}}'];
  expect(canonicalizeVariablePatternsInObject(variables, find(shown, shown))).toEqual(find(shown, stored));
  expect(humanizeVariablePatternsInObject(variables, find(stored, stored))).toEqual(find(stored, shown));
});
