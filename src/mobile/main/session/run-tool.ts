import { execFile } from 'node:child_process';
import { promisify } from 'node:util';

const run = promisify(execFile);
const longestMs = 30_000;

/** What a program of the device makers' tools says. Its arguments reach it as they are: no shell reads them. */
export async function runTool(program: string, ...args: string[]): Promise<string> {
  const { stdout } = await run(program, args, { timeout: longestMs, maxBuffer: 64 * 1024 * 1024 });
  return stdout;
}
