/*
 * Loads the snippet of a step, with the values of its parameters, and runs it in the page.
 * `loadSnippet` takes the code from the step or fetches it, and `toFunction` parses it and makes a
 * function with arguments to match. `callSnippet` wraps that function in a promise that settles by
 * its return value or its callback, and `endsInTime` limits the wait. `Undecided` is thrown where
 * the script could not be loaded, parsed or finished in time, `StepFailure` where it went wrong
 * while running.
 */
import { type Node, parse } from 'acorn';
import {
  isInlineSnippetDescriptor,
  isLegacyInlineJavaScriptDescriptor,
  isReusableSnippetDescriptor,
  type JavaScriptDescriptor,
  type SnippetParameterOverride,
  say,
} from '../../model/page/index.ts';
import {
  codeOfSnippet,
  resolveSnippetParameterValues,
  reusableSnippetId,
  type Snippet,
} from '../../model/steps/index.ts';
import { DocumentGone } from '../chrome/script-worlds.ts';
import { awaitDocument } from '../pages/next-document.ts';
import { workspaceApi } from '../service-calls.ts';
import { StepFailure, Undecided } from '../step-failure.ts';
import type { StepRun } from '../step-run.ts';
import { resolveValue } from './values.ts';

interface LoadedSnippet {
  /** The code as it was written. */
  code: string;
  snippet: Snippet;
  /** The values of its parameters by name. */
  parameters: Record<string, unknown>;
}

/** The snippet that a step refers to, from the step itself or from the service. */
export async function loadSnippet(run: StepRun, descriptor: JavaScriptDescriptor): Promise<LoadedSnippet> {
  const snippet = await findSnippet(run, descriptor);
  const overrides: SnippetParameterOverride[] =
    isInlineSnippetDescriptor(descriptor) || isReusableSnippetDescriptor(descriptor)
      ? descriptor.parameterOverrides
      : [];
  const given = resolveSnippetParameterValues(snippet.parameters ?? [], overrides);
  return {
    code: codeOfSnippet(snippet),
    snippet,
    parameters: resolveValue(given, run.session.variables),
  };
}

async function findSnippet(run: StepRun, descriptor: JavaScriptDescriptor): Promise<Snippet> {
  if (isInlineSnippetDescriptor(descriptor)) return descriptor.inlineSnippet ?? {};
  if (isLegacyInlineJavaScriptDescriptor(descriptor)) return { body: descriptor.encodedJS };
  const { api } = workspaceApi(run.session, say`Reusable snippets`);
  const id = isReusableSnippetDescriptor(descriptor) ? descriptor.snippetId : reusableSnippetId(descriptor)!;
  try {
    return (await api.snippets.getSnippet(id)) as Snippet;
  } catch {
    throw new Undecided(
      say`The reusable snippet of this step could not be loaded; it may have been deleted.`,
    );
  }
}

/** Runs a snippet among the page's own scripts and gives what it returns, or hands to its callback. */
export async function runSnippet(run: StepRun, descriptor: JavaScriptDescriptor): Promise<unknown> {
  const { code, parameters } = await loadSnippet(run, descriptor);
  const frame = run.frame;
  await awaitDocument(run, frame);
  try {
    // Parsing comes before `beginToAct`, so code with a syntax error gets no further than this and
    // ends as `Undecided`.
    const { source, args } = toFunction(code, parameters, plainVariables(run));
    run.beginToAct();
    return await endsInTime(frame.worlds.call(frame.driver, 'page', callSnippet(source), [args]));
  } catch (error) {
    if (error instanceof StepFailure || error instanceof DocumentGone) throw error;
    const message = say`The script failed: ${(error as Error).message.replace(/\.$/, '')}.`;
    throw error instanceof SyntaxError ? new Undecided(message) : new StepFailure(message);
  }
}

const longestScriptMs = 5 * 60_000;

/** A script may never call back, and nothing would come after it. */
async function endsInTime<Value>(script: Promise<Value>): Promise<Value> {
  let timer: NodeJS.Timeout | undefined;
  const limit = new Promise<never>((_, reject) => {
    const message = say`The script failed: it has not come to its end within 5 minutes.`;
    timer = setTimeout(() => reject(new Undecided(message)), longestScriptMs);
  });
  try {
    // Losing the race does not stop the script; only the wait for it ends.
    return await Promise.race([script, limit]);
  } finally {
    // A timer left running would keep the process alive for up to 5 minutes.
    clearTimeout(timer);
  }
}

