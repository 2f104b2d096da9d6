import { expect, vi } from 'vitest';
import { bringBackPausesBetweenSteps, leaveOutPausesBetweenSteps } from '../../../test/without-pauses.ts';
import { type Page, servePages } from '../../execution/testing/stage.ts';
import { startTraining } from './training.ts';

/** Somebody who works in the given pages, and is recorded. */
export async function startVisitor(pages: Record<string, Page>) {
  await using begun = new AsyncDisposableStack();
  const site = await servePages({ '/': '<button>Begin</button>', ...pages });
  begun.defer(() => site.close());
  const training = await startTraining();
  begun.defer(() => training.end());
  const page = await training.begin(`${site.url}/`);

  const point = async (selector: string, across = 0.5, down = 0.5): Promise<[number, number]> => {
    const { x, y, width, height } = (await (await page.waitForSelector(selector))!.boundingBox())!;
    return [x + width * across, y + height * down];
  };

  async function click(selector: string, { across = 0.5, heldMs = 60 } = {}): Promise<void> {
    await page.mouse.move(...(await point(selector, across)), { steps: 3 });
    await page.mouse.down();
    await new Promise(resolve => setTimeout(resolve, heldMs));
    await page.mouse.up();
  }

  await click('button');
  // After the size of the window and the address.
  await vi.waitFor(() => expect(training.sentences()).toHaveLength(3));
  leaveOutPausesBetweenSteps();
  begun.defer(bringBackPausesBetweenSteps);
  const all = begun.move();
  return {
    url: site.url,
    training,
    page,
    point,
    click,
    end: () => all.disposeAsync(),
  };
}
export type Visitor = Awaited<ReturnType<typeof startVisitor>>;
