import { rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type OwnWalk, startOwnWalk } from '../../test/own-walk.ts';

let walk: OwnWalk;

beforeAll(async () => {
  walk = await startOwnWalk();
});
afterAll(() => walk?.end());

const labelled = (label: string) => `//input[@id=//label[normalize-space()="${label}"]/@for]`;
const tab = (name: string) =>
  `//*[@aria-label="Validation and variables"]//*[@role="tab" and starts-with(normalize-space(), "${name}")]`;

/** Opens the editor on a test that is new. */
async function writeNew(name: string) {
  const { webApplication, app } = walk;
  await webApplication.press('New test');
  await app.person.click('//label[contains(., "API")]', webApplication.page);
  await app.person.click('input[name=name]', webApplication.page);
  await webApplication.type(name);
  await webApplication.key('Enter');
  return walk.window(name);
}

const passed = (count: number) => `(document.body.innerText.match(/Passed/g) ?? []).length === ${count}`;

test('a person writes a test of two requests, understands why it fails, saves it and runs it green', async () => {
  const { webApplication, app } = walk;
  await webApplication.press('Log in');
  await app.clickInBrowser('/identity/authorize', 'button[value=allow]');

  const editor = await writeNew('Products');
  const fill = async (field: string, text: string) => {
    await editor.person.click(field, editor.page);
    await editor.key('Control+a');
    await editor.type(text);
  };
  await editor.press('Add step');
  await fill('#url', '{{@api.url}}/products');
  await editor.press('Send');
  // Below it everything moves until the answer is there.
  await editor.says('An hour of gardening');
  await editor.person.click(tab('Variables'), editor.page);
  await editor.press('Add');
  await fill(labelled('Place in the body'), 'products[0].id');
  await fill(labelled('Variable'), 'product');
  await editor.says('Found gardening.');

  await editor.person.click('//button[.="Add step" and not(following::button[.="Add step"])]', editor.page);
  await fill('#url', '{{@api.url}}/products/{{@product}}');
  await editor.press('Run test');
  await editor.says('"price": 90');
  await editor.person.click(tab('Assertions'), editor.page);
  await editor.press('Add');
  await fill(labelled('Place in the body'), 'price');
  await fill(labelled('Value'), '80');
  await editor.press('Run test');
  await editor.says("Found '90', not '80'.");
  await editor.says('Found 90.');
  await fill(labelled('Value'), '90');
  await editor.press('Run test');
  await editor.person.until(passed(1), editor.page);
  await editor.press('Save');
  await editor.says('Saved');
  expect(await editor.person.closeWindow()).toBeUndefined();

  await webApplication.says('2 requests');
  await app.person.click('//aside//*[normalize-space()="Products"]', webApplication.page);
  await webApplication.press('Edit the requests');
  const opened = await walk.window('Products');
  await opened.press('Run test');
  await opened.person.until(passed(1), opened.page);
});

test('a collection comes with its files, runs, is saved, and closing asks about later changes', async () => {
  const keyRequest = join(walk.folder, 'key.json');
  writeFileSync(keyRequest, '{ "name": "Garden Café" }');
  const request = { method: 'POST', url: '{{shop}}/keys', body: { mode: 'file', file: { src: keyRequest } } };
  const exec = ['pm.test("has a key", () => pm.expect(pm.response.json().key).to.be.a("string"));'];
  const item = [{ name: 'Get a key', request, event: [{ listen: 'test', script: { exec } }] }];
  const variable = [{ key: 'shop', value: `${walk.service.addresses.sampleShop}/api` }];
  const collection = join(walk.folder, 'keys.json');
  writeFileSync(
    collection,
    JSON.stringify({ info: { name: 'Keys' }, variable, item: [{ name: 'Keys', item }] }),
  );

  const editor = await writeNew('Keys');
  await editor.person.chooseFiles([collection], async () => {
    await editor.press('Import a collection');
    await editor.press('Allow');
    await editor.says('Get a key');
  });
  await editor.press('Run test');
  await editor.person.until(passed(1), editor.page);
  await editor.press('Save');
  await editor.press('Upload Now');
  await editor.press('Continue');
  await editor.says('Saved');
  // From now on the service's copy is sent.
  rmSync(keyRequest);
  const key = '/"key": "(.+)"/.exec(document.body.innerText)?.[1]';
  const first = JSON.stringify(await editor.page.run(key));
  await editor.press('Run test');
  await editor.person.until(`${key} && ${key} !== ${first}`, editor.page);
  await editor.person.click('#step-name', editor.page);
  await editor.type('!');
  await editor.person.click(
    '//*[@role="tab" and starts-with(normalize-space(), "Script before")]',
    editor.page,
  );
  await editor.press('Add a snippet');
  await editor.person.click('input[name=name]', editor.page);
  await editor.type('Half a snippet');
  await editor.person.closeWindow();
  await editor.press('Keep editing');
  await editor.person.closeWindow();
  await editor.says('Discard your changes?');
  await editor.press('Discard');
  await editor.says('Save your changes?');
  // The window can be gone before the browser has confirmed the press.
  await editor.press('Discard').catch(() => {});
  await expect.poll(() => walk.app.desktop.allWindows().length).toBe(2);
});
