import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { startBrowser } from '../../platform/chrome/browser-process.ts';
import { PageWorker } from '../../platform/chrome/closed-worker.ts';
import { Runner } from '../running/runner.ts';

/** Runs tests as the application does, in a browser of its own. */
export async function startRunner() {
  const folder = mkdtempSync(join(tmpdir(), 'scripts-'));
  const { connection, end } = await startBrowser(join(folder, 'browser'), 'Scripts', []);
  const attach = async (targetId: string) => {
    const { sessionId } = await connection.browser.send('Target.attachToTarget', { targetId, flatten: true });
    return connection.session(sessionId);
  };
  const openPlace = (program: string) => PageWorker.open(connection.browser, attach, folder, program);
  const runners: Runner[] = [];
  /** As each editor has its own. */
  const another = (): Runner => {
    const runner = new Runner({
      script: resolve('dist/api-test-runner/main.js'),
      readable: [resolve('node_modules'), resolve('package.json')],
      openPlace,
    });
    runners.push(runner);
    return runner;
  };
  return {
    runner: another(),
    another,
    openPlace,
    endBrowser: end,
    async close(): Promise<void> {
      for (const runner of runners) runner.close();
      await end();
      rmSync(folder, { recursive: true });
    },
  };
}
