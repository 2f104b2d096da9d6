import type { Agent } from 'node:http';
import cookieLibrary, { type CookieJar } from '@postman/tough-cookie';
import collectionLibrary, { type Item, type ProxyConfigList, type VariableScope } from 'postman-collection';
import runtime, { type Cursor, type Run, type RunListeners } from 'postman-runtime';
import type { SandboxContext, ScriptContext } from 'postman-sandbox';
import { carryFormDataFileReferences, processPostmanItems } from '../document/saved-form.ts';
import type { PostmanItem, StepExecutionResult } from '../document/types.ts';
import { FLOW_NAMESPACE } from '../document/vocabulary.ts';
import type { FlowRun, RunPlan } from './contract.ts';
import { readFiles } from './files-of-run.ts';
import { addAssertion, addConsoleEvent, addResponse, addScriptError } from './step-result.ts';

/** Of an answer. One without an end would fill the machine. */
const mostBytes = 200 * 2 ** 20;

/** Between two flows of a test: what scripts have set, and who is logged in. */
export interface RunState {
  cookies: CookieJar;
  environment: VariableScope;
  /** What the environment held before scripts have changed it. */
  supplied: Map<string, string>;
  globals: VariableScope;
  local: VariableScope;
  /** Variables that a script has changed among those that came from outside; undefined are those it took away. */
  changed: Map<string, unknown>;
}

export function startState({ cookies }: Pick<RunPlan, 'cookies'>): RunState {
  return {
    cookies: cookies
      ? cookieLibrary.CookieJar.fromJSON(cookies)
      : new cookieLibrary.CookieJar(undefined, { looseMode: true }),
    environment: new collectionLibrary.VariableScope({}),
    supplied: new Map(),
    globals: new collectionLibrary.VariableScope({}),
    local: new collectionLibrary.VariableScope({}),
    changed: new Map(),
  };
}

/** Of a flow that runs several times; `number` counts from 1. */
export interface Turn {
  number: number;
  of: number;
}

/** The library tells also by which proxy a request was sent, and that is the person's own password. */
function forScript({ request, ...context }: ScriptContext): ScriptContext {
  if (!request) return context;
  const { proxy: _, ...shown } = request.toJSON();
  return { ...context, request: { toJSON: () => shown } };
}

/** Where scripts run. Ready before it is needed, and one for all flows of a test. */
export class ScriptHost {
  private listeners: Partial<RunListeners> = {};
  private readonly context: Promise<SandboxContext>;

  constructor(context: Promise<SandboxContext>) {
    this.context = context;
    context.then(
      open => {
        open.on('console', (...event) => this.listeners.console?.(...(event as [Cursor, string])));
        open.on('execution.error', (cursor, error) => this.listeners.exception?.(cursor, error));
        open.on('execution.assertion', (cursor, found) => this.listeners.assertion?.(cursor, found));
      },
      // Whoever needs it first is told.
      () => {},
    );
  }

  /** The option that makes a run use it. The run would end it otherwise, and knows of no turns. */
  async optionFor(
    listeners: RunListeners,
    { number, of }: Turn,
    placeOf: (itemId: string | undefined) => string[],
  ): Promise<object> {
    this.listeners = listeners;
    const context = await this.context;
    const execute: SandboxContext['execute'] = (event, options, done) => {
      const cursor = { ...options.cursor, iteration: number - 1, cycles: of };
      const legacy = { ...options.legacy, _itemPath: placeOf(options.legacy?._itemId) };
      context.execute(event, { ...options, cursor, legacy, context: forScript(options.context) }, done);
    };
    const instance = Object.create(context, { dispose: { value: () => {} }, execute: { value: execute } });
    return { external: true, instance };
  }
}

/**
 * Runs the requests of one flow in their order, and tells each one's result when it has it. Gives the request that a
 * script wants next and that is not of this flow; null when it wants none.
 */
