// The start that runs already, for those that come after it.
import { existsSync, linkSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';

let file = '';
let draft = '';

function read(from = file) {
  try {
    return JSON.parse(readFileSync(from, 'utf8'));
  } catch {
    return undefined;
  }
}

/** A number can belong to another program by now. */
function isStart(id) {
  try {
    process.kill(id, 0);
    const commandLine = `/proc/${id}/cmdline`;
    return !existsSync(commandLine) || readFileSync(commandLine, 'utf8').includes('start.mjs');
  } catch {
    return false;
  }
}

/** Whether a start that has written this file is still there. */
export const runs = path => isStart(read(path)?.id);

/** With the key to the local service in it. */
const write = state => writeFileSync(draft, JSON.stringify({ id: process.pid, ...state }), { mode: 0o600 });

/** Makes this the start that runs, unless there is one. */
function claim() {
  write({});
  try {
    linkSync(draft, file);
  } catch (error) {
    if (error.code === 'EEXIST') return false;
    throw error;
  } finally {
    rmSync(draft, { force: true });
  }
  process.on('exit', () => {
    if (read()?.id === process.pid) rmSync(file, { force: true });
  });
  return true;
}

/**
 * Gives what an earlier start has told in this file. Without one, this start is it, and has to tell the others when it
 * is ready.
 */
export async function earlierStart(path) {
  file = path;
  draft = `${file}.${process.pid}`;
  let isTold = false;
  while (!claim()) {
    const state = read();
    if (state?.isReady && isStart(state.id)) return state;
    if (!state || !isStart(state.id)) rmSync(file, { force: true });
    else {
      if (!isTold) console.log('vorn is being started already: waiting until it is there …');
      isTold = true;
      await new Promise(resolve => setTimeout(resolve, 200));
    }
  }
  return undefined;
}

export function tellReady(addresses) {
  write({ isReady: true, addresses });
  renameSync(draft, file);
}
