/*
 * Takes in the answer of a server and offers one way to read, compare and show it, wherever it
 * lies. Up to 500,000 bytes it is parsed and kept here; a longer one goes as bytes to a worker
 * thread, so that parsing and searching it do not block this one. Status and headers stay here in
 * both cases. Whoever holds an answer calls `release` at the end, as a thread would otherwise go
 * on waiting for questions.
 */
import { once } from 'node:events';
import { Worker } from 'node:worker_threads';
import { namesInPath, stringify } from '../../model/page/index.ts';
import {
  answerOf,
  type HttpAnswer,
  headOf,
  piecesOf,
  readHttpAnswer,
  saysJson,
  withoutRoot,
} from '../../model/steps/index.ts';
import type { Mismatch } from '../../model/steps/script/index.ts';
import { programOfThread, type Question } from './answer-thread.ts';
import { compareInTime, reasonOf } from './compare-in-time.ts';

/** An answer of a server. A long one stays in a thread of its own, from which only what is asked for comes here. */
export interface HeldAnswer {
  head: Pick<HttpAnswer, 'status' | 'headers'>;
  read(source: string | undefined, target?: string): Promise<unknown>;
  /** `actual` is what the value begins with. */
  compare(
    place: { source?: string | undefined; target?: string | undefined },
    assertion: string,
    expected: string,
  ): Promise<{ mismatch: Mismatch | undefined; actual: string }>;
  /** For whoever wants to see it. */
  show(): Promise<HttpAnswer>;
  release(): void;
}

/** So much is read between two frames of a window. */
const longBytes = 500_000;

export async function holdAnswer(response: Response): Promise<HeldAnswer> {
  const pieces = await piecesOf(response);
  const isLong = pieces.reduce((sum, { length }) => sum + length, 0) > longBytes;
  return isLong ? heldInThread(response, pieces) : heldHere(answerOf(response, pieces));
}

export const compareHere = (actual: unknown, assertion: string, expected: string) => ({
  mismatch: compareInTime(assertion, actual, expected),
  actual: stringify(actual),
});

function heldHere(answer: HttpAnswer): HeldAnswer {
  const { status, headers } = answer;
  return {
    head: { status, headers },
    read: async (source, target) => readHttpAnswer(answer, source, target),
    compare: async ({ source, target }, ...comparison) =>
      compareHere(readHttpAnswer(answer, source, target), ...comparison),
    show: async () => answer,
    release() {},
  };
}

function heldInThread(response: Response, pieces: Uint8Array[]): HeldAnswer {
  const head = headOf(response);
  const short = heldHere(head);
  const bytes = Buffer.concat(pieces);
  // The program is text, hence `eval`. The bytes are moved, not copied, so `bytes` is empty here
  // afterwards; a buffer of this length has its memory to itself, which makes that possible.
  const thread = new Worker(programOfThread, {
    eval: true,
    workerData: { bytes, isJson: saysJson(response) },
    transferList: [bytes.buffer],
  });
  // An exit, by `release` or by a failure, rejects the question that is waiting and each later
  // one.
  const ended = once(thread, 'exit').then(() =>
    Promise.reject(new Error('The answer is too long to be read')),
  );
  // Whoever asks is told.
  ended.catch(() => {});
  // Without a listener, an error in the thread would be thrown as an uncaught one in this process.
  thread.on('error', () => {});
  const ask = async <Answer>(question: Question): Promise<Answer> => {
    thread.postMessage(question);
    // Messages bear no mark of their question: the next one counts as the answer, so a caller has
    // to wait for it before asking again.
    const [{ error, answer }] = await Promise.race([once(thread, 'message'), ended]);
    if (error) throw reasonOf(error);
    return answer;
  };
  const isInHead = (source: string | undefined) => source === 'status' || source === 'header';
  const placeOf = (source = 'body', target = ''): Question => ({
    source,
    names: source === 'json' ? namesInPath(withoutRoot(target)) : [],
  });
  return {
    head,
    async read(source, target) {
      if (isInHead(source)) return short.read(source, target);
      const found = await ask<object>(placeOf(source, target));
      // The thread knows only the body, so the head is added here.
      return source === 'response' ? { ...head, ...found } : found;
    },
    compare({ source, target }, assertion, expected) {
      if (isInHead(source)) return short.compare({ source, target }, assertion, expected);
      return ask({ ...placeOf(source, target), comparison: [assertion, expected] });
    },
    show: async () => ({ ...head, ...(await ask<object>({ isToShow: true })) }),
    release: () => void thread.terminate(),
  };
}
