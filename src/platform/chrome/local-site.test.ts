import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { LocalSite } from './local-site.ts';

const folder = mkdtempSync(join(tmpdir(), 'site-'));
writeFileSync(join(folder, 'index.html'), 'page');
writeFileSync(join(folder, 'main.js'), 'script');
afterAll(() => rmSync(folder, { recursive: true, force: true }));

test.each([
  ['http://app.localhost:4100', 'http://desktop.app.localhost:4100'],
  ['https://app.vorn.example', 'https://desktop.app.vorn.example'],
  ['http://127.0.0.1:65535', 'http://127.0.0.1:1'],
  ['http://[::1]:80', 'http://[::1]:81'],
])('the pages beside %s are of the same site', (webApplication, origin) => {
  expect(new LocalSite(webApplication, folder).origin).toBe(origin);
});

test('routes get the start page, files themselves, and nothing outside the folder', async () => {
  const site = new LocalSite('http://app.localhost', folder);
  expect(site.addressOf('main/settings?a=1', { page: 'x y' })).toBe(
    `${site.origin}/main/settings?a=1&page=x+y`,
  );
  expect(site.addressOf('https://other.example/')).toBe('https://other.example/');
  expect(site.holds('http://desktop.app.localhost.evil.example/')).toBe(false);
  const read = async (path: string) => {
    const { status, body } = await site.answer(`${site.origin}${path}`);
    return `${status} ${Buffer.from(body)}`;
  };
  expect(await read('/main/v1.2/start')).toBe('200 page');
  expect(await read('/main.js')).toBe('200 script');
  expect(await read('/missing.js')).toMatch('404');
  expect(await read('/..%2f..%2fetc%2fhosts.js')).toMatch('404');
});
