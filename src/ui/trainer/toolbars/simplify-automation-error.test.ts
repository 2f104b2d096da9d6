/*
 * Covers a text without a failed call, which stays as it is, a failed call put in short, and one
 * whose logs are cut off first.
 */
import { expect, test } from 'vitest';
import { simplifyAutomationError } from './simplify-automation-error.ts';

test.each([
  ['The page has no such button', 'The page has no such button'],
  ['page.click: Timeout 30000ms exceeded', 'click failed: Timeout 30000ms exceeded'],
  [
    'elementHandle.fill: Element is not attached\n=========== logs ===========\nwaiting for element\n====',
    'fill failed: Element is not attached',
  ],
])('%s', (message, simple) => {
  expect(simplifyAutomationError(message)).toBe(simple);
});
