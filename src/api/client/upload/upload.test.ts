/*
 * Checks sums, time-outs, headers and whole uploads without the real service. Uploads run against
 * `chunkStore`, a local HTTP server that loses, damages or refuses requests by their number, or
 * against `sharedLine`, a fetch function that moves bytes at a given speed. Tests that fake timers
 * leave it to the hook after each test to bring the real ones back, as others wait in real time.
 */
import { createServer, type IncomingMessage } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterEach, expect, test, vi } from 'vitest';
import {
  ApiError,
  authorizationToHeaderValue,
  Checksum,
  ChunkUploadController,
  type Fetch,
  promiseWithTimeout,
  TimeoutError,
  uploadFileInChunks,
  VornApiWrapper,
} from '../index.ts';
import { pause } from '../pause.ts';

afterEach(() => vi.useRealTimers());

test('the sum is CRC-32C, in pieces or at once, padded to an even length', () => {
  const bytes = new TextEncoder().encode('123456789');
  expect(new Checksum().update(bytes).digestHex()).toBe('e3069283');
  expect(new Checksum().update(bytes.slice(0, 4)).update(bytes.slice(4)).digestHex()).toBe('e3069283');
  // With nothing read the sum is zero, which is padded to two digits and not to eight.
  expect(new Checksum().digestHex()).toBe('00');
  expect(['abc', 'abcd', ''].map(Checksum.maybePadHex)).toEqual(['0abc', 'abcd', '']);
});

test('no more chunks than allowed are under way, and a failed one keeps its place', async () => {
  const uploads = new ChunkUploadController(2);
  const first = Promise.withResolvers<number>();
  const second = Promise.withResolvers<number>();
  await uploads.startNextUpload(() => first.promise);
  await uploads.startNextUpload(() => second.promise);

  const start = vi.fn(async () => 5);
  const waiting = uploads.startNextUpload(start);
  first.reject(new Error('lost'));
  // One turn of the event loop lets the rejection reach the controller. `Promise.any` passes over
  // it and goes on waiting for the second upload, and the failed one is not taken out of the map,
  // so both places stay occupied.
  await new Promise(resolve => setImmediate(resolve));
  expect(start).not.toHaveBeenCalled();
  // Success frees a place: one of two is left in use, and the third upload starts.
  second.resolve(3);
  await waiting;
  expect(start).toHaveBeenCalledOnce();
  await expect(uploads.awaitCompletion()).rejects.toThrow('lost');

  // With no place at all the loop waits on an empty list, which `Promise.any` rejects at once
  // instead of hanging.
  await expect(new ChunkUploadController(0).startNextUpload(start)).rejects.toThrow();
  await expect(new ChunkUploadController(1).awaitCompletion()).rejects.toThrow();
});

test('a wait ends with the work or with its time-out, which is logged once', async () => {
  vi.useFakeTimers();
  const log = vi.fn();
  const never = new Promise<never>(() => {});
  // The failure is caught before the clock moves; otherwise it would count as an unhandled
  // rejection while time is advanced.
  const late = promiseWithTimeout(never, 50, 'Reading', undefined, true, log).catch(error => error);
  await vi.advanceTimersByTimeAsync(50);
  expect(await late).toBeInstanceOf(TimeoutError);
  expect(log.mock.calls).toEqual([['[vorn timeout] "Reading" timed out after 50ms']]);

  // A time-out from a nested wait has another message, so the outer wait passes the same object on
  // and does not log it. That is why the log still has one entry at the end.
  const inner = new TimeoutError(1, 'another wait', 'vorn timeout');
  await expect(promiseWithTimeout(Promise.reject(inner), 50, 'Reading', undefined, true, log)).rejects.toBe(
    inner,
  );
  await expect(promiseWithTimeout(Promise.resolve(7), 50, 'Reading')).resolves.toBe(7);
  expect(log).toHaveBeenCalledOnce();
  // Waits that end early must clear their timers too.
  expect(vi.getTimerCount()).toBe(0);
});

