/*
 * Drives one browser in a room of 840 by 690 pixels, less than the page of 1000 by 800 it asks
 * for. The window has to stop at the room while the page still measures its full size. The steps
 * build on each other: the second tab comes from the first page's link.
 */
import { expect, test } from 'vitest';
import { sharedStage } from '../testing/shared-stage.ts';

const corner = 'position: absolute; left: 880px; top: 760px';
const stage = sharedStage(
  {
    '/': `<!doctype html><title>Order</title><body><script>let pressed = ''</script>
      <button id="send" style="${corner}" onclick="pressed = [event.clientX > 880, event.clientY > 760]">Send the order</button>
      <a id="terms" href="/terms" target="_blank">Terms</a>`,
    '/terms': '<!doctype html><title>Terms</title>',
  },
  { room: { left: 0, width: 840, height: 690 } },
);

const size = 'innerWidth + "x" + innerHeight';
const window = async () => {
  const browser = stage.executor.getBrowser()!;
  const [page] = await browser.pages();
  return { page: page!, bounds: await browser.getWindowBounds(page!) };
};
/** Of the screen's pixels, not of the page's. */
const windowSize = async () => {
  const { width, height } = (await window()).bounds;
  return [width, height];
};

test('a page that the screen has no room for is shown as a whole, and can be used to its end', async () => {
  const { page, bounds } = await window();
  // From left 50, a window widened to 840 has to move to min(50, 840 - 840) = 0.
  const aside = { windowId: bounds.windowId, bounds: { left: 50, width: 500 } };
  await page.makeCDPCall('Browser.setWindowBounds', aside);
  await stage.step('set_viewport({size: {width: 1000, height: 800}})');
  expect((await window()).bounds.left).toBe(0);
  expect([await windowSize(), await stage.value(size)]).toEqual([[840, 690], '1000x800']);
  expect((await stage.step('«#send».click()')).status).toBe('Passed');
  // The click arrives in the page's own pixels, beyond 880 and 760, though the window ends before
  // both.
  expect(await stage.value('pressed')).toEqual([true, true]);

  // A tab beside it is as large, and one with room enough is drawn as always.
  await stage.step('«#terms».click()');
  await expect
    .poll(() =>
      stage.executor
        .getBrowser()!
        .pages()
        .then(pages => pages[1]?.evaluate(size)),
    )
    .toBe('1000x800');
  await stage.step('set_viewport({size: {width: 600, height: 400}})');
  expect(await stage.value(size)).toBe('600x400');
  // Only the width is compared, as the height also holds what the window has beside its page.
  expect((await windowSize())[0]).toBe(600);
});
