/*
 * Checks who counts as staff, and how the debug window colours and indents its texts.
 */
import { expect, test } from 'vitest';
import { isStaffUser } from './staff-only.tsx';
import { colorTerminalText, indentXml, terminalColors } from './terminal-text.ts';

// The near misses matter: a domain that goes on after the right one, one that merely ends like it,
// and one with a capital letter are all refused, as is a missing address.
test.each([
  ['ada@vorn.test', true, true],
  ['ada@vorn.test', false, false],
  ['ada@vorn.test.example', true, false],
  ['ada@other-vorn.test', true, false],
  ['ada@Vorn.test', true, false],
  [undefined, true, false],
])('%s, verified: %s, is staff: %s', (email, email_verified, isStaff) => {
  expect(isStaffUser({ email, email_verified } as never, 'vorn.test')).toBe(isStaff);
});

test('a colour ends with its text, and each element has a line', () => {
  expect(colorTerminalText('failed', terminalColors.red)).toBe('\u001b[31mfailed\u001b[0m');
  expect(indentXml('<a><b x="1"/><c><d></d></c></a>')).toBe(
    '<a>\n  <b x="1"/>\n  <c>\n    <d>\n    </d>\n  </c>\n</a>',
  );
});
