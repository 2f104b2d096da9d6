import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { startBrowser } from '../../platform/chrome/browser-process.ts';
import { PageWorker } from '../../platform/chrome/closed-worker.ts';

/** Where scripts run in the application, in a browser of the test's own. */
export async function startScriptPlaces() {
  const folder = mkdtempSync(join(tmpdir(), 'scripts-'));
  const { connection, end } = await startBrowser(join(folder, 'browser'), 'Scripts', []);
  const attach = async (targetId: string) => {
    const { sessionId } = await connection.browser.send('Target.attachToTarget', { targetId, flatten: true });
    return connection.session(sessionId);
  };
  return {
    openPlace: (program: string) => PageWorker.open(connection.browser, attach, folder, program),
    async close(): Promise<void> {
      await end();
      rmSync(folder, { recursive: true });
    },
  };
}
