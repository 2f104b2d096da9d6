/*
 * Builds, as text, the program of a worker thread that keeps one long answer and replies to
 * questions about it. The bytes are read once, when the thread starts; each message then gets one
 * message back, with either an `answer` or an `error`. A question asks for what to show, for the
 * value found along `names`, or for that value compared. The functions that the thread needs go
 * into the text as their own source, so each has to work without the imports and constants of its
 * module.
 */
import { memberAt } from '../../model/page/index.ts';
import { keepLongNumbers, readBody } from '../../model/steps/long-numbers.ts';
import { findMismatch } from '../../model/steps/script/index.ts';
import { longestPatternMs } from './compare-in-time.ts';

/** What is asked of the thread in which a long answer lies: a value, what comes of comparing it, or what to show. */
export interface Question {
  source?: string;
  names?: string[];
  comparison?: [assertion: string, expected: string];
  isToShow?: boolean;
}

type Body = ReturnType<typeof readBody>;

/** In letters. */
const mostShown = 2_000_000;
const longestActual = 10_000;

/** The beginning of a long value. What is left of it is as it was: no text and no number is cut. */
function beginningOf(value: unknown, most: number): unknown {
  // The whole copy shares this budget: a string costs its length, any other value 8, and a kept
  // entry the length of its name. With `most` at 18, `[12, "ab"]` pays 8 for the array, 8 for 12
  // and 1 for the name "0"; the 1 that is left does not cover "ab", so `[12]` comes back.
  let left = most;
  const copy = (value: unknown): unknown => {
    left -= typeof value === 'string' ? value.length : 8;
    if (left < 0) return undefined;
    if (typeof value !== 'object' || value === null) return value;
    const entries: [string, unknown][] = [];
    for (const name in value) {
      const kept = copy((value as Record<string, unknown>)[name]);
      // Parsed JSON holds no undefined, so this means that the budget is spent. It stays below
      // zero, which ends the loops of the outer objects as well.
      if (kept === undefined) break;
      left -= name.length;
      entries.push([name, kept]);
    }
    return Array.isArray(value) ? entries.map(([, kept]) => kept) : Object.fromEntries(entries);
  };
  return copy(value);
}

/** Stands in the thread as text: it uses nothing from outside of it but what it is given. */
function serve(
  { parentPort, workerData }: typeof import('node:worker_threads'),
  { runInNewContext }: typeof import('node:vm'),
  tools: {
    readBody: typeof readBody;
    keepLongNumbers: typeof keepLongNumbers;
    memberAt: typeof memberAt;
    findMismatch: typeof findMismatch;
    beginningOf: typeof beginningOf;
  },
  most: { shown: number; actual: number; patternMs: number },
): void {
  const { bytes, isJson } = workerData as { bytes: Uint8Array; isJson: boolean };
  const content = tools.readBody(new TextDecoder().decode(bytes), isJson, tools.keepLongNumbers);

  const shown = (): Body & { isCut?: true } => {
    const { json, body = '' } = content;
    if (body.length <= most.shown) return content;
    const beginning = tools.beginningOf(json, most.shown);
    return { isCut: true, ...(beginning ? { json: beginning } : { body: body.slice(0, most.shown) }) };
  };
  const compare = (actual: unknown, [assertion, expected]: [string, string]) => {
    const comparison = [assertion, actual, expected] as const;
    const mismatch =
      assertion === 'matches_regex'
        ? runInNewContext(
            `(${tools.findMismatch})(...comparison)`,
            { comparison },
            { timeout: most.patternMs },
          )
        : tools.findMismatch(...comparison);
    const told = typeof actual === 'object' && actual ? JSON.stringify(actual) : String(actual ?? '');
    return { mismatch, actual: told.slice(0, most.actual) };
  };
  const answer = ({ source, names = [], comparison, isToShow }: Question): unknown => {
    if (isToShow) return shown();
    const whole = source === 'response' ? content : content[source as keyof Body];
    const found = tools.memberAt(names, whole);
    return comparison ? compare(found, comparison) : found;
  };
  parentPort!.on('message', (question: Question) => {
    try {
      parentPort!.postMessage({ answer: answer(question) });
    } catch (error) {
      const { message, code } = error as NodeJS.ErrnoException;
      // The code goes along because `reasonOf` tells a timeout by it.
      parentPort!.postMessage({ error: { message, code } });
    }
  });
}

const tools = Object.entries({ readBody, keepLongNumbers, memberAt, findMismatch, beginningOf });
const limits = { shown: mostShown, actual: longestActual, patternMs: longestPatternMs };

export const programOfThread = `(${serve})(
  require('node:worker_threads'),
  require('node:vm'),
  { ${tools.map(([name, tool]) => `${name}: ${tool}`).join(',\n')} },
  ${JSON.stringify(limits)},
);`;
