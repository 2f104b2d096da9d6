import { availableParallelism } from 'node:os';
import { resolve } from 'node:path';
import { defineConfig } from 'vitest/config';
import { hasVirtualDisplays } from './scripts/workshop.mjs';
import { chromium } from './test/page/provider.ts';

/** A busy machine makes tests slow, not red: what waits gives up shortly before the test itself would. */
const patience = {
  setupFiles: ['./test/patience.ts'],
  testTimeout: 60_000,
  hookTimeout: 60_000,
  expect: { poll: { timeout: 50_000 } },
};

/**
 * `*.test.ts` runs on Node, `*.page.test.ts` inside a real Chromium page,
 * `*.road.test.ts` drives the running application.
 */
export default defineConfig({
  test: {
    projects: [
      {
        test: {
          ...patience,
          name: 'plain',
          include: ['src/**/*.test.{ts,tsx}', 'test/**/*.test.ts'],
          exclude: ['**/*.page.test.{ts,tsx}', '**/*.road.test.ts'],
        },
      },
      {
        resolve: {
          // The main process's part of a test has its texts from the page: its own are in files.
          alias: [{ find: /^.*\/shell\/texts\/texts\.ts$/, replacement: resolve('test/page/texts.ts') }],
        },
        // The packages that the local pages use are prepared before the first test, which can't go on when one is
        // found later.
        optimizeDeps: { entries: ['src/ui/**/!(*.test|*.bench).{ts,tsx}', 'src/**/*.page.test.{ts,tsx}'] },
        test: {
          ...patience,
          setupFiles: [...patience.setupFiles, './test/page/effects.ts'],
          name: 'page',
          api: { host: '127.0.0.1' },
          include: ['src/**/*.page.test.{ts,tsx}'],
          browser: {
            enabled: true,
            provider: chromium(),
            instances: [{ browser: 'chromium' }],
            headless: true,
            connectTimeout: 180_000,
            screenshotFailures: false,
          },
        },
      },
      {
        test: {
          ...patience,
          name: 'roads',
          include: ['test/**/*.road.test.ts', 'src/**/*.road.test.ts'],
          // Each file has a display of its own; on a common one their windows would take the focus from each other.
          setupFiles: [...patience.setupFiles, './test/own-display.ts'],
          // A road waits for its browsers as often as it works.
          maxWorkers: hasVirtualDisplays() ? Math.ceil(availableParallelism() * 0.75) : 1,
          sequence: { groupOrder: 1 },
          // The longest road takes a minute and a half where others keep the machine busy.
          testTimeout: 300_000,
          hookTimeout: 120_000,
        },
      },
    ],
  },
});
