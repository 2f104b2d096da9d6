/*
 * Types right after the key or click that opens a form or window, without waiting for it, and then
 * checks that the focused field holds the whole text. A character that came too early or went
 * elsewhere would show as a different value. The test goes from the web application to the
 * trainer's forms, its search and its separate windows.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { DesktopPage } from '../src/platform/index.ts';
import { type OwnWalk, startOwnWalk } from './own-walk.ts';

let walk: OwnWalk;

beforeAll(async () => {
  walk = await startOwnWalk({ ownShop: true });
  await walk.webApplication.press('Log in');
  await walk.app.clickInBrowser('/identity/authorize', 'button[value=allow]');
});
afterAll(() => walk?.end());

const typed = 'x1 y';
/**
 * Gives the focused element's label and value; an aria-label goes before a label element.
 */
const field = `(({ ariaLabel, labels, value }) => [ariaLabel || labels?.[0]?.innerText, value])(document.activeElement)`;
/**
 * A page that can't be asked yet counts as an empty answer, so polling goes on. Label and value
 * are compared together: the right text in another field doesn't pass.
 */
const holds = (page: DesktopPage, label: string, value = typed) =>
  expect.poll(() => page.run(field).catch(() => []), { timeout: 20_000 }).toEqual([label, value]);

test('who opens a form or a window types at once, and all of it stands in the first field', async () => {
  const { webApplication } = walk;
  await webApplication.press('New test');
  await webApplication.type(typed);
  await holds(webApplication.page, 'Name');
  await webApplication.key('Enter');

  const { trainer } = await walk.trainer();
  await trainer.endsWith('Visit URL assigned to variable app.url');
  for (const [entry, label] of [
    ['Visit URL', 'Address'],
    ['Note in the log', 'Message'],
  ] as const) {
    await trainer.press('Add step');
    await trainer.go(entry);
    await trainer.type(typed);
    await holds(trainer.page, label);
    // Leaves the form, so that the next round can press “Add step” again.
    await trainer.key('Escape');
  }
  await trainer.says('Add step');
  await trainer.key('Control+f');
  await trainer.type(typed);
  await holds(trainer.page, 'Find a step');
  await trainer.key('Escape');

  for (const [menu, entry, title, label, before] of [
    ['Variables', 'Manage variables', 'Variables', 'Find a variable', ''],
    ['Add step', 'API request', 'API request', 'Address', 'https://'],
  ] as const) {
    await trainer.press(menu);
    await trainer.go(entry);
    // Typed before the new window is even looked for.
    await trainer.type(typed);
    const opened = await walk.window(title);
    await holds(opened.page, label, before + typed);
    await opened.key('Escape');
  }
});
