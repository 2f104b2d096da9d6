import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { text } from 'node:stream/consumers';
import { deflateSync, gzipSync } from 'node:zlib';

/** Answers with what it was asked, and logs people in, in every way that requests know. */

type Answer = (exchange: Exchange) => unknown;

interface Exchange {
  request: IncomingMessage;
  response: ServerResponse;
  url: URL;
  /** The rest of the path. */
  rest: string;
  body: string;
}

const cookiesOf = ({ request }: Exchange): Record<string, string> =>
  Object.fromEntries(
    (request.headers.cookie ?? '').split('; ').flatMap(pair => (pair ? [pair.split('=')] : [])),
  );

const argumentsOf = ({ searchParams }: URL): Record<string, unknown> =>
  Object.fromEntries(
    [...new Set(searchParams.keys())].map(name => {
      const values = searchParams.getAll(name);
      return [name, values.length > 1 ? values : values[0]];
    }),
  );

function parts(
  body: string,
  contentType: string,
): { form: Record<string, string>; files: Record<string, string> } {
  const boundary = /boundary=(.+)/.exec(contentType)?.[1];
  const form: Record<string, string> = {};
  const files: Record<string, string> = {};
  for (const part of boundary ? body.split(`--${boundary}`).slice(1, -1) : []) {
    const [head = '', ...content] = part.trimStart().split('\r\n\r\n');
    const name = / name="([^"]*)"/.exec(head)?.[1] ?? '';
    const file = /filename="([^"]*)"/.exec(head)?.[1];
    const value = content.join('\r\n\r\n').replace(/\r\n$/, '');
    if (file === undefined) form[name] = value;
    else files[file] = value;
  }
  return { form, files };
}

const echo: Answer = ({ request, url, body }) => {
  const { method, headers } = request;
  const contentType = headers['content-type'] ?? '';
  const seen = { args: argumentsOf(url), headers, url: url.href, method };
  if (!body && method === 'GET') return seen;
  const isForm = contentType.startsWith('application/x-www-form-urlencoded');
  const json = contentType.includes('json') ? JSON.parse(body || 'null') : null;
  const { form, files } = parts(body, contentType);
  return {
    ...seen,
    data: json ?? (isForm ? '' : body),
    json: json ?? (isForm ? argumentsOf(new URL(`?${body}`, url)) : null),
    form: isForm ? argumentsOf(new URL(`?${body}`, url)) : form,
    files,
  };
};

const logIn =
  (challenge: string, isAccepted: (authorization: string) => boolean, welcome: object): Answer =>
  ({ request, response }) => {
    if (isAccepted(request.headers.authorization ?? '')) return welcome;
    response.statusCode = 401;
    response.setHeader('www-authenticate', challenge);
    return 'Unauthorized';
  };

const packed =
  (encoding: string, pack: (data: string) => Buffer, mark: object): Answer =>
  exchange => {
    exchange.response.setHeader('content-encoding', encoding);
    exchange.response.setHeader('content-type', 'application/json');
    return pack(
      JSON.stringify({ ...mark, headers: exchange.request.headers, method: exchange.request.method }),
    );
  };

const redirect = (response: ServerResponse, location: string): string => {
  response.statusCode = 302;
  response.setHeader('location', location);
  return '';
};

