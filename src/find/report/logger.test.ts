/*
 * Covers the log that a find keeps: how entries are addressed and handed over, how values become
 * text, and what is held back from that text. Most cases run on plain objects and need no browser
 * page. Failure is part of the contract here, so a throwing listener and a cyclic value are fed in
 * deliberately.
 */
import { expect, test } from 'vitest';
import type { FindResult } from '../types.ts';
import { addLogsToFindResult, createFindResultLogEntry, Logger, stringify } from './logger.ts';

test('entries name their audience; one for two audiences is written twice', () => {
  const logger = new Logger()
    .logInternal('FindDetails', 'error', 'warn', 'x')
    .logCliOutputAndWebUI('unknown', 'error', 'y');
  const entries = logger.dump();
  expect(entries.map(({ logDestination, type, severity }) => [logDestination, type, severity])).toEqual([
    ['internal', 'error', 'warn'],
    ['cli_output', 'unknown', 'error'],
    ['web_ui', 'unknown', 'error'],
  ]);
  // The space before the end is left by the empty list of traced values.
  expect(entries[0]!.message).toMatch(/^\[.+\] - FindDetails - x $/);
  expect(new Set(entries.map(({ uuid }) => uuid)).size).toBe(3);
  // The first dump emptied the log, so a second one has nothing to return.
  expect(logger.dump()).toEqual([]);
});

test('a listener that fails neither stops the log nor loses an entry', () => {
  const logger = new Logger();
  logger.logListener = () => {
    throw new Error('broken');
  };
  // The undefined value turns into empty text, which leaves the two spaces that the pattern below
  // expects.
  logger.logTrace('s', 'm', 1, 'a "b"', undefined, { id: 'x' }).logTrace('s', 'n');
  // Each entry is appended before the listener is called, so both survive its error.
  expect(logger.getLogs()).toHaveLength(2);
  expect(logger.getLogs()[0]!.message).toMatch(/ - s - m 1 "a \\"b\\"" {2}\{"id":"x"\}$/);
});

test('values become text without page nodes, and nothing fails', () => {
  const cyclic: Record<string, unknown> = {};
  cyclic.self = cyclic;
  const selector = { uuid: 'u', xpath: '//a', currentContextNode: cyclic };
  expect(stringify(new Set([1, new Set(['a'])]))).toBe('Set { 1, Set { "a" } }');
  expect(stringify(new Set())).toBe('Set {  }');
  // JSON.stringify throws on a cycle, and the error becomes empty text.
  expect(stringify(cyclic)).toBe('');
  // The same cycle is harmless under currentContextNode, because that key is dropped before its
  // value is walked.
  expect(stringify(selector)).toBe('{"uuid":"u","xpath":"//a"}');
  expect(stringify({ selector, overrides: [{ selector }] })).not.toContain('currentContextNode');
});

test('what a user typed into a password field never reaches a log', () => {
  const selector = { uuid: 'u', xpath: '//input', inputElementType: 'Password', value: 'hunter2' };
  // The typed value also stands among the preferences, where no input type marks it; the selector
  // beside it has to give it away.
  const configuration = { propertyPreferences: { value: { intended: true, value: 'hunter2' } } };
  const logged = stringify({ selector, configuration, auxiliaryDescriptors: [{ selector }] });
  expect(logged).toContain('"xpath":"//input"');
  expect(logged).not.toContain('hunter2');
});

test('entries are added after those that a result already has', () => {
  const [a, b] = ['a', 'b'].map(message => createFindResultLogEntry('debug', 'info', message));
  const result = {} as FindResult;
  // Undefined entries leave the result untouched, without even an empty list.
  addLogsToFindResult(result, undefined);
  expect(result.logs).toBeUndefined();
  addLogsToFindResult(result, [a!]);
  addLogsToFindResult(result, [b!]);
  expect(result.logs).toEqual([a, b]);
});
