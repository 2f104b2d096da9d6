import { promisify } from 'node:util';

const { setTimeout: later, clearTimeout: forget } = globalThis;
const turns = new WeakSet<object>();

/**
 * Between two of its steps the runtime asks for a timer of 0 ms, which takes more than one: a request has seven of them
 * and would wait most of its time. The next turn of the event loop does as well.
 */
export function takeTurnsAtOnce(): void {
  const next = (work: () => void, ms?: number, ...given: []) => {
    if (ms) return later(work, ms, ...given);
    const turn = setImmediate(work, ...given);
    turns.add(turn);
    return turn;
  };
  const pause = { [promisify.custom]: promisify(later) };
  globalThis.setTimeout = Object.assign(next, pause) as unknown as typeof setTimeout;
  globalThis.clearTimeout = timer => {
    if (timer && turns.has(timer as object)) clearImmediate(timer as unknown as NodeJS.Immediate);
    else forget(timer);
  };
}