const answers: Record<string, Answer> = {
  'basic-auth': logIn('Basic realm="Users"', text => text === `Basic ${btoa('postman:password')}`, {
    authenticated: true,
  }),
  'digest-auth': logIn(
    'Digest realm="Users", nonce="n0nce", qop="auth"',
    text => /username="postman".*response="[0-9a-f]{32}"/.test(text),
    { authenticated: true },
  ),
  bearer: logIn('Bearer', text => text === 'Bearer t0ken', { authenticated: true }),
  oauth1: logIn('OAuth', text => /oauth_consumer_key=.*oauth_signature=/.test(text), {
    status: 'pass',
    message: 'OAuth-1.0a signature verification was successful',
  }),
  auth: logIn('Hawk', text => text.startsWith('Hawk id='), {
    status: 'pass',
    message: 'Hawk Authentication Successful',
  }),
  status({ response, rest }) {
    response.statusCode = Number(rest);
    return { status: Number(rest) };
  },
  async delay({ rest }) {
    await new Promise(resolve => setTimeout(resolve, Number(rest) * 100));
    return { delay: rest };
  },
  cookies(exchange) {
    const { response, url, rest } = exchange;
    if (!rest) return { cookies: cookiesOf(exchange) };
    const marks = [...url.searchParams].map(([name, value]) =>
      rest === 'set' ? `${name}=${value}; Path=/` : `${name}=; Path=/; Expires=Thu, 01 Jan 1970 00:00:00 GMT`,
    );
    response.setHeader('set-cookie', marks);
    return redirect(response, '/cookies');
  },
  'redirect-to': ({ response, url }) => redirect(response, url.searchParams.get('url') ?? '/get'),
  'response-headers'({ response, url }) {
    for (const [name, value] of url.searchParams) response.setHeader(name, value);
    return argumentsOf(url);
  },
  gzip: packed('gzip', gzipSync, { gzipped: true }),
  deflate: packed('deflate', deflateSync, { deflated: true }),
  headers: ({ request }) => ({ headers: request.headers }),
  type({ response, rest }) {
    response.setHeader('content-type', `application/${rest}`);
    return rest === 'xml' ? '<?xml version="1.0"?><food><key>value</key></food>' : '<html></html>';
  },
  encoding: () => 'ƒ∆ 日本語',
  'broken-off': ({ response }) => {
    response.write('{', () => response.destroy());
    return new Promise(() => {});
  },
  'as-sent'({ request, response, body }) {
    response.setHeader('content-type', request.headers['content-type'] ?? 'text/plain');
    response.setHeader('x-twice', ['one', 'two']);
    return Buffer.from(body);
  },
  big: ({ rest }) => 'x'.repeat(Number(rest)),
};

/** Marks between parts and the numbers of a log-in are drawn for each request. */
function lineOf({ request: { method, url, headers }, body }: Exchange): string {
  const { authorization = '', cookie = '', 'content-type': type = '' } = headers;
  const [, boundary] = /boundary=(.+)/.exec(type) ?? [];
  const logIn = /^(?:Basic|Bearer)/.test(authorization) ? authorization : '';
  const line = [method, url, logIn, cookie, type, body].filter(Boolean).join(' ');
  return boundary ? line.replaceAll(boundary, '') : line;
}

export interface EchoServer {
  address: string;
  /** The paths that were asked for. */
  asked: string[];
  /** Everything about them that does not differ from one run to the next. */
  requests: string[];
  close(): void;
}

export async function startEchoServer(): Promise<EchoServer> {
  const asked: string[] = [];
  const requests: string[] = [];
  const server = createServer(async (request, response) => {
    const url = new URL(request.url!, `http://${request.headers.host}`);
    asked.push(request.url!);
    const [, place = '', ...rest] = url.pathname.split('/');
    const exchange = {
      request,
      response,
      url,
      rest: rest.join('/').replace(/\/$/, ''),
      body: await text(request),
    };
    requests.push(lineOf(exchange));
    try {
      const answer = await (Object.hasOwn(answers, place) ? answers[place]! : echo)(exchange);
      const isText = typeof answer === 'string';
      if (!response.hasHeader('content-type')) {
        response.setHeader(
          'content-type',
          isText ? 'text/html; charset=utf-8' : 'application/json; charset=utf-8',
        );
      }
      response.end(isText || answer instanceof Uint8Array ? answer : JSON.stringify(answer));
    } catch (error) {
      response.writeHead(400).end(String(error));
    }
  }).listen(0, '127.0.0.1');
  await new Promise(resolve => server.once('listening', resolve));
  return {
    address: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    asked,
    requests,
    close() {
      server.close();
      server.closeAllConnections();
    },
  };
}
