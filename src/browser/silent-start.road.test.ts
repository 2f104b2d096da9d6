import { expect, test, vi } from 'vitest';
import { servePages } from '../execution/testing/stage.ts';
import { startTraining } from './testing/training.ts';

test('whoever types another address at once, since the first page does not answer, has it in the test', async () => {
  const asked = Promise.withResolvers<void>();
  const site = await servePages({ '/': () => asked.resolve(), '/other': '<title>Other</title>' });
  const training = await startTraining();
  try {
    await training.ask(`${site.url}/`);
    await asked.promise;
    const [page] = await training.testBrowser.browser!.pages();
    await page!.goto(`${site.url}/other`);
    await vi.waitFor(() => expect(training.sentences().at(-1)).toBe(`Visit URL "${site.url}/other"`));
    const titles = () => training.desktop.allWindows().map(({ title }) => title);
    await vi.waitFor(() => expect(titles()).toEqual(['vorn', 'vorn :: Trainer']));
  } finally {
    await training.end();
    site.close();
  }
});

test('an address that the browser does not try leaves no empty page without a word', async () => {
  const training = await startTraining();
  try {
    await training.ask('file:///etc/hosts');
    const message = () => training.state().replay.replayResponse.message;
    await vi.waitFor(() => expect(message()).toBe('Access to local files is not permitted.'));
    await vi.waitFor(() => expect(training.sentences()).toHaveLength(2));
    expect(message()).toBe('Access to local files is not permitted.');
  } finally {
    await training.end();
  }
});
