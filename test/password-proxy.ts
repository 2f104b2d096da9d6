import { createServer, type IncomingMessage, request as send } from 'node:http';
import { type AddressInfo, connect, type Socket } from 'node:net';

export interface PasswordProxy {
  /** Without user name and password. */
  url: string;
  /** What went through, for example "GET http://..." or "CONNECT host:port". */
  passed: string[];
  close(): void;
}

/** A real HTTP proxy on the loopback interface that lets only one user through. */
export async function startPasswordProxy(user: string, password: string): Promise<PasswordProxy> {
  const passed: string[] = [];
  const sockets = new Set<Socket>();
  const expected = `Basic ${Buffer.from(`${user}:${password}`).toString('base64')}`;
  const lets = ({ headers, method, url }: IncomingMessage) => {
    const isKnown = headers['proxy-authorization'] === expected;
    if (isKnown) passed.push(`${method} ${url}`);
    return isKnown;
  };

  const server = createServer((request, response) => {
    if (!lets(request)) {
      response.writeHead(407, { 'proxy-authenticate': 'Basic realm="vorn test"' });
      response.end('<title>Proxy</title><h1>Who are you?</h1>');
      return;
    }
    const { 'proxy-authorization': _, ...headers } = request.headers;
    const { port, pathname, search, hostname } = new URL(request.url!);
    // Names below "localhost" are this machine for browsers, but not for every system.
    const host = hostname.endsWith('localhost') ? '127.0.0.1' : hostname;
    const target = { host, port, path: `${pathname}${search}`, method: request.method, headers };
    const onward = send(target, answer => {
      response.writeHead(answer.statusCode!, answer.headers);
      answer.pipe(response);
    });
    onward.on('error', () => response.writeHead(502).end());
    request.pipe(onward);
  });
  server.on('connection', socket => {
    sockets.add(socket);
    // Browsers reset connections that they have no more use for.
    socket.on('error', () => socket.destroy());
  });
  server.on('connect', (request, socket) => {
    if (!lets(request)) {
      socket.end('HTTP/1.1 407 Denied\r\nProxy-Authenticate: Basic realm="vorn test"\r\n\r\n');
      return;
    }
    const [host, port] = request.url!.split(':');
    const target = connect(Number(port), host);
    sockets.add(target);
    target.on('connect', () => {
      socket.write('HTTP/1.1 200 Connected\r\n\r\n');
      target.pipe(socket).pipe(target);
    });
    target.on('error', () => socket.destroy());
    socket.on('error', () => target.destroy());
  });
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve));
  return {
    url: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    passed,
    close() {
      server.close();
      for (const socket of sockets) socket.destroy();
    },
  };
}
