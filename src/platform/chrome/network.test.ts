import { expect, test } from 'vitest';
import { follow } from './chrome-session.ts';
import { proxyConfig } from './proxy.ts';

const post = {
  url: 'https://api.example/a',
  method: 'POST',
  headers: { Authorization: 'Bearer 1', accept: '*/*' },
  body: Buffer.from('x'),
};

test.each([
  [302, 'https://api.example/b', { method: 'GET', headers: post.headers }],
  [307, 'https://api.example/b', { method: 'POST', headers: post.headers, body: post.body }],
  [303, 'https://files.example/b', { method: 'GET', headers: { accept: '*/*' } }],
])('a request goes on after %s to %s', (status, to, expected) => {
  expect(follow(post, new URL(to), status)).toEqual({ url: to, ...expected });
});

test.each([
  ['', { mode: 'system' }],
  ['http=proxy:8080;https=proxy:8080', { proxyForHttp: 'http proxy 8080', proxyForHttps: 'http proxy 8080' }],
  ['socks5://proxy.example:1080', { singleProxy: 'socks5 proxy.example 1080' }],
])('the proxy rules "%s"', (text, expected) => {
  const { mode, rules } = proxyConfig(text) as { mode: string; rules?: Record<string, any> };
  if (!rules) return expect({ mode }).toEqual(expected);
  const { bypassList, ...servers } = rules;
  const told = Object.entries(servers).map(([kind, { scheme, host, port }]) => [
    kind,
    `${scheme} ${host} ${port}`,
  ]);
  return expect(Object.fromEntries(told)).toEqual(expected);
});
