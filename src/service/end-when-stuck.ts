import { Worker } from 'node:worker_threads';

const beatMs = 500;
const longestSilenceMs = 20_000;

/** In a thread of its own, since nothing else happens in the first one while a query runs. It counts, so that a night's sleep is no silence. */
const watch = `
  const { beats, beatMs, most } = require('node:worker_threads').workerData;
  let last = 0;
  let missed = 0;
  setInterval(() => {
    const now = Atomics.load(beats, 0);
    missed = now === last ? missed + 1 : 0;
    last = now;
    if (missed <= most) return;
    require('node:fs').writeSync(2, 'The local service was stuck, as with a query without an end, and is started again.\\n');
    process.kill(process.pid, 'SIGKILL');
  }, beatMs);`;

/**
 * A query of somebody's test can go on for ever, and nobody could save anything any more. Whoever has started the service
 * starts it again, with all that it had acknowledged.
 */
export function endWhenStuck(): void {
  const beats = new Int32Array(new SharedArrayBuffer(4));
  setInterval(() => Atomics.add(beats, 0, 1), beatMs / 2).unref();
  const workerData = { beats, beatMs, most: longestSilenceMs / beatMs };
  new Worker(watch, { eval: true, workerData }).unref();
}
