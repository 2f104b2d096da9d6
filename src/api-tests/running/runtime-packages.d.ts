/** What is used of packages that bring no types of their own. */

declare module 'postman-collection' {
  export class Collection {
    constructor(definition: object);
    toJSON(): object;
  }
  export class VariableScope {
    constructor(definition: object);
    set(name: string, value: unknown): void;
    toObject(): Record<string, unknown>;
  }
  export class ProxyConfigList {
    constructor(parent: object, list: object[]);
  }
  export interface Item {
    id: string;
  }
  export interface Request {
    toJSON(): object;
  }
  export interface Response {
    code: number;
    status?: string;
    headers: { all(): { key: string; value: string }[] };
    stream?: Uint8Array;
    responseTime: number;
  }
  const library: {
    Collection: typeof Collection;
    ProxyConfigList: typeof ProxyConfigList;
    VariableScope: typeof VariableScope;
  };
  export default library;
}

declare module '@postman/tough-cookie' {
  export class CookieJar {
    constructor(store: undefined, options: { looseMode: boolean });
    static fromJSON(json: unknown): CookieJar;
    toJSON(): object;
  }
  const library: { CookieJar: typeof CookieJar };
  export default library;
}

declare module 'postman-runtime' {
  import type { Item, Request, Response, VariableScope } from 'postman-collection';

  export interface Cursor {
    /** Of one run of one item. */
    ref: string;
    position: number;
  }
  type Failure = (Error & { code?: string }) | null;

  interface SandboxAssertion {
    name: string;
    skipped: boolean;
    passed: boolean;
    error: { name: string; message: string } | null;
  }

  export interface RunListeners {
    beforeItem(error: Failure, cursor: Cursor, item: Item): void;
    /** `return` has `nextRequest` only when the script has named one, or null for the end. */
    script(error: Failure, cursor: Cursor, result?: { return?: { nextRequest?: string | null } }): void;
    assertion(cursor: Cursor, assertions: SandboxAssertion[]): void;
    console(cursor: Cursor, level: string, ...messages: unknown[]): void;
    exception(cursor: Cursor, error: Error): void;
    /** Of the item's own request, not of those that its scripts send. */
    response(
      error: Failure,
      cursor: Cursor,
      response: Response | undefined,
      request: Request,
      item: Item,
    ): void;
    item(error: Failure, cursor: Cursor, item: Item): void;
    done(error: Failure): void;
  }

  export interface Run {
    start(listeners: RunListeners): void;
    state: Record<'environment' | 'globals' | 'collectionVariables' | '_variables', VariableScope>;
  }

  export class Runner {
    run(collection: unknown, options: object, created: (error: Failure, run: Run) => void): void;
  }
  const library: { Runner: typeof Runner };
  export default library;
}

declare module 'postman-sandbox' {
  /** What a script finds in `pm`. */
  export interface ScriptContext {
    request?: { toJSON(): { proxy?: unknown } };
    [part: string]: unknown;
  }
  export interface SandboxContext {
    // biome-ignore lint/suspicious/noExplicitAny: every event has arguments of its own
    on(event: string, listener: (...args: any[]) => void): void;
    execute(
      event: object,
      options: {
        cursor: object;
        context: ScriptContext;
        legacy?: { _itemId?: string; _itemPath?: string[] };
      },
      done: (error: Error | null) => void,
    ): void;
    dispose(): void;
  }
  const library: {
    createContext(options: object, created: (error: Error | null, context: SandboxContext) => void): void;
  };
  export default library;
}