test('an authorization becomes its header', () => {
  expect(authorizationToHeaderValue({ type: 'bearer', bearer: 't' })).toBe('Bearer t');
  // `é` counts as its two UTF-8 bytes, C3 A9; as a single Latin-1 byte it would give a different
  // header.
  expect(authorizationToHeaderValue({ type: 'key', key: 'é' })).toBe('Basic a2V5OsOp');
  expect(() => authorizationToHeaderValue({ type: 'Bearer' } as never)).toThrow(
    'Unknown authorization type[Bearer]',
  );
});

async function read(request: IncomingMessage): Promise<Buffer> {
  const pieces: Buffer[] = [];
  for await (const piece of request) pieces.push(piece);
  return Buffer.concat(pieces);
}

/** Keeps chunks; `mishap` may spoil the n-th request. */
async function chunkStore(mishap: (request: number) => 'lost' | 'damaged' | 'refused' | undefined) {
  const chunks = new Map<string, Buffer>();
  let requests = 0;
  const server = createServer(async (request, response) => {
    // Requests count from 1 across chunks, repeats and the final record, in the order in which
    // they arrive.
    const fate = mishap(++requests);
    if (fate === 'lost') return request.socket.destroy();
    const url = new URL(request.url!, 'http://service');
    const content = await read(request);
    response.statusCode = fate === 'refused' ? 403 : 200;
    if (fate === 'refused') return response.end('{"message":"This workspace may only be read."}');
    if (request.method === 'PUT') {
      // One more zero byte changes the sum that is answered, so the sender sees a difference. The
      // spoiled chunk is stored all the same, until the repeat overwrites it under the same index.
      const received = fate === 'damaged' ? Buffer.concat([content, Buffer.of(0)]) : content;
      chunks.set(url.pathname.split('/').at(-1)!, received);
      return response.end(JSON.stringify({ crc32c_hex: new Checksum().update(received).digestHex() }));
    }
    // The request for the record carries the number of chunks; joining them by index makes the
    // order of their arrival irrelevant.
    const whole = Array.from(
      { length: Number(url.searchParams.get('chunk_count')) },
      (_, i) => chunks.get(`${i}`)!,
    );
    const crc32c_hex = new Checksum().update(Buffer.concat(whole)).digestHex();
    // The query is sent back as the record, so its numbers are strings: a size of 10 comes back as
    // `'10'`.
    response.end(JSON.stringify({ ...Object.fromEntries(url.searchParams), crc32c_hex }));
  });
  // Port 0 lets the system pick a free one, which is read from `server.address()` afterwards.
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve));
  const apiBaseUrl = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  // `close` only refuses new connections; those kept alive have to be closed as well, or the
  // server would stay up.
  return { chunks, apiBaseUrl, [Symbol.asyncDispose]: async () => void server.close().closeAllConnections() };
}

const file = {
  workspaceId: 'w',
  name: 'orders.csv',
  content: new Blob(['0123456789'], { type: 'text/csv' }),
};
/**
 * At most 4 bytes a chunk cuts the 10 bytes of `file` into 4, 4 and 2.
 */
const settings = { authorization: { type: 'bearer', bearer: 't' } as const, maxChunkSizeBytes: 4 };

test('a file goes up in chunks although a connection is lost and a chunk is damaged', async () => {
  await using store = await chunkStore(request => ({ 1: 'lost' as const, 3: 'damaged' as const })[request]);
  const record = await uploadFileInChunks(file, { ...settings, apiBaseUrl: store.apiBaseUrl });
  expect(record).toMatchObject({
    name: 'orders.csv',
    extension: 'csv',
    content_type: 'text/csv',
    file_size: '10',
  });
  expect(Object.fromEntries([...store.chunks].sort().map(([index, bytes]) => [index, `${bytes}`]))).toEqual({
    0: '0123',
    1: '4567',
    2: '89',
  });
});

test('an upload that the service refuses ends at once and says why', async () => {
  // A 403 is not among the failures that are tried again, so this ends without any pause.
  await using store = await chunkStore(() => 'refused');
  const failure = await uploadFileInChunks(file, { ...settings, apiBaseUrl: store.apiBaseUrl }).catch(
    error => error,
  );
  expect(failure).toBeInstanceOf(ApiError);
  expect(failure.statusCode).toBe(403);
  expect(failure.message).toContain('This workspace may only be read.');
});

