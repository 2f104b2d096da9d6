import { SaidError, say, walkPath } from '../page/index.ts';
import { keepLongNumbers, readBody } from './long-numbers.ts';

/** What an HTTP request was answered with. */
export interface HttpAnswer {
  status: number;
  headers: { name: string; value: string }[];
  /** Of answers that say that they hold JSON. */
  json?: unknown;
  body?: string;
  /** The answer is too long to be shown: only its beginning is here. */
  isCut?: true;
}

/** A server may send without an end, and one that packs its answer needs no time for that. */
const mostMegabytes = 64;

export class EndlessAnswer extends SaidError {
  constructor() {
    super(say`The answer is longer than ${mostMegabytes} MB`);
  }
}

export async function piecesOf({ body }: Response): Promise<Uint8Array[]> {
  const pieces: Uint8Array[] = [];
  let length = 0;
  for await (const piece of body ?? []) {
    length += piece.length;
    if (length > mostMegabytes * 2 ** 20) throw new EndlessAnswer();
    pieces.push(piece);
  }
  return pieces;
}

export const saysJson = ({ headers }: Response): boolean =>
  /[/+]json\b/i.test(headers.get('content-type') ?? '');

export const headOf = ({ status, headers }: Response): Pick<HttpAnswer, 'status' | 'headers'> => ({
  status,
  headers: [...headers].map(([name, value]) => ({ name, value })),
});

export function answerOf(response: Response, pieces: Uint8Array[]): HttpAnswer {
  const decoder = new TextDecoder();
  const text = pieces.map(piece => decoder.decode(piece, { stream: true })).join('') + decoder.decode();
  return { ...headOf(response), ...readBody(text, saysJson(response), keepLongNumbers) };
}

export const takeHttpAnswer = async (response: Response): Promise<HttpAnswer> =>
  answerOf(response, await piecesOf(response));

/** Many know the beginning of "$.items[0].id" from other programs: the whole answer, from which every path starts. */
export const withoutRoot = (path: string): string => path.replace(/^\s*\$(?:\.|(?=\[)|\s*$)/, '');

/** The part of an answer that an assertion or a variable is about. */
export function readHttpAnswer(answer: HttpAnswer, source: string | undefined, target?: string): unknown {
  switch (source) {
    case 'response':
      return answer;
    case 'header': {
      const found = answer.headers.filter(({ name }) => name.toLowerCase() === target?.toLowerCase());
      return found.length ? found.map(({ value }) => value).join(', ') : undefined;
    }
    case 'json':
      return target ? walkPath(withoutRoot(target), answer.json) : answer.json;
    default:
      return (answer as unknown as Record<string, unknown>)[source ?? 'body'];
  }
}

/** What a database query gave. */
export interface QueryAnswer {
  metadata?: object | undefined;
  columns?: { name?: string }[] | undefined;
  /** Each by the names of the columns, or in their order. */
  rows?: unknown;
}

/** A value of the metadata, or a cell: "2.email" is the column "email" of the row 2, with the first row being 0. */
export function readQueryAnswer(answer: QueryAnswer, source: string | undefined, target = ''): unknown {
  if (source === 'metadata') return walkPath(target, answer.metadata);
  const [, position = '', column = ''] = /^(\d+)\.(.*)$/s.exec(target.trim()) ?? [];
  const row = (answer.rows as unknown[] | undefined)?.[Number.parseInt(position, 10)];
  if (!Array.isArray(row)) return (row as Record<string, unknown> | undefined)?.[column];
  return row[answer.columns?.findIndex(({ name }) => name === column) ?? -1];
}
