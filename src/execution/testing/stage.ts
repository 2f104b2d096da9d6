import { mkdtempSync, rmSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { build } from 'vite';
import { pageScript } from '../../../bundles.config.ts';
import { writeFind } from '../../model/steps/index.ts';
import { BrowserStepExecutor } from '../browser-step-executor.ts';
import type { ChromeFrame } from '../chrome/chrome-frame.ts';
import { Headmode, type LaunchOptions, type ServiceAccess, type StepResult } from '../contract.ts';
import { TestContext } from '../test-context.ts';

export type Page = string | ((request: IncomingMessage, response: ServerResponse) => void);

/** Pages on the loopback interface, under two names that browsers take for two sites. */
export async function servePages(pages: Record<string, Page>) {
  const server = createServer((request, response) => {
    const page = pages[new URL(request.url!, 'http://localhost').pathname];
    if (typeof page === 'function') return page(request, response);
    response.writeHead(page === undefined ? 404 : 200, { 'content-type': 'text/html; charset=utf-8' });
    response.end(page?.replaceAll('OTHER_SITE', `http://localhost:${port}`));
  });
  await new Promise<void>(resolve => server.listen(0, resolve));
  const { port } = server.address() as AddressInfo;
  return {
    url: `http://127.0.0.1:${port}`,
    close() {
      server.closeAllConnections();
      server.close();
    },
  };
}

/** The scripts for pages, built from the sources as they are now. */
export async function buildPageScripts(): Promise<{ folder: string; remove(): void }> {
  const folder = mkdtempSync(join(tmpdir(), 'page-scripts-'));
  for (const [entry, name] of [
    ['src/execution/find-host/page.ts', 'find-host'],
    ['src/execution/testing/record.ts', 'record'],
  ] as const) {
    const bundle = pageScript(entry, name);
    const outDir = join(folder, 'page', name);
    await build({ ...bundle, build: { ...bundle.build, outDir, emptyOutDir: true } });
  }
  return { folder, remove: () => rmSync(folder, { recursive: true, force: true }) };
}

export interface Stage {
  url: string;
  executor: BrowserStepExecutor;
  /** Runs a line of script in which «css» stands for the find of that element as it is now recorded. */
  step(line: string): Promise<StepResult>;
  /** The line as it would be stored. */
  record(line: string): Promise<string>;
  /** A value of the current frame's page. */
  value(expression: string): Promise<unknown>;
  open(path: string): Promise<void>;
  close(): Promise<void>;
}

export async function openStage(
  url: string,
  scripts: string,
  options: Partial<LaunchOptions> = {},
  context = new TestContext({ journey: { organization_id: 'sample-workspace' }, startUrl: url }),
  service?: ServiceAccess,
): Promise<Stage> {
  context.setHighlightElements(false);
  Object.assign(context, { pageInteractionSpeed: 'FAST' });
  const launch = {
    width: 1000,
    height: 700,
    headmode: process.env.DISPLAY ? Headmode.Headful : Headmode.Headless,
    resourcePathOverride: scripts,
    ...options,
  };
  const executor = new BrowserStepExecutor(context, launch, service);
  await executor.initializeNewBrowser();
  await executor.gotoStartingUrl();
  const recorder = await readFile(join(scripts, 'page/record/record.js'), 'utf8');
  const frame = () => executor.getPageFrameContext().currentFrame as ChromeFrame;

  const record = async (line: string): Promise<string> => {
    let recorded = line;
    for (const [mark, css] of line.matchAll(/«([^»]+)»/g)) {
      const world = await frame().getInjectedScriptInSecondaryWorld();
      await world.run(recorder);
      const selector = await world.evaluate(
        // biome-ignore lint/suspicious/noExplicitAny: the stage has put the function into the page
        (_engine, query) => (globalThis as any).__recordElement(query),
        css,
      );
      recorded = recorded.replace(mark, () => writeFind({ findType: 'find_one', findTarget: { selector } }));
    }
    return recorded;
  };
  return {
    url: url.replace(/\/$/, ''),
    executor,
    record,
    step: async line => executor.executeSingleStep(await record(line)),
    value: expression => frame().evaluate(expression),
    async open(path) {
      await executor.getPageFrameContext().setCurrentPageId(0, false);
      await executor
        .getPageFrameContext()
        .getCurrentPage()
        .goto(url + path);
    },
    close: () => executor.close(),
  };
}
