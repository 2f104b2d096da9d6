/*
 * Checks how RetryHelper repeats requests, using a scripted fetch and a fake clock, and then
 * checks platformFetch against a real local server. The two belong together: the helper decides by
 * error.code, so platform errors must carry their code there.
 */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterEach, expect, test, vi } from 'vitest';
import { type Fetch, platformFetch, RetryHelper } from './index.ts';

afterEach(() => vi.useRealTimers());

const failure = (code?: string) => Object.assign(new TypeError('fetch failed'), { code });

/** A server that answers with these, one after the other; the last one for ever. */
function server(...answers: (number | Error)[]) {
  // shift() shortens only the rest array made for this call, so a table row keeps its answers.
  return vi.fn<Fetch>(async () => {
    const answer = answers.length > 1 ? answers.shift()! : answers[0]!;
    if (answer instanceof Error) throw answer;
    return new Response('busy', { status: answer });
  });
}

// The last two columns are the final status or error code and the number of calls. In the first
// row three passing failures use up the 3 repeats that 4 tries allow, and the fourth call gets
// 200.
test.each([
  ['a read outlives three failures', 'GET', [503, 429, failure('ECONNRESET'), 200], 200, 4],
  ['the last answer counts, whatever it is', 'PUT', [500], 500, 4],
  ['a refusal is an answer', 'DELETE', [404], 404, 1],
  ['what may not happen twice is sent once', 'POST', [503], 503, 1],
  ['method names are compared exactly', 'get', [503], 503, 1],
  ['a lasting network error', 'GET', [failure('ECONNREFUSED')], 'ECONNREFUSED', 4],
  ['an error of another kind', 'GET', [failure()], undefined, 1],
] as const)('%s', async (_, method, answers, outcome, tries) => {
  vi.useFakeTimers();
  const fetch = server(...answers);
  const { wrappedFetchWithRetry } = new RetryHelper(undefined, undefined, undefined, undefined, fetch);
  const result = wrappedFetchWithRetry('/flows', { method, headers: {} }).then(
    response => response.status,
    error => error.code,
  );
  // Without this a repeated request would never settle, as its pauses wait on the fake clock.
  await vi.runAllTimersAsync();
  expect(await result).toBe(outcome);
  expect(fetch).toHaveBeenCalledTimes(tries);
});

test('pauses grow by a step and spread by a tenth; a dropped answer lets its connection go', async () => {
  vi.useFakeTimers();
  const debug = vi.spyOn(console, 'debug').mockImplementation(() => {});
  const random = vi.spyOn(Math, 'random').mockReturnValue(0.999);
  const letGo = vi.fn();
  const fetch = vi.fn<Fetch>(
    async () => new Response(new ReadableStream({ cancel: letGo }), { status: 503 }),
  );
  void new RetryHelper({}, 3, true, 500, fetch).wrappedFetchWithRetry('/a', { method: 'GET', headers: {} });

  // With 0.999 the first pause is floor(500 * 1.0999) = 549 ms and the second floor(1000 * 1.0999)
  // = 1099 ms.
  await vi.advanceTimersByTimeAsync(548);
  expect(fetch).toHaveBeenCalledTimes(1);
  expect(letGo).toHaveBeenCalledOnce();
  await vi.advanceTimersByTimeAsync(1);
  expect(fetch).toHaveBeenCalledTimes(2);
  await vi.advanceTimersByTimeAsync(1099);
  expect(fetch).toHaveBeenCalledTimes(3);
  // The third 503 adds no line: with no repeats left it is returned before the logging.
  expect(debug.mock.calls.flat()).toEqual([
    'API call [/a]',
    'Received error status [503], retrying',
    'Sleeping [549ms] until next retry',
    'API call [/a]',
    'Received error status [503], retrying',
    'Sleeping [1099ms] until next retry',
    'API call [/a]',
  ]);
  debug.mockRestore();
  random.mockRestore();
});

test("the platform's network errors bear the system's code and say what happened", async () => {
  const server = createServer(request => request.socket.destroy());
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve));
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  await expect(platformFetch(address)).rejects.toMatchObject({ code: 'ECONNRESET' });
  // Once the server has closed, nothing listens on the port, so the next connection is refused
  // instead of reset.
  await new Promise(resolve => server.close(resolve));
  await expect(platformFetch(address)).rejects.toMatchObject({
    code: 'ECONNREFUSED',
    message: expect.stringContaining('connect ECONNREFUSED'),
  });
});
