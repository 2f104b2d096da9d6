import { EventEmitter } from 'node:events';
import { createRequire } from 'node:module';
import type { SandboxContext } from 'postman-sandbox';
import { mostConsoleEvents } from './step-result.ts';

/** What the library's program in the worker may say. Whatever else comes from there is a script's own invention. */
const allowed = new RegExp(
  `^(?:${[
    'load\\.\\w+',
    'initialize',
    'execution\\.(?:console|assertion|error)',
    'execution\\.(?:result|assertion|error|request|cookies|skipRequest)\\.[\\w-]+',
  ].join('|')})$`,
);

/** Messages are lists in which the first text is the name. */
const nameIn = (text: string): string => /^\[\["1"[^\]]*\],"([^"]*)"/.exec(text)?.[1] ?? '';

/** The way to the worker in which scripts run, as the library wants it: messages come as events. */
export class ScriptPort extends EventEmitter<{ message: [unknown] }> {
  private readonly send: (text: string) => void;
  private id = '';

  constructor(send: (text: string) => void) {
    super();
    this.send = send;
  }

  postMessage({ __init_uvm, __emit_uvm }: { __init_uvm?: string; __emit_uvm?: string }): void {
    this.send(__init_uvm ?? __emit_uvm ?? '');
  }

  /** One message a line. */
  hear(text: string): void {
    for (const line of text.split('\n')) {
      const name = nameIn(line);
      if (!allowed.test(name)) continue;
      if (name.startsWith('load.')) this.id = name.slice('load.'.length);
      this.emit('message', { __id_uvm: this.id, __emit_uvm: line });
    }
  }
}

/** Checks and lines of the console wait so long for what comes after them, in milliseconds. */
const longestWait = 20;
const longestBundle = 100_000;

/**
 * What the worker begins with: it waits for the library's own program. A script that writes without an end is cut off
 * here already, where its lines cost nothing.
 */
export const waitingWorker = `{
  // The library takes them away.
  const { MessageEvent } = self;
  const [post, dispatch, later, never] = [postMessage, dispatchEvent, setTimeout, clearTimeout].map(take =>
    take.bind(self));
  let id;
  let lines = 0;
  let said = [];
  let length = 0;
  let waiting;
  const tell = () => {
    never(waiting);
    waiting = undefined;
    if (said.length) post(said.join('\\n'));
    said = [];
    length = 0;
  };
  self.postMessage = ({ __id_uvm, __emit_uvm }) => {
    id = __id_uvm;
    const [, kind] = /^.{0,200}?"execution\\.(console|assertion)/.exec(__emit_uvm) ?? [];
    if (kind === 'console' && ++lines > ${mostConsoleEvents + 1}) return;
    said.push(__emit_uvm);
    length += __emit_uvm.length;
    if (!kind || length > ${longestBundle}) return tell();
    waiting ??= later(tell, ${longestWait});
  };
  addEventListener('message', event => {
    if (typeof event.data !== 'string') return;
    event.stopImmediatePropagation();
    lines = 0;
    if (id) dispatch(new MessageEvent('message', { data: { __id_uvm: id, __emit_uvm: event.data } }));
    else (0, eval)(event.data);
  });
}`;

/**
 * Comes after the library's program, whose own buffer for browsers reads texts letter by letter, and the whole answer anew
 * each time that a script asks for it. The browser does both at once.
 */
const quickTexts = `;{
  const { Buffer } = require('buffer');
  const Whole = Object.getPrototypeOf(Buffer);
  const own = Object.getPrototypeOf(Buffer.from(''));
  const { from } = Whole;
  const { toString } = own;
  const decoder = new TextDecoder('utf-8', { ignoreBOM: true });
  const decode = decoder.decode.bind(decoder);
  const readBase64 = Uint8Array.fromBase64?.bind(Uint8Array);
  Whole.from = function (value, encoding, ...more) {
    if (readBase64 && encoding === 'base64' && typeof value === 'string') {
      try {
        return from.call(this, readBase64(value).buffer);
      } catch {
        // The library's own reader overlooks much.
      }
    }
    return from.call(this, value, encoding, ...more);
  };
  own.toString = function (encoding = 'utf8', start = 0, end = this.length) {
    const isPlain = /^utf-?8$/i.test(encoding) && start >= 0 && end >= start;
    return isPlain ? decode(this.subarray(start, end)) : toString.apply(this, arguments);
  };
}`;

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
      new LibrarySandbox().initialize(
        {},
        { bootCode: bootCode + quickTexts, _sandbox: port },
        (error, context) => (error ? reject(error) : resolve(context)),
      );
    });
  });
}
