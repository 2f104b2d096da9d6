import { expect, test } from 'vitest';
import { parseStatements } from '../../model/steps/script/index.ts';
import { storedLines } from '../../model/steps/testing/stored-lines.ts';
import { findVerb } from './index.ts';

test('every step that can be stored for a browser can be run', () => {
  const lines = storedLines.filter(([name]) => name !== 'unknown_verb').map(([, line]) => line);
  expect(lines.filter(line => !findVerb(parseStatements(line)[0]!.getActionCode()))).toEqual([]);
  expect(findVerb('unknown_verb')).toBeUndefined();
});
