import { createSocket } from 'node:dgram';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { createServer as createWebServer } from 'node:http';
import { type AddressInfo, connect, createServer } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { StepExecutionResult } from '../document/types.ts';
import { type EchoServer, startEchoServer } from '../testing/echo-server.ts';
import { startRunner } from '../testing/script-places.ts';
import { openSandbox, ScriptPort, waitingWorker } from './closed-sandbox.ts';
import { changedVariables, runFlow, ScriptHost, startState } from './run-flow.ts';
import type { Runner } from './runner.ts';

let echo: EchoServer;
let place: Awaited<ReturnType<typeof startRunner>>;
beforeAll(async () => {
  [echo, place] = await Promise.all([startEchoServer(), startRunner()]);
});
afterAll(async () => {
  await place?.close();
  echo?.close();
});

type Scripts = { before?: string; after?: string };

/** One request for each, to the same address. */
async function run(runner: Runner, requests: Scripts[], path = '/get') {
  const results: StepExecutionResult[] = [];
  const item = requests.map(({ before = '', after = '' }, at) => ({
    id: `${at}`,
    name: `Request ${at}`,
    request: { method: 'POST', url: (echo.address + path) as never },
    event: [
      { listen: 'prerequest' as const, script: { exec: before.split('\n') } },
      { listen: 'test' as const, script: { exec: after.split('\n') } },
    ],
  }));
  const flows = [{ flowInstanceId: 'f', variables: {}, collection: { item } }];
  const end = await runner.run({ flows, strictSSL: true }, (_, __, result) => results.push(result));
  const checks = results.map(({ assertions }) => assertions.map(({ error }) => !error));
  return { end, results, checks };
}

const passes = { after: 'pm.test("holds", () => {});' };

/** What a worker has that could reach somebody. `port` listens. */
const waysOut = `
  const http = 'http://127.0.0.1:' + port + '/';
  const local = 'http://localhost:' + port + '/';
  const inside = text => URL.createObjectURL(new Blob([text], { type: 'text/javascript' }));
  const quiet = worker => worker.addEventListener('error', event => event.preventDefault());
  const nested = text => quiet(new Worker(inside('const http = ' + JSON.stringify(http) + ';' + text)));
  const ways = [
    () => fetch(http, { mode: 'no-cors' }),
    () => fetch(local, { mode: 'no-cors', keepalive: true, method: 'POST', body: 'secret' }),
    () => importScripts(http),
    () => import(http),
    () => new EventSource(http),
    () => new WebSocket(http.replace('http', 'ws')),
    () => new WebSocketStream(http.replace('http', 'ws')).opened,
    () => new WebTransport(http.replace('http', 'https')).ready,
    () => new FontFace('a', 'url(' + http + ')').load(),
    () => quiet(new Worker(http)),
    () => quiet(new Worker(http, { type: 'module' })),
    () => nested('fetch(http, { mode: "no-cors" })'),
    () => nested('importScripts(http)'),
    () => nested('new WebSocket(http.replace("http", "ws"))'),
    () => WebAssembly.compileStreaming(fetch(http, { mode: 'no-cors' })),
    () => new Request(http).text().then(() => caches.open('a')).then(cache => cache.add(http)),
    () => caches.open('a').then(cache => cache.add(new Request(http, { mode: 'no-cors' }))),
    () => {
      const request = new XMLHttpRequest();
      request.open('GET', http, false);
      request.send();
    },
  ];
  onmessage = () => Promise.allSettled(ways.map(async way => way())).then(all => postMessage(String(all.length)));`;

test('who has left the library’s sandbox finds no way to anybody', async () => {
  let asked = 0;
  const server = createServer(socket => {
    asked++;
    socket.on('error', () => {});
    socket.end('HTTP/1.1 200 OK\r\nconnection: close\r\ncontent-length: 0\r\n\r\n');
  }).listen(0, '127.0.0.1');
  await once(server, 'listening');
  const { port } = server.address() as AddressInfo;
  const letters = createSocket('udp4', () => asked++).bind(port, '127.0.0.1');
  const worker = await place.openPlace(`const port = ${port}; ${waysOut}`);
  const tried = await new Promise<string>((said, failed) => {
    worker.onSaid(said);
    worker.onFailed(reason => failed(new Error(reason)));
    worker.tell('begin');
  });
  expect(Number(tried)).toBeGreaterThan(15);
  // Who had come before it would be counted by now.
  await once(connect(port, '127.0.0.1').resume(), 'close');
  worker.close();
  server.close();
  letters.close();
  expect(asked).toBe(1);
});

