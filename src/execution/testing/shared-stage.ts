import { afterAll, beforeAll } from 'vitest';
import type { LaunchOptions } from '../contract.ts';
import { buildPageScripts, openStage, type Page, type Stage, servePages } from './stage.ts';

/** One browser with the pages open for all tests of a file. */
export function sharedStage(pages: Record<string, Page>, options?: Partial<LaunchOptions>): Stage {
  let stage: Stage;
  const cleanUps: (() => unknown)[] = [];
  beforeAll(async () => {
    const site = await servePages(pages);
    const scripts = await buildPageScripts();
    cleanUps.push(site.close, scripts.remove);
    stage = await openStage(`${site.url}/`, scripts.folder, options);
  });
  afterAll(async () => {
    await stage?.close();
    for (const cleanUp of cleanUps) cleanUp();
  });
  return new Proxy({} as Stage, { get: (_, name) => stage[name as keyof Stage] });
}