export async function runFlow(
  { collection, variables, environment: supplied = {}, files = [] }: FlowRun,
  state: RunState,
  {
    proxy,
    strictSSL,
    agents,
    turn = { number: 1, of: 1 },
  }: Pick<RunPlan, 'proxy' | 'strictSSL'> & { agents?: { http: Agent }; turn?: Turn },
  host: ScriptHost,
  onStep: (stepId: string, result: StepExecutionResult) => void,
): Promise<string | null | undefined> {
  const given = Object.fromEntries(
    Object.entries({ ...variables, ...Object.fromEntries(state.changed) }).filter(
      ([, value]) => value !== undefined,
    ),
  );
  const definition = {
    ...collection,
    variable: Object.entries(given).map(([key, value]) => ({ key, value })),
  };
  const items: PostmanItem[] = [];
  processPostmanItems(collection.item ?? [], item => items.push(item));
  const results = new Map<string, StepExecutionResult>();
  const resultOf = ({ ref }: Cursor): StepExecutionResult => {
    const known = results.get(ref) ?? { assertions: [], vornConsoleEvents: [] };
    results.set(ref, known);
    return known;
  };

  let wanted: string | null | undefined;
  const { promise, resolve, reject } = Promise.withResolvers<void>();
  const listeners: RunListeners = {
    assertion: (cursor, assertions) => addAssertion(resultOf(cursor), assertions),
    console: (cursor, level, ...messages) => addConsoleEvent(resultOf(cursor), level, messages),
    exception: (cursor, error) => addScriptError(resultOf(cursor), error),
    beforeItem() {
      wanted = undefined;
    },
    script(_, __, result) {
      if (result?.return && 'nextRequest' in result.return) wanted = result.return.nextRequest;
    },
    response: (error, cursor, response, request) => addResponse(resultOf(cursor), error, response, request),
    item(_, cursor, { id }: Item) {
      const result = resultOf(cursor);
      const planned = items.find(item => item.id === id);
      // The runtime forgets by which names the editor knows the files.
      if (result.request && planned) carryFormDataFileReferences({ request: result.request }, planned);
      onStep(id, result);
      results.delete(cursor.ref);
    },
    done: error => (error ? reject(error) : resolve()),
  };
  const { environment, globals, local } = state;
  for (const [name, value] of Object.entries(supplied)) {
    if (state.supplied.has(name)) continue;
    state.supplied.set(name, value);
    environment.set(name, value);
  }
  /** As in the program that the request came from. */
  const placeOf = (id: string | undefined) => {
    const { name = '', vornFolders = [] } = items.find(item => item.id === id) ?? {};
    return [collection.info?.name ?? '', ...vornFolders.map(folder => folder.name ?? ''), name];
  };
  const hostOption = await host.optionFor(listeners, turn, placeOf);
  const run = await new Promise<Run>((created, failed) =>
    new runtime.Runner().run(
      new collectionLibrary.Collection(definition),
      {
        environment,
        globals,
        localVariables: local,
        // Only the user ends a request that takes long.
        timeout: { global: 0, request: 0, script: 0 },
        fileResolver: readFiles(files),
        requester: {
          // The other one leaves letters beyond ASCII in the path, which many servers refuse.
          useWhatWGUrlParser: true,
          cookieJar: state.cookies,
          strictSSL,
          followRedirects: true,
          timings: true,
          maxResponseSize: mostBytes,
          agents,
        },
        ignoreProxyEnvironmentVariables: true,
        ...(proxy && { proxies: proxyList(proxy) }),
        host: hostOption,
      },
      (error, made) => (error ? failed(error) : created(made)),
    ),
  );
  run.start(listeners);
  await promise;
  keepState(state, run, given);
  return wanted;
}

function proxyList({ username, ...proxy }: NonNullable<RunPlan['proxy']>): ProxyConfigList {
  const config = { ...proxy, username, authenticate: username !== undefined };
  return new collectionLibrary.ProxyConfigList({}, [config]);
}

function keepState(state: RunState, run: Run, given: Record<string, unknown>): void {
  state.environment = run.state.environment;
  state.globals = run.state.globals;
  state.local = run.state._variables;
  const left = run.state.collectionVariables.toObject();
  // What a script has taken away is gone for the flows after it, too.
  for (const name of Object.keys({ ...given, ...left })) {
    if (given[name] !== left[name]) state.changed.set(name, left[name]);
  }
}

/** What scripts have set, the way a later request would see it. */
export function changedVariables(state: RunState): Record<string, string> {
  const { changed, globals, environment, supplied, local } = state;
  const set = Object.entries(environment.toObject()).filter(([name, value]) => supplied.get(name) !== value);
  const values = {
    ...globals.toObject(),
    ...Object.fromEntries(changed),
    ...Object.fromEntries(set),
    ...local.toObject(),
  };
  return Object.fromEntries(
    Object.entries(values)
      .filter(([name, value]) => value !== undefined && !name.startsWith(FLOW_NAMESPACE))
      .map(([name, value]) => [name, typeof value === 'string' ? value : JSON.stringify(value)]),
  );
}
