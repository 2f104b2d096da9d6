import { afterEach, expect, test, vi } from 'vitest';
import { messageOf, RollbarUtil, setErrorReporter } from './reporting.ts';

afterEach(() => {
  setErrorReporter();
  vi.restoreAllMocks();
});

test('reports go to the reporter of the process, and its failures stay with us', () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  const warning = vi.fn(() => {
    throw new Error('offline');
  });
  const error = vi.fn();
  setErrorReporter({ critical: error, error, warning, info: error });
  RollbarUtil.error('message', 'cause', { extra: 1 });
  expect(error).toHaveBeenCalledWith('message', 'cause', { extra: 1 });
  RollbarUtil.warn('message');
  expect(warning).toHaveBeenCalledWith('message', undefined);
  expect(log).toHaveBeenCalledOnce();
});

test('whatever is thrown has words', () => {
  const answer = Object.assign(new Response(null, { status: 403 }), { message: 'Not allowed.' });
  expect([new TypeError('odd'), answer, 'text', undefined].map(messageOf)).toEqual([
    'odd',
    'Not allowed.',
    'text',
    'undefined',
  ]);
});
