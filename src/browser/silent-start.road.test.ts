import { expect, test, vi } from 'vitest';
import { servePages } from '../execution/testing/stage.ts';
import { startTraining } from './testing/training.ts';

test('a session begins though its first page does not answer, and goes on at another address', async () => {
  const site = await servePages({ '/': () => {}, '/other': '<title>Other</title>' });
  const training = await startTraining();
  try {
    await training.ask(`${site.url}/`);
    const titles = () => training.desktop.allWindows().map(({ title }) => title);
    await vi.waitFor(() => expect(titles()).toEqual(['vorn', 'vorn :: Trainer']));
    const [page] = await training.testBrowser.browser!.pages();
    await page!.goto(`${site.url}/other`);
    await vi.waitFor(() => expect(training.sentences().at(-1)).toBe(`Visit URL "${site.url}/other"`));
  } finally {
    await training.end();
    site.close();
  }
});
