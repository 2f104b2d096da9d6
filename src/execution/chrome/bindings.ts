/*
 * Lets a script in a frame call a function of this process and await its result, although the
 * protocol's binding itself only carries one string one way. The script's half numbers each call,
 * keeps its promise waiting and sends the number and arguments as JSON through a raw binding. The
 * process's half finds the handler and the calling context, awaits the handler and calls the reply
 * function in that same context, which settles the promise with that number.
 */
import type { CDPSession } from 'puppeteer-core';
import { messageOf } from '../../model/page/index.ts';
import type { WorldName } from '../contract.ts';
import { isolatedWorldName, type ScriptContext, type ScriptContexts } from './script-contexts.ts';
import { type Sessions, tell } from './sessions.ts';

type Handler = (context: ScriptContext, ...args: unknown[]) => unknown;

interface Call {
  number: number;
  args: unknown[];
}

/** Functions of this process that scripts in frames can call. */
export class Bindings {
  private readonly handlers = new Map<string, Handler>();

  constructor(
    private readonly sessions: Sessions,
    private readonly contexts: ScriptContexts,
  ) {
    sessions.prepare(session => {
      session.on('Runtime.bindingCalled', event => this.answer(session, event));
    });
  }

  expose(name: string, world: WorldName, handler: Handler): void {
    if (this.handlers.has(name)) throw new Error(`The function ${name} is exposed already`);
    this.handlers.set(name, handler);
    const source = bindingSource(name);
    this.sessions.prepare(session => {
      // With a context name the protocol adds the raw function only to contexts so named; without
      // one it adds it to all of them.
      const where = world === 'isolated' ? { executionContextName: isolatedWorldName } : {};
      tell(session, 'Runtime.addBinding', { name: rawName(name), ...where });
      // For the isolated world only the raw function is set up here; the wrapper has to be run
      // there from its source.
      if (world === 'page')
        tell(session, 'Page.addScriptToEvaluateOnNewDocument', { source, runImmediately: true });
    });
  }

  private async answer(
    session: CDPSession,
    { name, payload, executionContextId }: { name: string; payload: string; executionContextId: number },
  ): Promise<void> {
    // The event carries the raw name: a function exposed as save is called as save__call and
    // answered through save__reply.
    const handler = [...this.handlers].find(([exposed]) => rawName(exposed) === name);
    const context = this.contexts.byId(session, executionContextId);
    if (!handler || !context) return;
    const { number, args } = JSON.parse(payload) as Call;
    // On success problem is undefined, which JSON leaves out, so the page's reply function
    // receives undefined there and resolves.
    const reply = (value: unknown, problem?: string) =>
      tell(session, 'Runtime.callFunctionOn', {
        functionDeclaration: `(...reply) => globalThis[${JSON.stringify(replyName(handler[0]))}]?.(...reply)`,
        uniqueContextId: context.uniqueId,
        arguments: [{ value: number }, { value }, { value: problem }],
      });
    try {
      reply(await handler[1](context, ...args));
    } catch (error) {
      reply(undefined, messageOf(error));
    }
  }
}

const rawName = (name: string) => `${name}__call`;
const replyName = (name: string) => `${name}__reply`;

/** Makes the function in whichever world it runs; a second run changes nothing. */
export const bindingSource = (name: string): string =>
  `(${makeBinding})(${JSON.stringify(name)}, ${JSON.stringify(rawName(name))}, ${JSON.stringify(replyName(name))});`;

/** Runs in pages: it may use nothing but its arguments. */
function makeBinding(name: string, raw: string, reply: string): void {
  // biome-ignore lint/suspicious/noExplicitAny: the page's global object, under names that come as text
  const scope: Record<string, any> = globalThis;
  // Another run would put a new, empty map behind the reply function, and calls still waiting
  // would never settle.
  if (scope[name]) return;
  const waiting = new Map<number, { resolve(value: unknown): void; reject(error: Error): void }>();
  let calls = 0;
  const define = (key: string, value: unknown) =>
    Object.defineProperty(scope, key, { value, configurable: true });
  define(name, (...args: unknown[]) => {
    const number = ++calls;
    return new Promise((resolve, reject) => {
      waiting.set(number, { resolve, reject });
      // The promise must be in the map before the call goes out. Arguments travel as JSON, so an
      // undefined one arrives as null.
      scope[raw](JSON.stringify({ number, args }));
    });
  });
  define(reply, (number: number, value: unknown, problem?: string) => {
    const call = waiting.get(number);
    // Each number settles once: a second reply with it finds nothing.
    waiting.delete(number);
    if (problem === undefined) call?.resolve(value);
    else call?.reject(new Error(problem));
  });
}