/** A line that all requests share; `sent` counts what went over it. */
function sharedLine(bytesPerSecond: (secondsPassed: number) => number) {
  // `active` divides the speed among the requests under way, and `tokens` collects the distinct
  // `Authorization` values.
  const line = { sent: 0, active: 0, tokens: new Set<string>() };
  const started = performance.now();
  const rate = () => bytesPerSecond((performance.now() - started) / 1000);
  const fetch: Fetch = async (url, init) => {
    line.tokens.add(init!.headers.Authorization!);
    const content = init!.body ? new Uint8Array(await (init!.body as Blob).arrayBuffer()) : undefined;
    line.active++;
    try {
      for (let left = content?.length ?? 0; left > 0; ) {
        // Bytes move once a second. When the signal ends a request, the pause throws and `finally`
        // gives its share back to the others.
        await pause(1000, init!.signal);
        const part = Math.min(left, rate() / line.active);
        left -= part;
        // Bytes of attempts that fail later count too, which shows how much was sent in vain.
        line.sent += part;
      }
    } finally {
      line.active--;
    }
    const sum = content && new Checksum().update(content).digestHex();
    // The record's request has no body; it gets back the sum it named, so the sender's last
    // comparison holds.
    return Response.json({ crc32c_hex: sum ?? new URL(url).searchParams.get('crc32c_hex') });
  };
  return { line, fetch };
}

// At 100,000 bytes a second, four uploads get 25,000 each, so chunks shrink to about 500,000
// bytes, or 20 seconds, and nothing is sent twice. On the second line, chunks cut at high speed
// may outlast their five minutes after the drop and be sent again with more time, hence up to
// three times the file.
test.each([
  ['a slow line', () => 100_000, 1],
  ['a line that becomes slow', (passed: number) => (passed < 20 ? 3_000_000 : 60_000), 3],
])('a large file gets up on %s, though its log-in is renewed on the way', async (_, speed, mostSent) => {
  vi.useFakeTimers();
  // Each attempt that runs out of time is logged there.
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const { line, fetch } = sharedLine(speed);
  let token = 0;
  const upload = uploadFileInChunks(
    { workspaceId: 'w', name: 'app.apk', content: new Blob([new Uint8Array(60 * 1024 * 1024)]) },
    {
      apiBaseUrl: 'http://service',
      fetch,
      authorization: async () => ({ type: 'bearer', bearer: String(token++) }),
    },
  );
  let isOver = false;
  upload.finally(() => {
    isOver = true;
  });
  // Fake time moves only here, a minute a step, for at most 200 minutes.
  for (let minutes = 0; !isOver && minutes < 200; minutes++) await vi.advanceTimersByTimeAsync(60_000);
  expect(await upload).toMatchObject({ crc32c_hex: expect.any(String) });
  expect(line.sent / (60 * 1024 * 1024)).toBeLessThan(mostSent + 0.01);
  // Each call for a token gives a new one, so equal counts mean that no request reused an earlier
  // one.
  expect(line.tokens.size).toBe(token);
});

test('a caller who gives up need not wait for the next try', async () => {
  await using store = await chunkStore(() => 'lost');
  const stop = new AbortController();
  // Taken before the timers are faked, because the caller's abort must still come in real time.
  const { setTimeout: wait } = globalThis;
  // The pause before the next try would never end by itself.
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  const target = { ...settings, apiBaseUrl: store.apiBaseUrl, signal: stop.signal };
  const upload = uploadFileInChunks(file, target);
  // The wrapper repeats requests by other code than the upload does, so both are held to the same
  // rule: fail with the signal's reason.
  const api = new VornApiWrapper({ authType: 'public', apiBaseUrl: store.apiBaseUrl });
  const read = api.users.getSelf({ signal: stop.signal });
  wait(() => stop.abort(new Error('Enough')), 100);
  await Promise.all([upload, read].map(asked => expect(asked).rejects.toThrow('Enough')));
});
