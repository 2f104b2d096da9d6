import { readdirSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, beforeAll, test, vi } from 'vitest';
import { type OwnWalk, startOwnWalk } from '../../test/own-walk.ts';

let walk: OwnWalk;
beforeAll(async () => {
  walk = await startOwnWalk();
});
afterAll(() => walk?.end());

test('a window that is loaded again shows the test as it was, saved or not', async () => {
  const { webApplication, app } = walk;
  await webApplication.press('Log in');
  await app.clickInBrowser('/identity/authorize', 'button[value=allow]');
  await webApplication.press('New test');
  await app.person.click('//label[contains(., "API")]', webApplication.page);
  await app.person.click('input[name=name]', webApplication.page);
  await webApplication.type('Again');
  await webApplication.key('Enter');
  const editor = await walk.window('Again');
  const address = 'http://a.example/orders';
  const loadAgain = async () => {
    await editor.page.run('window.isOld = true');
    await editor.key('Control+Shift+r');
    await editor.person.until('!window.isOld && document.body?.innerText', editor.page);
    await editor.person.until(`document.querySelector('#url')?.value === '${address}'`, editor.page);
  };
  await editor.press('Add step');
  await editor.person.click('#url', editor.page);
  await editor.type(address);
  await editor.says('Changes not saved yet');
  // That happens once nobody has typed for a moment.
  const typed = Date.now();
  const kept = () =>
    readdirSync(walk.folder, { recursive: true, encoding: 'utf8' }).filter(name => name.endsWith('.work'));
  await vi.waitUntil(() => kept().some(name => statSync(join(walk.folder, name)).mtimeMs > typed));
  await loadAgain();
  await editor.press('Save');
  await editor.says('Saved');
  await loadAgain();
});