/** Marks the place of the callback among the arguments. */
const callbackMark = { __vornCallback: true };

/**
 * Runs in the page. An argument comes wrapped as `{ value }`, so that a value of null differs from
 * a parameter without a value, which is null itself and becomes undefined. The callback's mark
 * becomes `resolve`. Where there is a callback, a returned undefined is ignored and the promise
 * waits on; whichever gives a value first wins. The call is made inside `then`, so an error thrown
 * at once rejects as well.
 */
const callSnippet = (source: string) => `(args) => new Promise((resolve, reject) => {
  const takesCallback = args.some(arg => arg?.__vornCallback);
  const all = args.map(arg => (arg === null ? undefined : arg.__vornCallback ? resolve : arg.value));
  Promise.resolve().then(() => (${source})(...all)).then(value => {
    if (!takesCallback || value !== undefined) resolve(value);
  }, reject);
})`;

interface FunctionNode extends Node {
  type: 'FunctionDeclaration' | 'FunctionExpression' | 'ArrowFunctionExpression';
  params: (Node & { name?: string; left?: Node & { name?: string } })[];
}

const functionTypes = ['FunctionDeclaration', 'FunctionExpression', 'ArrowFunctionExpression'];

/**
 * A snippet is either a function, whose parameters get their values by their names, with `callback` for what it gives
 * later and the first one for the test's variables; or it is plain code, whose last expression is its value.
 */
function toFunction(
  code: string,
  parameters: Record<string, unknown>,
  variables: Record<string, unknown>,
): { source: string; args: unknown[] } {
  const options = {
    ecmaVersion: 'latest',
    allowReturnOutsideFunction: true,
    allowAwaitOutsideFunction: true,
  } as const;
  const { body } = parse(code, options);
  const [first] = body as unknown as (Node & { expression?: Node })[];
  const candidate = (first?.type === 'ExpressionStatement' ? first.expression : first) as
    | FunctionNode
    | undefined;
  // Only a lone function counts; with another statement beside it the code is plain.
  if (body.length === 1 && candidate && functionTypes.includes(candidate.type)) {
    const args = candidate.params.map((parameter, at) => {
      // A parameter with a default, such as `b = 1`, has its name in `left`; a destructured one
      // has none.
      const name = parameter.name ?? parameter.left?.name ?? '';
      if (name === 'callback') return callbackMark;
      if (Object.hasOwn(parameters, name)) return { value: parameters[name] };
      // For `(test, id, callback)` with only `id` given, the arguments are the variables, the
      // value of `id` and the mark. A later parameter without a value gets null, so its default
      // applies in the page.
      return at === 0 ? { value: { variables } } : null;
    });
    return { source: code.slice(candidate.start, candidate.end), args };
  }
  const last = body.at(-1) as (Node & { expression?: Node }) | undefined;
  // `const a = 2; a * 3` becomes `const a = 2;` and `return (a * 3);`. Code that ends in another
  // kind of statement is kept whole and needs a `return` of its own to give a value.
  const returned =
    last?.type === 'ExpressionStatement' && last.expression
      ? `${code.slice(0, last.start)}\nreturn (${code.slice(last.expression.start, last.expression.end)});`
      : code;
  const names = Object.keys(parameters).filter(name => /^[\p{L}_$][\p{L}\p{N}_$]*$/u.test(name));
  // The line break before the last brace keeps a comment at the end of the code from swallowing
  // it.
  return {
    source: `async (${names.join(', ')}) => { ${returned}\n}`,
    args: names.map(name => ({ value: parameters[name] })),
  };
}

/** The user's variables by their short names. */
function plainVariables({ session }: StepRun): Record<string, unknown> {
  const user = (session.variables.user ?? {}) as unknown as Record<string, { value?: unknown }>;
  return Object.fromEntries(Object.entries(user).map(([name, variable]) => [name, variable?.value]));
}