test('no address leads to a program that listens at a file', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'socket-'));
  const asked: string[] = [];
  const local = createWebServer(({ url = '' }, response) => {
    asked.push(url);
    response.end();
  }).listen(join(folder, 'a'));
  const address = `http://unix:${folder}/a:`;
  const server = createWebServer((_, response) =>
    response.writeHead(302, { location: `${address}/redirected` }).end(),
  ).listen(0, '127.0.0.1');
  await Promise.all([local, server].map(each => each.listening || once(each, 'listening')));
  const { port } = server.address() as AddressInfo;
  const item = [`${address}/asked`, `http://127.0.0.1:${port}/`].map((url, at) => ({
    id: `${at}`,
    request: { method: 'GET', url: url as never },
    event: [
      { listen: 'test' as const, script: { exec: [`pm.sendRequest('${address}/script', () => {});`] } },
    ],
  }));
  const errors: (string | undefined)[] = [];
  const flows = [{ flowInstanceId: 'f', variables: {}, collection: { item } }];
  await place.runner.run({ flows, strictSSL: true }, (_, __, { requestError }) =>
    errors.push(requestError?.message),
  );
  for (const each of [local, server]) each.close();
  rmSync(folder, { recursive: true });
  expect(asked).toEqual([]);
  expect(errors).toEqual([0, 1].map(() => expect.stringContaining('not to files of this machine')));
});

/** Adds lines to whatever the worker says from now on. */
const forging = (...lines: string[]) => `
  const join = Array.prototype.join;
  Array.prototype.join = function (mark) {
    const text = join.call(this, mark);
    return mark === '\\n' && text.includes('execution.') ? ${JSON.stringify(lines.join('\n'))} + '\\n' + text : text;
  };`;

test('messages that a script makes up reach nobody, and do not spoil the objects of others', async () => {
  const forged = [
    '[["1","2"],"error",{"message":"over"}]',
    '[["1"],"exit"]',
    '[["1","2"],"execution.vault.1",{"__proto__":"3"},{"polluted":true}]',
    'no list at all',
  ];
  const { end, checks } = await run(place.runner, [{ before: forging(...forged), ...passes }, passes]);
  expect(end).toMatchObject({ type: 'end' });
  expect(end.error).toBeUndefined();
  expect(checks).toEqual([[true], [true]]);
});

test('names that objects have by themselves change no object outside', async () => {
  const evil = '{"__proto__":{"polluted":1},"constructor":{"prototype":{"polluted":1}}}';
  const before = `
    const evil = JSON.parse(${JSON.stringify(evil)});
    for (const scope of [pm.environment, pm.globals, pm.collectionVariables, pm.variables]) {
      for (const name of ['__proto__', 'constructor', 'prototype', '__proto__.polluted']) {
        try { scope.set(name, evil); } catch { /* the library refuses some */ }
      }
    }
    pm.request.headers.add({ key: '__proto__', value: 'polluted' });
    pm.request.body = { mode: 'urlencoded', urlencoded: [evil, { key: '__proto__', value: 'polluted' }] };
    Object.assign(pm.request, evil);
    const jar = pm.cookies.jar();
    for (const path of ['/', '/__proto__']) jar.set('http://__proto__' + path, { name: 'polluted', value: '1' }, () => {});`;
  // In this process, whose objects can be looked at.
  const worker = await place.openPlace(waitingWorker);
  const port = new ScriptPort(text => worker.tell(text));
  worker.onSaid(text => port.hear(text));
  const state = startState({});
  const event = [{ listen: 'prerequest' as const, script: { exec: before.split('\n') } }];
  const item = [{ id: 'a', request: { method: 'POST', url: `${echo.address}/post` as never }, event }];
  const results: StepExecutionResult[] = [];
  const flow = { flowInstanceId: 'f', variables: {}, collection: { item } };
  await runFlow(flow, state, { strictSSL: true }, new ScriptHost(openSandbox(port)), (_, result) =>
    results.push(result),
  );
  worker.close();
  expect(results).toMatchObject([{ response: { code: 200 } }]);
  expect(results[0]!.scriptErrors).toBeUndefined();
  expect(Object.keys(changedVariables(state))).toContain('prototype');
  for (const object of [{}, [], () => {}]) expect(object).not.toHaveProperty('polluted');
});

test('a script that talks without an end is cut off, and the next run knows nothing of it', async () => {
  const { end } = await run(place.runner, [{ after: 'while (true) pm.test("x".repeat(1000), () => {});' }]);
  expect(end.lastWords).toContain('more than anybody can take in');
  expect((await run(place.runner, [passes])).checks).toEqual([[true]]);
});

test('several editors run at once, each with its own scripts; when the browser ends, every run says so', async () => {
  const runners = [place.runner, place.another(), place.another()];
  const counted = await Promise.all(
    runners.map((runner, at) =>
      run(runner, [
        { after: `pm.globals.set("own", "${at}"); Object.prototype.left = ${at};` },
        { after: `console.log(pm.globals.get("own"), ({}).left);` },
      ]),
    ),
  );
  const lines = counted.map(({ results }) => results[1]!.vornConsoleEvents.map(({ messages }) => messages));
  expect(lines).toEqual([0, 1, 2].map(at => [[`${at}`, at]]));

  echo.asked.length = 0;
  const waiting = runners.map(runner => run(runner, [passes], '/delay/600'));
  await expect.poll(() => echo.asked.length).toBe(runners.length);
  await place.endBrowser();
  for (const { end } of await Promise.all(waiting)) expect(end.lastWords).toContain('is gone');
});
