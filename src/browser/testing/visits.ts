import { readFile } from 'node:fs/promises';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import type { Page } from '../../execution/testing/stage.ts';
import { startVisitor, type Visitor } from './visitor.ts';

/** Applications that others have written, and what a person does in them; each with what the page then holds. */
export interface Visit {
  deed: string;
  page: string;
  files?: string[];
  act: () => Promise<void>;
  steps: string[];
  holds: string;
}

/** Each visit is recorded, and played again from the start: the page has to hold the same. */
export function playVisits(visits: readonly Visit[], begin: (visitor: Visitor) => void): void {
  let visitor: Visitor;
  const addressOf = (at: number) => `${visitor.url}/${at}`;

  beforeAll(async () => {
    const pages: Record<string, Page> = {
      '/slow': (_, response) => void setTimeout(() => response.end('at last'), 300),
    };
    for (const [at, { files = [], page: body }] of visits.entries()) {
      const parts = files.map(file =>
        file.endsWith('.css')
          ? `<link rel="stylesheet" href="/${file}">`
          : `<script src="/${file}"></script>`,
      );
      pages[`/${at}`] = `<!doctype html><title>Visit</title>${parts.join('')}${body}`;
      for (const file of files) {
        const content = await readFile(`node_modules/${file}`);
        const type = file.endsWith('.css') ? 'text/css' : 'text/javascript';
        pages[`/${file}`] = (_, response) => response.writeHead(200, { 'content-type': type }).end(content);
      }
    }
    visitor = await startVisitor(pages);
    begin(visitor);
  });
  afterAll(() => visitor?.end());

  test.each(visits.map((visit, at) => ({ ...visit, at })))('$deed', async ({ at, act, steps, holds }) => {
    const { training, page } = visitor;
    const from = training.sentences().length;
    await page.goto(addressOf(at), { waitUntil: 'load' });
    await act();
    const expected = [`Visit URL "${addressOf(at)}"`, ...steps];
    await vi.waitFor(() => expect(training.sentences().slice(from)).toEqual(expected));
    const recorded = await page.evaluate(holds);
    expect(await training.replay(from)).toMatchObject({ at: [from + expected.length], status: 'Passed' });
    // The last step may just have led to another page.
    await vi.waitFor(async () => expect(await page.evaluate(holds)).toBe(recorded));
  });
}
