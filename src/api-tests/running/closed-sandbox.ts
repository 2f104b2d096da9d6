import { EventEmitter } from 'node:events';
import { createRequire } from 'node:module';
import type { SandboxContext } from 'postman-sandbox';
import { mostConsoleEvents } from './step-result.ts';

/** The way to the worker in which scripts run, as the library wants it: messages come as events. */
export class ScriptPort extends EventEmitter<{ message: [unknown] }> {
  readonly postMessage: (message: unknown) => void;

  constructor(postMessage: (message: unknown) => void) {
    super();
    this.postMessage = postMessage;
  }
}

/**
 * What the worker begins with: it waits for the library's own program. A script that writes without an end is cut off
 * here already, where its lines cost nothing.
 */
export const waitingWorker = `
  const post = postMessage.bind(self);
  let lines = 0;
  addEventListener('message', () => { lines = 0; });
  self.postMessage = message => {
    const isLine = String(message.__emit_uvm).slice(0, 200).includes('"execution.console"');
    if (!isLine || ++lines <= ${mostConsoleEvents + 1}) post(message);
  };
  addEventListener('message', ({ data }) => { eval(data.__init_uvm); }, { once: true });
`;

type Done<Result> = (error: Error | null, result: Result) => void;
type Sandbox = SandboxContext & {
  initialize(own: object, connection: object, done: Done<SandboxContext>): void;
};

/**
 * The library's sandbox with its scripts in a browser's worker. It takes its own place for theirs, and would send them
 * the program for Node.
 */
export async function openSandbox(port: ScriptPort): Promise<SandboxContext> {
  const load = createRequire(createRequire(import.meta.url).resolve('postman-sandbox'));
  const { __self, __bootCodeExecutor, __exceptionHandler } = load('uvm/lib/worker.browser.js');
  Object.assign(load('uvm/lib/worker.js'), { __self, __bootCodeExecutor, __exceptionHandler });
  const readProgram: (done: Done<string>) => void = load('./.cache/bootcode.browser.js');
  const LibrarySandbox: new () => Sandbox = load('./lib/postman-sandbox.js');
  return new Promise((resolve, reject) => {
    readProgram((unread, bootCode) => {
      if (unread) return reject(unread);
      new LibrarySandbox().initialize({}, { bootCode, _sandbox: port }, (error, context) =>
        error ? reject(error) : resolve(context),
      );
    });
  });
}
