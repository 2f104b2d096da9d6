import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { cpSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { type Bench, best } from '../../test/bench.ts';
import { launchChromium } from '../../test/chromium.ts';
import { startService } from '../service/service.ts';
import { addressVariables } from './config/service-addresses.ts';

const rounds = 8;
const build = resolve('dist');

/** Tells, from inside the web application, that its first button has been painted. */
const report = (address: string) => `<script>{
  const look = () => document.querySelector('.log-in button')
    ? requestAnimationFrame(() => fetch('${address}', { mode: 'no-cors' })) : requestAnimationFrame(look);
  look();
}</script>`;

/** From the command to a web application that can be used, as a process of its own. */
const bench: Bench = async () => {
  const folder = mkdtempSync(join(tmpdir(), 'start-'));
  const painted = createServer((_, response) => response.end()).listen(0, '127.0.0.1');
  await once(painted, 'listening');
  const webApplicationFolder = join(folder, 'web-application');
  cpSync(join(build, 'web-application'), webApplicationFolder, { recursive: true });
  const index = join(webApplicationFolder, 'index.html');
  const address = `http://127.0.0.1:${(painted.address() as AddressInfo).port}/`;
  writeFileSync(index, readFileSync(index, 'utf8').replace('</body>', `${report(address)}</body>`));
  const { addresses, close } = await startService({
    dataFolder: join(folder, 'service'),
    webApplicationFolder,
    staticFolder: join(build, 'static'),
    sampleShopFolder: join(build, 'sample-shop'),
  });

  const untilPainted = async (open: () => Promise<() => Promise<unknown>>) => {
    const started = performance.now();
    const isPainted = once(painted, 'request');
    const end = await open();
    await isPainted;
    const ms = performance.now() - started;
    await end();
    return ms;
  };
  const openApplication = async () => {
    const application = spawn(process.execPath, [join(build, 'main', 'main.js')], {
      stdio: 'ignore',
      env: { ...process.env, ...addressVariables(addresses), XDG_CONFIG_HOME: folder, DESKTOP_IS_DEV: '0' },
    });
    return () => {
      application.kill();
      return once(application, 'exit');
    };
  };
  const openBrowser = async () => {
    const browser = await launchChromium({
      headless: false,
      userDataDir: join(folder, 'browser'),
    });
    const [page] = await browser.pages();
    void page!.goto(addresses.webApplication).catch(() => {});
    return () => browser.close();
  };

  const times = { application: [] as number[], browser: [] as number[] };
  try {
    for (let round = 0; round < rounds; round++) {
      times.application.push(await untilPainted(openApplication));
      times.browser.push(await untilPainted(openBrowser));
    }
  } finally {
    await close();
    painted.close();
    rmSync(folder, { recursive: true, force: true, maxRetries: 5 });
  }
  return {
    title: 'Start of the application',
    beside: 'a bare browser that opens the same page',
    aim: 'at most 1.5 times as long',
    figures: [
      {
        name: 'Start, until the web application can be used',
        ms: best(times.application),
        besideMs: best(times.browser),
        atMost: { times: 1.5 },
      },
    ],
  };
};

export default bench;
