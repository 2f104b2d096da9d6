import { LegacyVariableSource, say, VariableType } from '../../model/page/index.ts';
import {
  API_VARIABLE_TYPE,
  EndlessAnswer,
  type HttpRequest,
  readQueryAnswer,
} from '../../model/steps/index.ts';
import { remarkOnStatus } from '../pages/open-page.ts';
import { StepFailure } from '../step-failure.ts';
import type { StepRun } from '../step-run.ts';
import { judgeAnswer } from '../values/answer-checks.ts';
import { runQuery } from '../values/database.ts';
import { compareHere, holdAnswer } from '../values/held-answer.ts';
import { takeCookies } from '../values/response-cookies.ts';
import type { Verbs } from './verbs.ts';

const requestMs = 60_000;
/** Methods that change nothing at the server. */
const readingMethods = new Set(['GET', 'HEAD', 'OPTIONS']);

export const requestVerbs: Verbs<'send_http_request' | 'database_query'> = {
  send_http_request: async (descriptor, run) => {
    const request = descriptor as HttpRequest;
    const started = performance.now();
    const { response, answer } = await send(request, run);
    const { status } = response;
    const took = Math.round(performance.now() - started);
    try {
      if (descriptor.options?.loadResponseCookies) await takeCookies(response, run);
      const judged = await judgeAnswer(
        descriptor,
        {
          name: 'response',
          read: answer.read,
          compare: answer.compare,
          data: { response: answer.head },
          variables: { variableType: API_VARIABLE_TYPE.value, source: LegacyVariableSource.API },
        },
        run,
      );
      return {
        said: say`The server answered ${status} in ${took} ms.`,
        ...(!descriptor.assertions?.some(({ source }) => source === 'status') && remarkOnStatus(status)),
        ...judged,
      };
    } finally {
      answer.release();
    }
  },

  database_query: async (descriptor, run) => {
    run.beginToAct();
    const result = await runQuery(run, descriptor);
    const read = (source?: string, target?: string) => readQueryAnswer(result as never, source, target);
    const judged = await judgeAnswer(
      descriptor,
      {
        name: 'result',
        read,
        compare: async ({ source, target }, ...comparison) =>
          compareHere(read(source, target), ...comparison),
        data: { result },
        variables: { variableType: VariableType.DATABASE, source: LegacyVariableSource.DATABASE_QUERY },
      },
      run,
    );
    const { row_count = 0, rows_affected } = result.metadata ?? {};
    const count = rows_affected || (row_count ?? 0);
    const rows = count === 1 ? say`1 row` : say`${count} rows`;
    return {
      said: rows_affected ? say`The query changed ${rows}.` : say`The query gave ${rows}.`,
      ...judged,
    };
  },
};

async function send({ url, method = 'GET', headers = [], body, authorization }: HttpRequest, run: StepRun) {
  const address = run.text(url);
  const sent = new Headers();
  for (const { name, value } of headers) if (name) sent.set(run.text(name), run.text(value));
  const { username = '', password = '', token = '' } = run.value(authorization?.properties ?? {});
  if (authorization?.type === 'bearer') sent.set('authorization', `Bearer ${token}`);
  if (authorization?.type === 'basic') {
    sent.set('authorization', `Basic ${Buffer.from(`${username}:${password}`).toString('base64')}`);
  }
  const content = run.text(body);
  const { fetch = globalThis.fetch } = run.session.options;
  if (!readingMethods.has(method)) run.beginToAct();
  try {
    const response = await fetch(address, {
      method,
      headers: Object.fromEntries(sent),
      ...(content && { body: content }),
      signal: AbortSignal.any([run.signal, AbortSignal.timeout(requestMs)]),
    });
    return { response, answer: await holdAnswer(response) };
  } catch (error) {
    run.goOn();
    if (error instanceof EndlessAnswer) throw new StepFailure(say`${error.reason}.`);
    const cause = (error as Error).cause as Error | undefined;
    const reason =
      (error as Error).name === 'TimeoutError'
        ? say`it takes too long`
        : withoutLogin((cause ?? (error as Error)).message);
    throw new StepFailure(
      say`The request to ${withoutLogin(address.replace(/\?.*$/s, ''))} got no answer: ${reason}.`,
    );
  }
}

/** A reason may name the address, too. */
const withoutLogin = (text: string): string => text.replaceAll(/(:\/\/)[^\s/@]*@/g, '$1');
